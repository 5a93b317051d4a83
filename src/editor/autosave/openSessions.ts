import type { EditorView } from '@codemirror/view';
import type { AutosaveSession } from './AutosaveSession';
import type { OpenedText } from './openText';

const byEditor = new WeakMap<EditorView, AutosaveSession>();
const byPath = new Map<string, Set<AutosaveSession>>();

export function addSession(view: EditorView, session: AutosaveSession): void {
  byEditor.set(view, session);
  const sessions = byPath.get(session.path) ?? new Set();
  byPath.set(session.path, sessions.add(session));
}

export function removeSession(view: EditorView, session: AutosaveSession): void {
  if (byEditor.get(view) === session) byEditor.delete(view);
  const sessions = byPath.get(session.path);
  sessions?.delete(session);
  if (sessions?.size === 0) byPath.delete(session.path);
}

export function sessionOf(view: EditorView): AutosaveSession | undefined {
  return byEditor.get(view);
}

/** The other open editors of the same file. */
export function siblingsOf(session: AutosaveSession): readonly AutosaveSession[] {
  return [...(byPath.get(session.path) ?? [])].filter((other) => other !== session);
}

/** What an open editor has of a file that others write, too: all editors of it show one text. */
export function sharedTextOf(path: string): OpenedText | undefined {
  const isShared = ({ isHidden, hooks, absentRoom }: AutosaveSession) =>
    isHidden || hooks !== undefined || absentRoom?.isExpected();
  return [...(byPath.get(path) ?? [])].find(isShared)?.opened;
}

/**
 * Saves every open editor but this one: those in embeds, peeks and a task's detail. Answers the files whose text is nowhere but
 * on the page after that.
 */
export function saveOtherEditors(view: EditorView | null): readonly string[] {
  const own = view && sessionOf(view);
  const others = [...byPath.values()].flatMap((sessions) => [...sessions]).filter((session) => session !== own);
  for (const session of others) session.saveForGood();
  return others.filter(({ isKept }) => !isKept).map(({ path }) => path);
}
