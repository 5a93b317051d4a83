import { signal } from '@preact/signals';
import { movedPath } from '../shared/pathParts';
import { onPathMoved } from './files/pathMoves';
import { patchWorkspaceState, workspaceState } from './workspaceState';

type Drafts = Readonly<Record<string, string>>;

/** Null until one is changed. */
const changed = signal<Drafts | null>(null);

const currentDrafts = (): Drafts => changed.value ?? workspaceState().lineDrafts ?? {};

/**
 * What was typed into a line for something new, or into another field that has to be saved, and was neither: it is there
 * again when the field is, also after the app was closed. Follows changes.
 */
export function inputDraft(key: string): string {
  return currentDrafts()[key] ?? '';
}

export function setInputDraft(key: string, text: string): void {
  const others = Object.entries(currentDrafts()).filter(([other]) => other !== key);
  setDrafts(text === '' ? others : [...others, [key, text]]);
}

/** What stands before the path, in the key of a draft that belongs to a file or folder. */
const beforePath = /^(?:folder|subtask|yaml|yamlBefore):/;

/** Called once by the start-up list. Drafts follow their files. */
export function startInputDrafts(): void {
  onPathMoved((from, to) => {
    const drafts = Object.entries(currentDrafts());
    const moved = drafts.map(([key, text]): [string, string] => {
      const kind = beforePath.exec(key)?.[0];
      return [kind ? kind + movedPath(key.slice(kind.length), from, to) : key, text];
    });
    if (moved.some(([key], index) => key !== drafts[index]?.[0])) setDrafts(moved);
  });
}

function setDrafts(entries: readonly (readonly [key: string, text: string])[]): void {
  const drafts: Drafts = Object.fromEntries(entries);
  changed.value = drafts;
  patchWorkspaceState({ lineDrafts: Object.keys(drafts).length > 0 ? drafts : undefined });
}
