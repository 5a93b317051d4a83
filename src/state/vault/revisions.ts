import { type ReadonlySignal, signal } from '@preact/signals';

const schemas = signal(0);
const propertyTypes = signal(0);

/** Goes up when properties of notes, or what the vault says about properties, may have changed. */
export const schemaRevision: ReadonlySignal<number> = schemas;

/** Goes up when notes may have got another type. */
export const propertyTypeRevision: ReadonlySignal<number> = propertyTypes;

/** The notes named since they were last taken; null after a change that named none. */
let namedNotes: Set<string> | null = new Set();

/**
 * Called by whoever writes properties, and for changes of the open note and of `.orvu/properties.yaml`. Who knows that
 * only one note changed names it.
 */
export function invalidateSchema(path?: string): void {
  if (path === undefined) namedNotes = null;
  else namedNotes?.add(path);
  schemas.value++;
}

/** For the task map: the notes that raised `schemaRevision` since it asked last; null when any may have changed. */
export function takeInvalidatedNotes(): ReadonlySet<string> | null {
  const notes = namedNotes;
  namedNotes = new Set();
  return notes;
}

/** Called after a task note was made. */
export function invalidatePropertyTypes(): void {
  propertyTypes.value++;
}
