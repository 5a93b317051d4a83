import type { EditorView } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import { vaultStore } from '../../bridge/vaultStore';
import { flushEditor, resumeEditor } from './autosave';

/** What became of the disk's version in a conflict: the copy that holds it, or why there is none. */
export type OtherVersion = { readonly copy: string } | { readonly failure: string };

/** Versions of files that are nowhere but on the disk, with what puts them into a copy. */
const withoutCopy = new WeakMap<EditorView, () => string>();

/**
 * Keeps the disk's version of a file in a copy beside it, since it was changed in the same places as the editor's text.
 * After a failure `keepMine` tries again.
 */
export function keepTheirs(view: EditorView, path: string, theirs: string, hash: string): OtherVersion {
  const copy = () => vaultStore().conflictSidecar(path, theirs, hash, 'external');
  withoutCopy.delete(view);
  try {
    return { copy: copy() };
  } catch (error) {
    withoutCopy.set(view, copy);
    return { failure: errorText(error) };
  }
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
