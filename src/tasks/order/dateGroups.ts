import { monthShortNames, weekdayShortNames } from '../../shared/dates/dayLabels';
import {
  addDays,
  daysBetween,
  type IsoDate,
  isoDateParts,
  isoDatePattern,
  todayIso,
  weekdayIndex,
} from '../../shared/dates/days';
import type { TaskGrouping } from '../../state/settings/taskViewSettings';
import { type TaskRecord, taskDay } from '../../state/tasks/taskRecord';

export interface TaskGroupHead {
  readonly id: string;
  readonly label: string;
}

/** A section of a list, or a column of a board. */
export interface TaskGroup extends TaskGroupHead {
  readonly rows: readonly TaskRecord[];
}

const soonDays = 7;
const dayBucketCount = 7;

export const dateBuckets = [
  { id: 'overdue', label: 'Overdue' },
  { id: 'today', label: 'Today' },
  { id: 'tomorrow', label: 'Tomorrow' },
  { id: 'soon', label: 'Next 7 days' },
  { id: 'later', label: 'Later' },
  { id: 'none', label: 'No date' },
] as const;

export type DateBucket = (typeof dateBuckets)[number]['id'];

/** Which of `dateBuckets` a task is in. */
export function dateBucketOf(task: TaskRecord, today: IsoDate): DateBucket {
  const day = taskDay(task);
  if (day === null) return 'none';
  if (day <= today) return day === today ? 'today' : 'overdue';
  const ahead = daysBetween(today, day);
  return ahead === 1 ? 'tomorrow' : ahead <= soonDays ? 'soon' : 'later';
}

/** Which of `dateBuckets` a task is in, with tomorrow counted as "soon". */
export function coarseDateBucket(task: TaskRecord, today: IsoDate): Exclude<DateBucket, 'tomorrow'> {
  const bucket = dateBucketOf(task, today);
  return bucket === 'tomorrow' ? 'soon' : bucket;
}

const pastGroup = { id: 'day:past', label: 'Past Due' };
const undatedGroup = { id: 'day:none', label: 'No date' };

function groupOfDay(day: IsoDate | null, today: IsoDate): TaskGroupHead {
  if (day === null) return undatedGroup;
  if (day < today) return pastGroup;
  const ahead = daysBetween(today, day);
  const [year, month, dayOfMonth] = isoDateParts(day);
  const monthName = monthShortNames[month - 1];
  if (ahead < dayBucketCount) {
    const label = ['Today', 'Tomorrow'][ahead] ?? `${weekdayShortNames[weekdayIndex(day)]} ${dayOfMonth} ${monthName}`;
    return { id: `day:${day}`, label };
  }
  const yearAndMonth = day.slice(0, 7);
  const label = today.startsWith(yearAndMonth) ? `Rest of ${monthName}` : `${monthName} ${year}`;
  return { id: `month:${yearAndMonth}`, label };
}

/** A task's day during the coming week, its month after that. */
function dayGroupOf(task: TaskRecord, today: IsoDate): TaskGroupHead {
  return groupOfDay(taskDay(task), today);
}

/**
 * Puts tasks into groups, in their order. The seeds come first, also when empty; other groups follow as they are met.
 */
export function fillGroups(
  tasks: readonly TaskRecord[],
  seeds: readonly TaskGroupHead[],
  headOf: (task: TaskRecord) => TaskGroupHead,
): TaskGroup[] {
  const groups = new Map<string, TaskGroupHead & { rows: TaskRecord[] }>(
    seeds.map((seed) => [seed.id, { ...seed, rows: [] }]),
  );
  for (const task of tasks) {
    const head = headOf(task);
    const group = groups.get(head.id);
    if (group) group.rows.push(task);
    else groups.set(head.id, { ...head, rows: [task] });
  }
  return [...groups.values()];
}

/** Works out the group of each date once: thousands of tasks share a few days. */
export function memoizedPerDate(headOf: (task: TaskRecord) => TaskGroupHead): (task: TaskRecord) => TaskGroupHead {
  const heads = new Map<string | null, TaskGroupHead>();
  return (task) => {
    const date = task.due ?? task.scheduled;
    const head = heads.get(date) ?? headOf(task);
    heads.set(date, head);
    return head;
  };
}

/** What is past, each of the next seven days even when it is empty, the months, and what has no date. */
export function dayGroups(tasks: readonly TaskRecord[], today: IsoDate): TaskGroup[] {
  const week = Array.from({ length: dayBucketCount }, (_, ahead) => groupOfDay(addDays(today, ahead), today));
  const groups = fillGroups(
    tasks,
    week,
    memoizedPerDate((task) => dayGroupOf(task, today)),
  );
  return [
    ...groups.filter(({ id }) => id === pastGroup.id),
    ...groups.slice(0, dayBucketCount),
    ...groups.filter(({ id }) => id.startsWith('month:')).sort((a, b) => (a.id < b.id ? -1 : 1)),
    ...groups.filter(({ id }) => id === undatedGroup.id),
  ];
}

/** The date that a task gets in a group; `day` is null for "No date". Null for a group of several days. */
export function dayForGroup(id: string, today: IsoDate): { readonly day: IsoDate | null } | null {
  if (id === 'today') return { day: today };
  if (id === 'tomorrow') return { day: addDays(today, 1) };
  if (id === 'none' || id === undatedGroup.id) return { day: null };
  const day = id.startsWith('day:') ? id.slice('day:'.length) : '';
  return isoDatePattern.test(day) ? { day } : null;
}

/** Whether moving a task into a group says what to write. */
export function canDropIntoGroup(groupBy: TaskGrouping, id: string): boolean {
  if (groupBy === 'date' || groupBy === 'day') return dayForGroup(id, todayIso()) !== null;
  return groupBy !== 'project' && groupBy !== 'none';
}
