import type { PropertySchema, PropertySpec, TaskVocabulary } from '../../../src/bridge/records/schema';
import { defaultSchema, specOf } from '../properties/propertySchema';

/** The words that tasks use: as the vault declares them, else the usual ones. */
export function taskVocabulary(schema: PropertySchema): TaskVocabulary {
  const declared = (key: string): PropertySpec | undefined => specOf(schema, key) ?? specOf(defaultSchema, key);
  const status = declared('status');
  return {
    status: status?.options ?? [],
    completed: status?.completed ?? [],
    priority: declared('priority')?.options ?? [],
    recurrence: declared('recurrence')?.options ?? [],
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
