import { type ReadonlySignal, signal } from '@preact/signals';

const schemas = signal(0);
const propertyTypes = signal(0);

/** Goes up when properties of notes, or what the vault says about properties, may have changed. */
export const schemaRevision: ReadonlySignal<number> = schemas;

/** Goes up when notes may have got another type. */
export const propertyTypeRevision: ReadonlySignal<number> = propertyTypes;

/** Called by whoever writes properties, and for changes of the open note and of `.orvu/properties.yaml`. */
export function invalidateSchema(): void {
  schemas.value++;
}

/** Called after a task note was made. */
export function invalidatePropertyTypes(): void {
  propertyTypes.value++;
}
