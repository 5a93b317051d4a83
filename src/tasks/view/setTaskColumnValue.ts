import { todayIso } from '../../shared/dates/days';
import type { TaskGrouping } from '../../state/settings/taskViewSettings';
import { type TaskPatch, writeTaskPatch } from '../../state/tasks/taskFields';
import { setTaskStatusOf } from '../../state/tasks/taskStatus';
import { dayForGroup } from '../order/dateGroups';

function dayPatch(groupId: string): TaskPatch | null {
  const date = dayForGroup(groupId, todayIso());
  return date && { due: date.day };
}

const patches: Partial<Record<TaskGrouping, (groupId: string) => TaskPatch | null>> = {
  status: (id) => (id === '' ? { status: null, completedDate: null } : { status: id }),
  priority: (id) => ({ priority: id || null }),
  group: (id) => ({ group: id.trim() || null }),
  date: dayPatch,
  day: dayPatch,
};

/** What a task has in a group of a list or a column of a board. Null where that isn't one value. */
export function columnPatch(groupBy: TaskGrouping, groupId: string): TaskPatch | null {
  return patches[groupBy]?.(groupId) ?? null;
}

/** Writes such a patch. A status is set by the host, which keeps the day of completion. */
export function writeColumnPatch(path: string, { status, ...fields }: TaskPatch): boolean {
  if (typeof status !== 'string') return writeTaskPatch(path, status === null ? { status, ...fields } : fields);
  const isSet = setTaskStatusOf(path, status, { hold: false }) !== null;
  return isSet && (Object.keys(fields).length === 0 || writeTaskPatch(path, fields));
}

/** Moves a task into a group of a list or a column of a board, and answers whether anything was written. */
export function setTaskColumnValue(path: string, groupBy: TaskGrouping, groupId: string): boolean {
  const patch = columnPatch(groupBy, groupId);
  return patch !== null && writeColumnPatch(path, patch);
}
