import { batch, type ReadonlySignal, signal } from '@preact/signals';
import { isAtOrUnder, movedPath } from '../../shared/pathParts';
import { isOneOf } from '../../shared/recordRules';
import { deviceShowDoneTasks } from '../../state/settings/deviceOverrides';
import { onPreferencesChange } from '../../state/settings/preferenceFiles';
import { patchPreferences, preferences } from '../../state/settings/preferences';
import {
  emptyTaskFilter,
  rememberViewSettings,
  type SavedTaskView,
  type TaskFilter,
  type TaskViewSettings,
  type TaskViewSettingsMap,
} from '../../state/settings/taskViewSettings';
import { parseTaskListKey, type TaskList, taskListKey, taskListView } from '../../state/tasks/taskLists';
import { onUserStateReload, patchUserState, userState } from '../../state/userState';
import { taskCalendarRanges, type UserState } from '../../state/userStateFormat';

export type TaskCalendarRange = (typeof taskCalendarRanges)[number];

const byView = signal<TaskViewSettingsMap>({});
const showDone = signal(false);
const range = signal<TaskCalendarRange>('month');

/** How each list was last looked at, by its key. */
export const taskViewStates: ReadonlySignal<TaskViewSettingsMap> = byView;

/** Whether lists of open tasks show the done ones too. */
export const tasksShowDone: ReadonlySignal<boolean> = showDone;

/** How much the calendar of tasks shows. */
export const calendarRange: ReadonlySignal<TaskCalendarRange> = range;

function store(changes: Partial<UserState['tasks']>): void {
  patchUserState({ tasks: { ...userState().tasks, ...changes } });
}

function storeViews(views: TaskViewSettingsMap): void {
  byView.value = views;
  store({ byView: views });
}

/** How a list is shown: as the user left it, else as it is defined. Follows changes. */
export function taskViewState(list: TaskList, savedViews: readonly SavedTaskView[] = []): TaskViewSettings {
  const stored = byView.value[taskListKey(list)];
  if (stored) return stored;
  const { sort, sortDir, groupBy, layout, columns } = taskListView(list, savedViews);
  const saved = list.kind === 'saved' ? savedViews.find(({ id }) => id === list.id) : undefined;
  const filters = saved?.filter ?? emptyTaskFilter;
  return { sort, sortDir, groupBy, layout, columns, filters, collapsed: noGroups, lastUsed: 0 };
}

const noGroups: readonly string[] = [];

/** Changes some of a list's settings. The lists that weren't changed for longest forget theirs. */
export function saveTaskViewState(
  list: TaskList,
  patch: Partial<TaskViewSettings>,
  savedViews: readonly SavedTaskView[] = [],
): void {
  const entry = { ...taskViewState(list, savedViews), ...patch, lastUsed: Date.now() };
  storeViews(rememberViewSettings(byView.peek(), taskListKey(list), entry));
}

/** The list is shown as it is defined again. */
export function forgetTaskViewState(list: TaskList): void {
  const { [taskListKey(list)]: forgotten, ...others } = byView.peek();
  if (forgotten) storeViews(others);
}

/** Filters by a folder, and how its own list is shown, follow it when it is moved. */
export function followTaskFolders(from: string, to: string): void {
  const moved = (filter: TaskFilter) => ({
    ...filter,
    folders: filter.folders.map((folder) => movedPath(folder, from, to)),
  });
  const isNamed = ({ folders }: TaskFilter) => folders.some((folder) => isAtOrUnder(folder, from));
  const { taskViews } = preferences.peek();
  if (taskViews.some(({ filter }) => isNamed(filter))) {
    patchPreferences({ taskViews: taskViews.map((view) => ({ ...view, filter: moved(view.filter) })) });
  }
  const views = Object.entries(byView.peek()).map(([key, settings]) => {
    const list = parseTaskListKey(key);
    const isMoved = list.kind === 'folder' && isAtOrUnder(list.path, from);
    const next = isMoved ? taskListKey({ ...list, path: movedPath(list.path, from, to) }) : key;
    return { next, settings, isChanged: isMoved || isNamed(settings.filters) };
  });
  if (!views.some(({ isChanged }) => isChanged)) return;
  storeViews(
    Object.fromEntries(views.map(({ next, settings }) => [next, { ...settings, filters: moved(settings.filters) }])),
  );
}

export function toggleTaskGroupCollapsed(list: TaskList, groupId: string): void {
  const { taskViews } = preferences.peek();
  const { collapsed } = taskViewState(list, taskViews);
  const toggled = collapsed.includes(groupId) ? collapsed.filter((id) => id !== groupId) : [...collapsed, groupId];
  saveTaskViewState(list, { collapsed: toggled }, taskViews);
}

export function setShowDoneTasks(on: boolean): void {
  if (on === showDone.peek()) return;
  showDone.value = on;
  store({ showDone: on });
}

/** A view that the calendar of tasks doesn't have is ignored. */
export function setCalendarRange(calRange: string): void {
  if (!isOneOf(taskCalendarRanges, calRange) || calRange === range.peek()) return;
  range.value = calRange;
  store({ calRange });
}

function resetShowDone(): void {
  showDone.value = deviceShowDoneTasks() ?? userState().tasks.showDone;
}

function showStored({ tasks }: UserState): void {
  batch(() => {
    byView.value = tasks.byView;
    range.value = tasks.calRange;
    resetShowDone();
  });
}

/** Starts from the user's state and follows it. What this device says of done tasks lies over it. */
export function startTaskViewState(): void {
  showStored(userState());
  // The host may say again what it said before, after the toggle was flipped here.
  onPreferencesChange(resetShowDone);
  preferences.subscribe(resetShowDone);
  onUserStateReload(showStored);
}
