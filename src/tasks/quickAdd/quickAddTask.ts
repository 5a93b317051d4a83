import { batch, signal } from '@preact/signals';
import type { TaskVocabulary } from '../../bridge/records/schema';
import { type IsoDate, todayIso } from '../../shared/dates/days';
import { isAtOrUnder } from '../../shared/pathParts';
import { fileOperation } from '../../state/files/fileOperation';
import { moveToTrash } from '../../state/files/moveFiles';
import { openNote } from '../../state/navigate';
import { preferences } from '../../state/settings/preferences';
import type { TaskFilter } from '../../state/settings/taskViewSettings';
import { createTaskNote } from '../../state/tasks/createTask';
import { dismissTaskRefusal, type TaskPatch, writeTaskPatch } from '../../state/tasks/taskFields';
import type { TaskList } from '../../state/tasks/taskLists';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { writeColumnPatch } from '../view/setTaskColumnValue';
import { taskViewState } from '../view/viewState';
import { parseQuickAddTask } from './parseQuickAddTask';

/** Where the new tasks of a list go: into its folder, or one that its filter lets through. */
function taskFolderForView(list: TaskList, { folders }: Pick<TaskFilter, 'folders'>): string {
  const folder = list.kind === 'folder' ? list.path : preferences.peek().taskFolder;
  return folders.some((allowed) => isAtOrUnder(folder, allowed)) ? folder : (folders[0] ?? folder);
}

/** What a new task lacks to be in a list: the day of "Today", the flag of "Flagged", the values that a filter asks for. */
function patchForList(
  task: TaskRecord,
  list: TaskList,
  filter: TaskFilter,
  today: IsoDate,
  { completed }: TaskVocabulary,
): TaskPatch {
  const isDated = task.due !== null || task.scheduled !== null;
  // In a filter, "" stands for "has none".
  const lacks = (allowed: readonly string[], value: string | null) =>
    allowed.length > 0 && !allowed.includes(value ?? '');
  const open = filter.status.filter((status) => !completed.includes(status));
  return {
    ...((list.kind === 'today' || list.kind === 'upcoming') && !isDated && { due: today }),
    ...((list.kind === 'flagged' || filter.flaggedOnly) && { flagged: true }),
    ...(lacks(filter.priority, task.priority) && { priority: filter.priority[0] || null }),
    ...(lacks(filter.groups, task.group) && { group: filter.groups[0] || null }),
    ...(lacks(open, task.status) && { status: open[0] || null }),
    ...(filter.contexts.length > 0 && { contexts: filter.contexts.slice(0, 1) }),
  };
}

/** What the place that a task is made in adds to it. */
export type FillIn = (task: TaskRecord) => TaskPatch | null;

/**
 * Makes the task that a line describes; what was typed wins over what is filled in. Null when something that was typed
 * wasn't written: half a task would hide that, and the line can be tried again.
 */
export function quickAddTask(folder: string, line: string, fillIn?: FillIn): string | null {
  const vocabulary = taskVocabularyCached();
  const { title, contexts, ...values } = parseQuickAddTask(line, todayIso(), vocabulary);
  if (title === '') return null;
  const fields = { ...values, contexts: contexts.length > 0 && contexts };
  const typed: TaskPatch = Object.fromEntries(Object.entries(fields).filter(([, value]) => value));
  return batch(() => {
    const path = createTaskNote(folder, title);
    if (path === null) return null;
    if (!writeTaskPatch(path, typed)) {
      fileOperation(() => moveToTrash(path));
      return null;
    }
    dismissTaskRefusal();
    const task = tasksByPath.peek().get(path);
    const more = Object.entries((task && fillIn?.(task)) ?? {}).filter(([key]) => !(key in typed));
    if (more.length > 0) writeColumnPatch(path, Object.fromEntries(more));
    return path;
  });
}

/** The task that was made last on the open screen, until that has shown it. */
export const addedTask = signal<string | null>(null);

/** Makes a task in a list, with what the list stands for. The screen then shows it, or tells where it went. */
export function createTaskInView(list: TaskList, line: string, fillIn?: FillIn): string | null {
  const { taskOpenOnCreate, taskViews } = preferences.peek();
  const { filters } = taskViewState(list, taskViews);
  const path = quickAddTask(taskFolderForView(list, filters), line, (task) => ({
    ...patchForList(task, list, filters, todayIso(), taskVocabularyCached()),
    ...fillIn?.(task),
  }));
  if (path !== null && taskOpenOnCreate) openNote(path);
  else addedTask.value = path;
  return path;
}
