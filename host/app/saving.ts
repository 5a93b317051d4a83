import { signal } from '@preact/signals';
import { contentPage } from './contentPage';

/** Two versions of a note that a person has to choose from. */
export interface Conflict {
  readonly path: string;
  /** The copy that holds the version of the disk. */
  readonly sidecar: string;
}

/** The file that has changes which aren't written yet. */
export const dirtyPath = signal<string | null>(null);

/** The file over which the page tells that it can't be saved, and where its text is meanwhile. */
export const unsavedPath = signal<string | null>(null);

/** Set while the open note waits for a choice. */
export const conflict = signal<Conflict | null>(null);

/** Saves what is open. Answers the files with text that could not be saved. */
export function saveNow(): readonly string[] {
  const save = () => JSON.parse(contentPage.peek()?.flush() ?? '{}');
  const result = save();
  // A text that was joined with a newer one of the disk takes a second save.
  return (result.status === 'merged' ? save() : result).files ?? [];
}

/** Puts the person's own version over the file. The other one stays in its copy. */
export function keepMine(): void {
  contentPage.peek()?.resume();
  saveNow();
}
