import type { TaskVocabulary } from '../../bridge/records/schema';
import type { IsoDate } from '../../shared/dates/days';
import { cleanLinkText } from '../../shared/text/linkText';
import type { TaskGrouping } from '../../state/settings/taskViewSettings';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import {
  dateBucketOf,
  dateBuckets,
  dayGroups,
  fillGroups,
  memoizedPerDate,
  type TaskGroup,
  type TaskGroupHead,
} from './dateGroups';

type Tasks = readonly TaskRecord[];
type ValueOf = (task: TaskRecord) => string | null | undefined;

const named = (id: string): TaskGroupHead => ({ id, label: id });

/** The group of the tasks without a value has the id "", is always there, and comes last. */
function byValue(tasks: Tasks, seeds: readonly TaskGroupHead[], keyOf: ValueOf, noneLabel: string): TaskGroup[] {
  const groups = fillGroups(tasks, [...seeds, { id: '', label: noneLabel }], (task) => named(keyOf(task) ?? ''));
  return groups.sort((a, b) => Number(a.id === '') - Number(b.id === ''));
}

function byLink(tasks: Tasks, keyOf: ValueOf, noneLabel: string): TaskGroup[] {
  const seeds = [...new Set(tasks.map(keyOf))].flatMap((id) => (id ? { id, label: cleanLinkText(id) } : []));
  seeds.sort((a, b) => a.label.localeCompare(b.label));
  return byValue(tasks, seeds, keyOf, noneLabel);
}

const groupings: Readonly<Record<TaskGrouping, (tasks: Tasks, today: IsoDate, words: TaskVocabulary) => TaskGroup[]>> =
  {
    none: (rows) => [{ id: '', label: '', rows }],
    date: (tasks, today) =>
      fillGroups(
        tasks,
        dateBuckets,
        memoizedPerDate((task) => named(dateBucketOf(task, today))),
      ),
    day: dayGroups,
    status: (tasks, _, words) => byValue(tasks, words.status.map(named), (task) => task.status, 'No status'),
    priority: (tasks, _, words) =>
      byValue(tasks, words.priority.toReversed().map(named), (task) => task.priority, 'No priority'),
    group: (tasks) => byLink(tasks, (task) => task.group, 'No group'),
    project: (tasks) => byLink(tasks, (task) => task.projects[0], 'No project'),
  };

/** Tasks keep their order within a group, so sort first. Empty groups are the caller's to drop. */
export function groupTasks(tasks: Tasks, by: TaskGrouping, today: IsoDate, vocabulary: TaskVocabulary): TaskGroup[] {
  return groupings[by](tasks, today, vocabulary);
}
