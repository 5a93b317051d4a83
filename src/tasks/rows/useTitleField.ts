import { useRef } from 'preact/hooks';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { isImeKey } from '../../shared/keyboard';
import type { TaskMap } from '../../state/tasks/readTasks';
import { renameTask } from '../../state/tasks/renameTask';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/**
 * Another device may have renamed the task while its title was typed here. A task that was there `before` is never it:
 * two devices can have given the same id.
 */
function pathNow({ path, id }: TaskRecord, before: TaskMap): string {
  const tasks = tasksByPath.peek();
  if (id === null || tasks.has(path)) return path;
  return [...tasks.values()].find((task) => task.id === id && !before.has(task.path))?.path ?? path;
}

/**
 * What to spread on an input that edits the title of a task. Leaving it renames the task, and so does its going away
 * while it is typed in; Enter leaves it, Escape leaves it with the old title.
 */
export function useTitleField<Field extends HTMLInputElement | HTMLTextAreaElement = HTMLInputElement>(
  task: TaskRecord,
  onLeft?: () => void,
) {
  const ref = useFieldValue<Field>(task.title);
  /** The tasks as they were when the typing began. Null while nothing is typed. */
  const before = useRef<TaskMap | null>(null);
  const commit = (input: Field) => {
    const text = input.value.replace(/\s+/g, ' ').trim();
    const tasks = text === task.title ? null : before.current;
    before.current = null;
    input.value = task.title;
    onLeft?.();
    if (tasks) renameTask(pathNow(task, tasks), text);
  };
  return {
    ref,
    'aria-label': 'Task title',
    'data-task-title': '',
    dir: 'auto',
    enterKeyHint: 'done',
    onInput(): void {
      before.current ??= tasksByPath.peek();
    },
    onBlur(): void {
      if (ref.current) commit(ref.current);
    },
    onKeyDown(event: KeyboardEvent): void {
      if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
      event.preventDefault();
      event.stopPropagation();
      if (event.key === 'Escape') before.current = null;
      ref.current?.blur();
    },
  } as const;
}
