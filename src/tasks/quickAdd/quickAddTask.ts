import { batch } from '@preact/signals';
import { noteMeta } from '../../bridge/indexLookups';
import { todayIso } from '../../shared/dates/days';
import { isPhone } from '../../shared/isPhone';
import { openNote } from '../../state/navigate';
import { preferences } from '../../state/settings/preferences';
import { createTaskNote } from '../../state/tasks/createTask';
import { renamingTaskPath } from '../../state/tasks/renameTask';
import { writeTaskPatch } from '../../state/tasks/taskFields';
import { matchesTaskFilter } from '../../state/tasks/taskFilter';
import { inTaskList, type TaskList } from '../../state/tasks/taskLists';
import { tasksByPath } from '../../state/tasks/taskMap';
import { taskRecordFromMeta } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { askIndex } from '../../state/vault/askIndex';
import { moveToQuadrant } from '../matrix/moveToQuadrant';
import type { Quadrant } from '../matrix/quadrants';
import { taskViewState } from '../view/viewState';
import { parseQuickAddTask } from './parseQuickAddTask';

/** Makes the task that a line describes. Answers its path as soon as the note is there, even if a property was refused. */
export function quickAddTask(folder: string, line: string): string | null {
  const parsed = parseQuickAddTask(line, todayIso(), taskVocabularyCached());
  const { title, due, scheduled, priority, group, flagged, contexts } = parsed;
  if (title === '') return null;
  const fields = { due, scheduled, priority, group, flagged, contexts: contexts.length > 0 && contexts };
  return batch(() => {
    const path = createTaskNote(folder, title);
    if (path !== null) writeTaskPatch(path, Object.fromEntries(Object.entries(fields).filter(([, value]) => value)));
    return path;
  });
}

/** The same, with the least change that puts the task into a quadrant of the matrix. */
export function quickAddTaskInQuadrant(folder: string, line: string, quadrant: Quadrant): string | null {
  return batch(() => {
    const path = quickAddTask(folder, line);
    const meta = path === null ? null : askIndex(() => noteMeta(path), null);
    if (!meta) return path;
    const vocabulary = taskVocabularyCached();
    const task = taskRecordFromMeta(meta, vocabulary);
    const patch = moveToQuadrant(task, quadrant, preferences.peek().taskMatrix, vocabulary, todayIso());
    if (patch) writeTaskPatch(task.path, patch);
    return path;
  });
}

/** Where the new tasks of a list go. */
export function taskFolderForView(list: TaskList): string {
  return list.kind === 'folder' ? list.path : preferences.peek().taskFolder;
}

/** Makes a task from a list's button. On the phone its title is then typed in its row, if the list shows it. */
export function createTaskInView(list: TaskList, title: string, onCreated?: (path: string) => void): string | null {
  const path = createTaskNote(taskFolderForView(list), title);
  if (path === null) return null;
  onCreated?.(path);
  const { taskOpenOnCreate, taskViews } = preferences.peek();
  if (taskOpenOnCreate) openNote(path);
  const task = tasksByPath.peek().get(path);
  const isShown =
    task && matchesTaskFilter(task, taskViewState(list, taskViews).filters) && inTaskList(task, list, todayIso());
  if (isShown && isPhone()) renamingTaskPath.value = path;
  return path;
}
