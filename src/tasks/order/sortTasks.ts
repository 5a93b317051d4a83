import type { TaskSort, TaskSortDirection } from '../../state/settings/taskViewSettings';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/** Ascending, with what is missing at the end. */
function compareNullLast<T extends string | number>(a: T | null, b: T | null): number {
  if (a === b) return 0;
  if (a === null) return 1;
  return b === null || a < b ? -1 : 1;
}

/** "Ascending" is what matters most first: the earliest date, the highest priority, the newest. */
const comparisons: Readonly<Record<TaskSort, (a: TaskRecord, b: TaskRecord) => number>> = {
  due: (a, b) => compareNullLast(a.due ?? a.scheduled, b.due ?? b.scheduled),
  priority: (a, b) => b.priorityRank - a.priorityRank,
  title: () => 0,
  created: (a, b) => b.ctimeMs - a.ctimeMs,
  completed: ({ completedDate: a }, { completedDate: b }) =>
    a === null || b === null ? compareNullLast(a, b) : compareNullLast(b, a),
};

/** A sorted copy. In either direction open tasks come first, and equal ones go by title, then by path. */
export function sortTasks(
  tasks: readonly TaskRecord[],
  sort: TaskSort,
  sortDir: TaskSortDirection = 'asc',
): TaskRecord[] {
  const compare = comparisons[sort];
  const sign = sortDir === 'desc' ? -1 : 1;
  return tasks.toSorted(
    (a, b) =>
      Number(a.done) - Number(b.done) ||
      sign * compare(a, b) ||
      a.title.localeCompare(b.title) ||
      a.path.localeCompare(b.path),
  );
}
