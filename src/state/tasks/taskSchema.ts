import type { PropertySchema } from '../../bridge/records/schema';
import { cacheUntilChange } from '../vault/cacheUntilChange';
import { propertiesRevision } from '../vault/propertiesRevision';
import { vaultSchema } from '../vault/vaultSchema';
import { taskVocabularyCached } from './taskVocabulary';

const vocabularyKeys = ['status', 'priority', 'recurrence'] as const;

const schemaOf = cacheUntilChange(
  (): PropertySchema => {
    const [schema, vocabulary] = [vaultSchema(), taskVocabularyCached()];
    const lists = vocabularyKeys
      .filter((key) => vocabulary[key].length > 0)
      .map((key) => [key, { type: 'select', options: vocabulary[key] }] as const);
    return { ...schema, properties: { ...Object.fromEntries(lists), ...schema.properties } };
  },
  () => propertiesRevision.value,
);

/** What the vault declares about the properties of tasks. Undeclared, theirs are lists of the words that its tasks use. */
export function taskSchema(): PropertySchema {
  return schemaOf('');
}
