import { isAtOrUnder } from '../../shared/pathParts';
import { searchKey } from '../../shared/text/searchKey';
import type { TaskFilter } from '../settings/taskViewSettings';
import type { TaskRecord } from './taskRecord';

/** In a filter, "" stands for "has none". */
const allows = (chosen: readonly string[], value: string | null) => chosen.length === 0 || chosen.includes(value ?? '');

/** Whether a task meets every criterion that is set. */
export function matchesTaskFilter(task: TaskRecord, filter: TaskFilter): boolean {
  const { folders, contexts, text } = filter;
  return (
    (filter.archived || !task.archived) &&
    (task.flagged || !filter.flaggedOnly) &&
    allows(filter.priority, task.priority) &&
    allows(filter.groups, task.group) &&
    allows(filter.status, task.status) &&
    (folders.length === 0 || folders.some((folder) => isAtOrUnder(task.folder, folder))) &&
    (contexts.length === 0 || task.contexts.some((context) => contexts.includes(context))) &&
    (text === '' || searchKey(task.title).includes(searchKey(text)))
  );
}

/** How many criteria are set. */
export function activeFilterCount(filter: TaskFilter): number {
  return Object.values(filter).filter((part) => (typeof part === 'boolean' ? part : part.length > 0)).length;
}
