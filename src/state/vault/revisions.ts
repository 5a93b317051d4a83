import { type ReadonlySignal, signal } from '@preact/signals';
import { vaultRevision, vaultRevisionChanges } from '../../bridge/vaultChanges';
import { NoteChanges } from '../../shared/NoteChanges';

const schemas = signal(0);
const propertyTypes = signal(0);

/** Goes up when properties of notes, or what the vault says about properties, may have changed. */
export const schemaRevision: ReadonlySignal<number> = schemas;

/** Goes up when the vault may declare other properties, and after a task note was made, which may bring new words. */
export const propertyTypeRevision: ReadonlySignal<number> = propertyTypes;

/** The notes that raised `schemaRevision`, by its value. */
export const schemaChanges = new NoteChanges();

/**
 * Called by whoever writes properties, and for changes of the open note. Without a path, as for a change of
 * `.orvu/properties.yaml`, all that the vault says about properties may be new.
 */
export function invalidateSchema(path?: string): void {
  // First: who follows `schemaRevision` reads these, too.
  if (path === undefined) invalidatePropertyTypes();
  schemaChanges.add(schemas.peek() + 1, path === undefined ? undefined : [path]);
  schemas.value++;
}

/** With more changed notes, reading everything anew takes no longer than finding out. */
const mostCompared = 8;

/**
 * Makes a function that answers which notes have changed since it was called last; null when they are many, or any may have.
 * It follows `vaultRevision` and `schemaRevision`.
 */
export function changedNotesReader(): () => readonly string[] | null {
  let last = { vault: 0, schema: 0 };
  return () => {
    const [changed, saved] = [vaultRevisionChanges.since(last.vault), schemaChanges.since(last.schema)];
    last = { vault: vaultRevision.value, schema: schemaRevision.value };
    const notes = changed && saved && [...new Set([...changed, ...saved])];
    return notes && notes.length <= mostCompared ? notes : null;
  };
}

/** Called after a task note was made. */
export function invalidatePropertyTypes(): void {
  propertyTypes.value++;
}
