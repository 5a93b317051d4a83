import type { TaskVocabulary } from '../../bridge/records/schema';
import type { IsoDate } from '../../shared/dates/days';
import { isAtOrUnder } from '../../shared/pathParts';
import { preferences } from '../../state/settings/preferences';
import type { TaskFilter } from '../../state/settings/taskViewSettings';
import type { TaskPatch } from '../../state/tasks/taskFields';
import type { TaskList } from '../../state/tasks/taskLists';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/** Where the new tasks of a list go: into its folder, or one that its filter lets through. */
export function taskFolderForView(list: TaskList, { folders }: Pick<TaskFilter, 'folders'>): string {
  const folder = list.kind === 'folder' ? list.path : preferences.peek().taskFolder;
  return folders.some((allowed) => isAtOrUnder(folder, allowed)) ? folder : (folders[0] ?? folder);
}

/** What a new task lacks to be in a list: the day of "Today", the flag of "Flagged", the values that a filter asks for. */
export function patchForList(
  task: TaskRecord,
  list: TaskList,
  filter: TaskFilter,
  today: IsoDate,
  { completed }: TaskVocabulary,
): TaskPatch {
  const isDated = task.due !== null || task.scheduled !== null;
  // In a filter, "" stands for "has none".
  const lacks = (allowed: readonly string[], value: string | null) =>
    allowed.length > 0 && !allowed.includes(value ?? '');
  const open = filter.status.filter((status) => !completed.includes(status));
  return {
    ...((list.kind === 'today' || list.kind === 'upcoming') && !isDated && { due: today }),
    ...((list.kind === 'flagged' || filter.flaggedOnly) && { flagged: true }),
    ...(lacks(filter.priority, task.priority) && { priority: filter.priority[0] || null }),
    ...(lacks(filter.groups, task.group) && { group: filter.groups[0] || null }),
    ...(lacks(open, task.status) && { status: open[0] || null }),
    ...(filter.contexts.length > 0 && { contexts: filter.contexts.slice(0, 1) }),
  };
}
