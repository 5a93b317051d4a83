import { useLayoutEffect, useRef } from 'preact/hooks';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { isImeKey } from '../../shared/keyboard';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { renameTask } from '../../state/tasks/renameTask';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/** Another device may have renamed the task while its title was typed here. */
function pathNow({ path, id }: TaskRecord): string {
  const tasks = tasksByPath.peek();
  if (id === null || tasks.has(path)) return path;
  return [...tasks.values()].find((task) => task.id === id)?.path ?? path;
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
  const isEdited = useRef(false);
  const commit = (input: Field) => {
    const text = input.value.replace(/\s+/g, ' ').trim();
    const isNew = isEdited.current && text !== task.title;
    isEdited.current = false;
    input.value = task.title;
    onLeft?.();
    if (isNew) renameTask(pathNow(task), text);
  };
  const latestCommit = useRef(commit);
  latestCommit.current = commit;
  useLayoutEffect(() => {
    const input = ref.current;
    const finish = () => input && latestCommit.current(input);
    const stop = onPageLeaving(finish);
    return () => {
      stop();
      finish();
    };
  }, [ref]);
  return {
    ref,
    'aria-label': 'Task title',
    'data-task-title': '',
    dir: 'auto',
    enterKeyHint: 'done',
    onInput(): void {
      isEdited.current = true;
    },
    onBlur(): void {
      if (ref.current) commit(ref.current);
    },
    onKeyDown(event: KeyboardEvent): void {
      if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
      event.preventDefault();
      event.stopPropagation();
      if (event.key === 'Escape') isEdited.current = false;
      ref.current?.blur();
    },
  } as const;
}
