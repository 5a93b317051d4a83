import { todayIso } from '../../shared/dates/days';
import type { TaskGrouping } from '../../state/settings/taskViewSettings';
import { setTaskField, setTaskGroup, setTaskPriority } from '../../state/tasks/taskFields';
import { clearTaskStatus, setTaskStatusOf } from '../../state/tasks/taskStatus';
import { dayForGroup } from '../order/dateGroups';

function setDay(path: string, groupId: string): boolean {
  const date = dayForGroup(groupId, todayIso());
  return date !== null && setTaskField(path, 'due', date.day);
}

const writers: Partial<Record<TaskGrouping, (path: string, groupId: string) => boolean>> = {
  status: (path, id) => (id === '' ? clearTaskStatus(path) : setTaskStatusOf(path, id, { hold: false }) !== null),
  priority: (path, id) => setTaskPriority(path, id || null),
  group: setTaskGroup,
  date: setDay,
  day: setDay,
};

/** Moves a task into a group of a list or a column of a board, and answers whether anything was written. */
export function setTaskColumnValue(path: string, groupBy: TaskGrouping, groupId: string): boolean {
  return writers[groupBy]?.(path, groupId) ?? false;
}
