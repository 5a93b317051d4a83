import { batch, signal } from '@preact/signals';
import { todayIso } from '../../shared/dates/days';
import { fileOperation } from '../../state/files/fileOperation';
import { moveToTrash } from '../../state/files/moveFiles';
import { openNote } from '../../state/navigate';
import { preferences } from '../../state/settings/preferences';
import { createTaskNote } from '../../state/tasks/createTask';
import { dismissTaskRefusal, type TaskPatch, writeTaskPatch } from '../../state/tasks/taskFields';
import type { TaskList } from '../../state/tasks/taskLists';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { writeColumnPatch } from '../view/setTaskColumnValue';
import { taskViewState } from '../view/viewState';
import { parseQuickAddTask } from './parseQuickAddTask';
import { patchForList, taskFolderForView } from './patchForList';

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
