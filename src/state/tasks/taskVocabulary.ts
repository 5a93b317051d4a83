import { readTaskVocabulary } from '../../bridge/indexLookups';
import type { TaskVocabulary } from '../../bridge/records/schema';
import { withFallback } from '../../shared/withFallback';
import { cacheUntilChange } from '../vault/cacheUntilChange';
import { propertyTypeRevision } from '../vault/revisions';

export const emptyTaskVocabulary: TaskVocabulary = {
  status: [],
  completed: [],
  priority: [],
  recurrence: [],
  declared: [],
};

const vocabularyOf = cacheUntilChange(readTaskVocabulary, () => propertyTypeRevision.value);

/** The words that the vault's tasks use; none while the host refuses. Follows changes. */
export function taskVocabularyCached(): TaskVocabulary {
  propertyTypeRevision.value;
  return withFallback(() => vocabularyOf(''), emptyTaskVocabulary);
}

/** The status of a new or reopened task. */
export function initialStatus(vocabulary: TaskVocabulary): string | undefined {
  return vocabulary.initial ?? vocabulary.status[0];
}
