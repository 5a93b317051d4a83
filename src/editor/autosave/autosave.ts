import type { Extension } from '@codemirror/state';
import { type EditorView, keymap, ViewPlugin } from '@codemirror/view';
import { lineBelow } from '../text/lineBelow';
import { type AutosaveOptions, AutosaveSession, type SaveResult } from './AutosaveSession';
import { sessionOf } from './openSessions';

/**
 * Lets an editor save itself and follow its file:
 *
 *     const opened = openText(path);
 *     createEditor({ doc: opened.text, extensions: autosaveSession({ path, opened, onDirty, onSaved, onConflict }), … });
 *
 * It saves 400 ms after the last edit, at the latest 5 s after the first unsaved one, and at once when the editor loses the
 * focus or goes away, when the page is hidden or left, and on Mod-s.
 */
export function autosaveSession(options: AutosaveOptions): Extension {
  return [
    lineBelow,
    ViewPlugin.define((view) => new AutosaveSession(view, options), {
      eventHandlers: {
        blur() {
          this.save();
          return false;
        },
      },
    }),
    keymap.of([{ key: 'Mod-s', run: saveNow, preventDefault: true }]),
  ];
}

/** Saves an editor's text now. False when the editor belongs to no file. */
export function saveNow(view: EditorView): boolean {
  return flushEditor(view).status !== 'detached';
}

/** Saves an editor's text now and answers how it went: "detached" when the editor belongs to no file. */
export function flushEditor(view: EditorView): SaveResult {
  return sessionOf(view)?.flush() ?? { status: 'detached' };
}

/**
 * Takes up saving after it has stopped, "Keep mine" of a conflict: the next save puts the editor's text over the version
 * that the user was told of, or over the given one.
 */
export function resumeEditor(view: EditorView, version?: { readonly text: string; readonly hash: string }): void {
  sessionOf(view)?.resume(version);
}

/** While frozen, an editor ignores changes of its file: another window looks after them. */
export function setEditorFrozen(view: EditorView, frozen: boolean): void {
  sessionOf(view)?.setFrozen(frozen);
}

/** The last few versions of a file, newest first. */
export interface FileVersions {
  /** Those that an editor's text has grown from, since it was opened. */
  readonly own: readonly string[];
  /** Those that the editors before it had, in which somebody else may have written since. */
  readonly past: readonly string[];
}

/** Both lists are empty for an editor that belongs to no file. */
export function fileVersionsOf(view: EditorView): FileVersions {
  const { versions = [], pastVersions = [] } = sessionOf(view) ?? {};
  return { own: versions, past: pastVersions };
}

/**
 * For an editor that has just joined the others: a version of the file that waited, or stopped its saving, may be known there.
 * With `text`, the editor has grown from that one instead of the file's.
 */
export function reviewFile(view: EditorView, text?: string): void {
  const session = sessionOf(view);
  if (text !== undefined) session?.growAnew(text);
  session?.onExternal([{ path: session.path, kind: 'modify' }]);
}
