/*
 * Builds the vocabulary for task fields from a property schema: the option lists of status,
 * priority and recurrence, each empty where the schema gives none, and a fixed list of the kind of
 * value that six keys expect.
 */
import type { PropertySchema, TaskVocabulary } from '../../../src/bridge/records/schema';
import { taskSpecOf } from '../properties/propertySchema';

/** The words that tasks use: as the vault declares them, else the usual ones. */
export function taskVocabulary(schema: PropertySchema): TaskVocabulary {
  const status = taskSpecOf(schema, 'status');
  // `initial` is left out, not set to undefined, when the status default is no string.
  return {
    status: status?.options ?? [],
    completed: status?.completed ?? [],
    priority: taskSpecOf(schema, 'priority')?.options ?? [],
    recurrence: taskSpecOf(schema, 'recurrence')?.options ?? [],
    declared: [
      { key: 'due', expected: 'date' },
      { key: 'scheduled', expected: 'date' },
      { key: 'priority', expected: 'select' },
      { key: 'recurrence', expected: 'select' },
      { key: 'contexts', expected: 'list' },
      { key: 'projects', expected: 'links' },
    ],
    ...(typeof status?.default === 'string' && { initial: status.default }),
  };
}
