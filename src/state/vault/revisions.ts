import { type ReadonlySignal, signal } from '@preact/signals';
import { NoteChanges } from '../../shared/NoteChanges';

const schemas = signal(0);
const propertyTypes = signal(0);

/** Goes up when properties of notes, or what the vault says about properties, may have changed. */
export const schemaRevision: ReadonlySignal<number> = schemas;

/** Goes up when notes may have got another type. */
export const propertyTypeRevision: ReadonlySignal<number> = propertyTypes;

/** The notes that raised `schemaRevision`, by its value. */
export const schemaChanges = new NoteChanges();

/**
 * Called by whoever writes properties, and for changes of the open note and of `.orvu/properties.yaml`. Who knows that
 * only one note changed names it.
 */
export function invalidateSchema(path?: string): void {
  schemaChanges.add(schemas.peek() + 1, path === undefined ? undefined : [path]);
  schemas.value++;
}

/** Called after a task note was made. */
export function invalidatePropertyTypes(): void {
  propertyTypes.value++;
}
