import { computed } from '@preact/signals';
import type { TaskScope } from '../bridge/records/explorer';
import { type IsoDate, todayIso } from '../shared/dates/days';
import { dirName } from '../shared/pathParts';
import { preferences } from '../state/settings/preferences';
import { matchesTaskFilter } from '../state/tasks/taskFilter';
import {
  inTaskList,
  openTaskCounts,
  parseTaskListKey,
  smartLists,
  type TaskList,
  taskListKey,
  taskListView,
} from '../state/tasks/taskLists';
import { allTasks } from '../state/tasks/taskMap';
import type { TaskRecord } from '../state/tasks/taskRecord';

/** The folders that hold open tasks, sorted by path. One is a `parent` when another of them lies directly in it. */
const taskFolders = computed(() => {
  const counts = openTaskCounts(allTasks.value);
  const parents = new Set([...counts.keys()].map(dirName));
  return [...counts]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([path, count]) => ({ path, count, parent: parents.has(path) }));
});

const countedLists = ['inbox', 'today', 'upcoming', 'flagged', 'all', 'completed'] as const;

/** How many tasks each built-in list shows, by its kind. The calendar and the matrix have no count. */
function smartListCounts(tasks: readonly TaskRecord[], today: IsoDate): Partial<Record<string, number>> {
  const counts = countedLists.map((kind) => {
    const list = { kind };
    return [kind, tasks.filter((task) => task.done === (kind === 'completed') && inTaskList(task, list, today)).length];
  });
  return Object.fromEntries(counts);
}

/** Every list that the host can offer: the built-in ones, the saved views, and the folders with open tasks. */
export function taskScopeList(): TaskScope[] {
  const { taskViews } = preferences.value;
  const tasks = allTasks.value;
  const today = todayIso();
  const counts = smartListCounts(tasks, today);

  function scope(list: TaskList, group: TaskScope['group'], count: number | null): TaskScope {
    const { label, icon, hue } = taskListView(list, taskViews);
    return { target: taskListKey(list), label, group, icon, hue, count };
  }

  const saved = taskViews.map(({ id, side, filter }) => {
    const list = { kind: 'saved', id } as const;
    const isShown = (task: TaskRecord) =>
      task.done === (side === 'done') && matchesTaskFilter(task, filter) && inTaskList(task, list, today);
    return scope(list, 'saved', tasks.filter(isShown).length);
  });
  return [
    ...Object.keys(smartLists).map((kind) => scope(parseTaskListKey(kind), 'smart', counts[kind] ?? null)),
    ...saved,
    ...taskFolders.value.map(({ path, count }) => scope({ kind: 'folder', path }, 'folder', count)),
  ];
}
