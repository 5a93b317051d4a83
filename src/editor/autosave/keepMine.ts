import type { EditorView } from '@codemirror/view';
import { vaultStore } from '../../bridge/vaultStore';
import { flushEditor, resumeEditor } from './autosave';

/** Versions of files that are nowhere but on the disk, with what puts them into a copy. */
const withoutCopy = new WeakMap<EditorView, () => string>();

/**
 * Keeps the disk's version of a file in a copy beside it, since it was changed in the same places as the editor's text.
 * Answers the copy's path. Fails with the host's text; `keepMine` tries again then.
 */
export function keepTheirs(view: EditorView, path: string, theirs: string, hash: string): string {
  const copy = () => vaultStore().conflictSidecar(path, theirs, hash, 'external');
  withoutCopy.set(view, copy);
  const copyPath = copy();
  withoutCopy.delete(view);
  return copyPath;
}

/**
 * Puts the editor's text over the version that it is in conflict with. While that one can't be kept in a copy this fails
 * with the host's text, and nothing changes: it would be gone for good.
 */
export function keepMine(view: EditorView): void {
  withoutCopy.get(view)?.();
  withoutCopy.delete(view);
  resumeEditor(view);
  flushEditor(view);
}
