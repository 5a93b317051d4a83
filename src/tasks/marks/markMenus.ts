/*
 * Builds and opens the menus that set a task's status or priority. The choices come from the
 * cached vocabulary each time a menu is built, and picking one writes to the task by its path.
 */
import { type MenuItem, openMenu } from '../../shared/menu/menuState';
import { setTaskPriority } from '../../state/tasks/taskFields';
import { humanize } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { setTaskStatusOf } from '../../state/tasks/taskStatus';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';

/**
 * Taken from `openMenu` itself, so the two can't drift apart.
 */
type MenuAnchor = Parameters<typeof openMenu>[0];

/** One item for each status of the vault. */
export function taskStatusItems(task: TaskRecord): MenuItem[] {
  // The match is exact: a status that the vocabulary lacks leaves every item unchecked.
  return taskVocabularyCached().status.map((status) => ({
    label: humanize(status),
    radio: true,
    checked: status === task.status,
    run: () => setTaskStatusOf(task.path, status),
  }));
}

/** "No priority", then the vault's priorities from the highest down. */
function taskPriorityItems(task: TaskRecord): MenuItem[] {
  // `toReversed` makes a copy, which matters because the vocabulary is cached and shared. The
  // leading null equals the priority of a task without one, so "No priority" is then checked.
  return [null, ...taskVocabularyCached().priority.toReversed()].map((priority) => ({
    label: priority === null ? 'No priority' : humanize(priority),
    radio: true,
    checked: priority === task.priority,
    run: () => setTaskPriority(task.path, priority),
  }));
}

export function openTaskStatusMenu(task: TaskRecord, at: MenuAnchor): void {
  openMenu(at, taskStatusItems(task));
}

export function openTaskPriorityMenu(task: TaskRecord, at: MenuAnchor): void {
  openMenu(at, taskPriorityItems(task));
}
