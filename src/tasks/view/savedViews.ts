import { isAtOrUnder } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { showInActiveLeaf } from '../../state/navigate';
import { patchPreferences, preferences } from '../../state/settings/preferences';
import { maxSavedTaskViews, type SavedTaskView, type TaskFilter } from '../../state/settings/taskViewSettings';
import { parseTaskListKey, type TaskList, taskListKey, taskListLabel, taskListView } from '../../state/tasks/taskLists';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';
import { forgetTaskViewState, taskViewState } from './viewState';

const maxIdLength = 48;

const cut = (slug: string, length: number) => slug.slice(0, length).replace(/-+$/, '');

/** An id for a saved view that none of `ids` is: "Q3 Planning!" gives "q3-planning", then "q3-planning-2". */
function taskViewIdSlug(name: string, ids: readonly string[]): string {
  const slug = name.toLowerCase().replace(/[^a-z0-9]+/g, '-');
  const base = cut(slug.replace(/^-/, ''), maxIdLength) || 'view';
  for (let number = 1; number <= 999; number++) {
    const suffix = number === 1 ? '' : `-${number}`;
    const id = cut(base, maxIdLength - suffix.length) + suffix;
    if (!ids.includes(id)) return id;
  }
  return `${base.slice(0, 40)}-${Date.now() % 100_000}`;
}

/** Days that move with today are no part of a filter. */
const unsavedKinds: readonly TaskList['kind'][] = ['inbox', 'today', 'upcoming'];

/** Whether a saved view can hold the tasks of a list. */
export function canSaveTaskView({ kind }: TaskList): boolean {
  return !unsavedKinds.includes(kind);
}

/** The filter by which a saved view holds the same tasks as a list. */
function filterOfList(list: TaskList, filter: TaskFilter): TaskFilter {
  if (list.kind === 'flagged') return { ...filter, flaggedOnly: true };
  if (list.kind !== 'folder' || list.path === '') return filter;
  const within = filter.folders.filter((folder) => isAtOrUnder(folder, list.path));
  return { ...filter, folders: within.length > 0 ? within : [list.path] };
}

/** Keeps a list as it is shown now under a name, and answers the id. Null, after a toast, when there is no room. */
export function saveTaskView(list: TaskList, name: string): string | null {
  const { taskViews } = preferences.peek();
  if (taskViews.length >= maxSavedTaskViews) {
    toastError(`No more than ${maxSavedTaskViews} views can be saved`);
    return null;
  }
  const { filters, groupBy, sort, sortDir, layout, columns } = taskViewState(list, taskViews);
  const { label, side } = taskListView(list, taskViews);
  const id = taskViewIdSlug(
    name,
    taskViews.map((view) => view.id),
  );
  const arrangement = { groupBy, sort, sortDir, layout, columns };
  const view: SavedTaskView = {
    id,
    name: name.trim() || label,
    icon: 'list-checks',
    hue: null,
    filter: filterOfList(list, filters),
    ...arrangement,
    side,
  };
  // A deleted view may have had this id, and its settings would lie over the new one's.
  forgetTaskViewState({ kind: 'saved', id });
  patchPreferences({ taskViews: [...taskViews, view] });
  return id;
}

/** Shows a list, in the open screen of tasks if there is one. */
export function openTasksView(list: TaskList): void {
  const lastView = taskListKey(list);
  patchWorkspaceState({ tasks: { ...workspaceState().tasks, lastView } });
  showInActiveLeaf('tasks', lastView, taskListLabel(list, preferences.peek().taskViews));
}

/** The list that was opened last on this device. */
export function lastTasksView(): TaskList {
  return parseTaskListKey(workspaceState().tasks.lastView);
}
