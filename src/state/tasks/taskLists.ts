import type { IsoDate } from '../../shared/dates/days';
import { baseName, dirName, isAtOrUnder } from '../../shared/pathParts';
import { hashHue } from '../../shared/text/textHues';
import { defaultTaskView, type SavedTaskView, type TaskArrangement, type TaskSide } from '../settings/taskViewSettings';
import type { TaskRecord } from './taskRecord';

export type SmartListKind = 'inbox' | 'today' | 'upcoming' | 'flagged' | 'all' | 'completed' | 'calendar' | 'matrix';

/** Which tasks a screen shows. */
export type TaskList =
  | { readonly kind: SmartListKind }
  | { readonly kind: 'folder'; readonly path: string }
  | { readonly kind: 'saved'; readonly id: string };

/** What a list is called, and how it is shown until the user changes that. */
export interface TaskListView extends TaskArrangement {
  readonly label: string;
  readonly icon: string;
  readonly side: TaskSide;
  readonly hue: number | null;
  /** A saved view that is no more. */
  readonly missing?: true;
}

function listView(label: string, icon: string, hue: number | null, more: Partial<TaskListView> = {}): TaskListView {
  return { label, icon, hue, side: 'open', ...defaultTaskView, ...more };
}

/** The built-in lists, in the order in which they are offered. */
export const smartLists: Readonly<Record<SmartListKind, TaskListView>> = {
  inbox: listView('Inbox', 'inbox', 252, { sort: 'created' }),
  today: listView('Today', 'calendar', 25, { groupBy: 'date' }),
  upcoming: listView('Upcoming', 'calendar-days', 205, { groupBy: 'day' }),
  flagged: listView('Flagged', 'flag', 35, { sort: 'priority' }),
  all: listView('All', 'list', null, { groupBy: 'date' }),
  completed: listView('Completed', 'circle-check-big', 145, { side: 'done', sort: 'completed' }),
  calendar: listView('Calendar', 'calendar', null, { groupBy: 'date', layout: 'calendar' }),
  matrix: listView('Eisenhower matrix', 'grid-2x2', null, { layout: 'board' }),
};

function isSmartListKind(key: string): key is SmartListKind {
  return Object.hasOwn(smartLists, key);
}

/** A key that names no list gives Today. */
export function parseTaskListKey(key: string | null): TaskList {
  if (key?.startsWith('folder:')) return { kind: 'folder', path: key.slice('folder:'.length) };
  if (key?.startsWith('saved:') && key !== 'saved:') return { kind: 'saved', id: key.slice('saved:'.length) };
  return { kind: key !== null && isSmartListKind(key) ? key : 'today' };
}

/** What a list is stored and opened by: "today", "folder:Garden", "saved:errands". */
export function taskListKey(list: TaskList): string {
  if (list.kind === 'folder') return `folder:${list.path}`;
  return list.kind === 'saved' ? `saved:${list.id}` : list.kind;
}

/** Name, icon and default arrangement of any list. */
export function taskListView(list: TaskList, savedViews: readonly SavedTaskView[] = []): TaskListView {
  if (list.kind === 'folder')
    return listView(baseName(list.path) || 'Vault', 'folder', hashHue(list.path), { groupBy: 'date' });
  if (list.kind !== 'saved') return smartLists[list.kind];
  const saved = savedViews.find(({ id }) => id === list.id);
  if (!saved) return listView(list.id, 'list-checks', hashHue(list.id), { missing: true });
  const { name, icon, hue, side, groupBy, sort, sortDir, layout, columns } = saved;
  return listView(name, icon, hue ?? hashHue(name), { side, groupBy, sort, sortDir, layout, columns });
}

export function taskListLabel(list: TaskList, savedViews: readonly SavedTaskView[] = []): string {
  return taskListView(list, savedViews).label;
}

const isDated = ({ due, scheduled }: TaskRecord) => due !== null || scheduled !== null;
const hasCome = (day: IsoDate | null, today: IsoDate) => day !== null && day <= today;

/** Lists without a rule hold every task. */
const listRules: Partial<Record<TaskList['kind'], (task: TaskRecord, today: IsoDate) => boolean>> = {
  inbox: (task) => !task.done && !isDated(task),
  today: (task, today) => !task.done && (hasCome(task.due, today) || hasCome(task.scheduled, today)),
  upcoming: (task) => !task.done && isDated(task),
  flagged: (task) => !task.done && task.flagged,
  completed: (task) => task.done,
};

/** Whether a task belongs to a list, whatever its filter says. An archived one belongs to none. */
export function inTaskList(task: TaskRecord, list: TaskList, today: IsoDate): boolean {
  if (task.archived) return false;
  if (list.kind === 'folder') return list.path === '' || isAtOrUnder(task.folder, list.path);
  return listRules[list.kind]?.(task, today) ?? true;
}

/** How many open tasks lie in each folder or below it. The vault's root isn't counted. */
export function openTaskCounts(tasks: readonly TaskRecord[]): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const task of tasks) {
    if (task.done || task.archived) continue;
    for (let folder = task.folder; folder !== ''; folder = dirName(folder))
      counts.set(folder, (counts.get(folder) ?? 0) + 1);
  }
  return counts;
}
