import { type ReadonlySignal, signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import type { TaskVocabulary } from '../../bridge/records/schema';

/** What tasks add to the properties of their notes. The functions may read signals. */
export interface PropertiesBand {
  readonly isTask: (path: string) => boolean;
  /** Its declared keys are offered as empty rows. */
  readonly vocabulary: () => TaskVocabulary;
  /** Stands above the rows. */
  readonly Band: ComponentType<{ readonly path: string }>;
}

const band = signal<PropertiesBand | null>(null);

/** What tasks add to the properties of a note. Null until it is registered: no note counts as a task then. */
export const propertiesBand: ReadonlySignal<PropertiesBand | null> = band;

/** Called by the start function of tasks. */
export function registerPropertiesBand(registered: PropertiesBand): void {
  band.value = registered;
}
