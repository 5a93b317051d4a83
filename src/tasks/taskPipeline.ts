import type { TaskVocabulary } from '../bridge/records/schema';
import type { IsoDate } from '../shared/dates/days';
import type { TaskFilter, TaskSide, TaskViewSettings } from '../state/settings/taskViewSettings';
import { matchesTaskFilter } from '../state/tasks/taskFilter';
import { inTaskList, type TaskList } from '../state/tasks/taskLists';
import type { TaskRecord } from '../state/tasks/taskRecord';
import { groupTasks } from './order/groupTasks';
import { isTaskEntry, nestTasks, type RowEntry, type TaskEntry } from './order/nestTasks';
import { sortTasks } from './order/sortTasks';

/** The id of the group of completed tasks. No text of a note starts with NUL, so no group made of task data has it. */
export const completedGroupId = '\0done';

/** All that decides which tasks a list shows, and in what order. */
export interface TaskQuery extends Pick<TaskViewSettings, 'sort' | 'sortDir' | 'groupBy' | 'filters'> {
  readonly list: TaskList;
  readonly side: TaskSide;
  readonly showDone: boolean;
  readonly today: IsoDate;
}

export interface ListedTasks {
  /** Those on the list's own side, sorted. */
  readonly open: readonly TaskRecord[];
  /** Finished ones that are shown besides, sorted. */
  readonly completed: readonly TaskRecord[];
}

/** A group of the list and the table. */
export interface RowGroup {
  readonly id: string;
  readonly label: string;
  readonly entries: readonly RowEntry[];
  /** The entries that are tasks. */
  readonly rows: readonly TaskEntry[];
}

/** Whether a task passes the filter and belongs to the list; an archived one may, where the filter shows those. */
export function isListed(task: TaskRecord, list: TaskList, filters: TaskFilter, today: IsoDate): boolean {
  return (
    matchesTaskFilter(task, filters) && inTaskList(task.archived ? { ...task, archived: false } : task, list, today)
  );
}

/** The tasks of the pool that a list shows. */
export function listedTasks(pool: readonly TaskRecord[], query: TaskQuery): ListedTasks {
  const { list, side, filters, today, sort, sortDir } = query;
  const open = pool.filter((task) => task.done === (side === 'done') && isListed(task, list, filters, today));
  const completed =
    query.showDone && side === 'open'
      ? pool.filter((task) => task.done && isListed({ ...task, done: false }, list, filters, today))
      : [];
  return { open: sortTasks(open, sort, sortDir), completed: sortTasks(completed, sort, sortDir) };
}

/** The groups of the list and the table: no empty ones, but for the run of days, and the finished tasks last. */
export function rowGroups(
  { open, completed }: ListedTasks,
  { groupBy, today }: TaskQuery,
  vocabulary: TaskVocabulary,
  parentOf: ReadonlyMap<string, string>,
): RowGroup[] {
  const groups = groupTasks(open, groupBy, today, vocabulary).filter(
    ({ rows }) => groupBy === 'day' || rows.length > 0,
  );
  if (completed.length > 0) groups.push({ id: completedGroupId, label: 'Completed', rows: completed });
  return groups.map(({ id, label, rows }) => {
    const entries = nestTasks(rows, parentOf);
    return { id, label, entries, rows: entries.filter(isTaskEntry) };
  });
}

/** The paths that cursor and selection move over. */
export function visiblePaths(groups: readonly RowGroup[], collapsed: ReadonlySet<string>): string[] {
  return groups.flatMap(({ id, rows }) => (collapsed.has(id) ? [] : rows.map(({ task }) => task.path)));
}
