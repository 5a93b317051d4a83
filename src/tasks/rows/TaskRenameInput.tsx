import { useLayoutEffect } from 'preact/hooks';
import { keepTaskRow } from '../../state/tasks/heldTasks';
import { renamingTaskPath } from '../../state/tasks/renameTask';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { useTitleField } from './useTitleField';

/** The title of a task, edited where it stands in its row or card. */
export function TaskRenameInput({ task }: { readonly task: TaskRecord }) {
  const field = useTitleField(task, () => {
    if (renamingTaskPath.peek() === task.path) renamingTaskPath.value = null;
  });
  useLayoutEffect(() => {
    field.ref.current?.focus();
    field.ref.current?.select();
  }, [field.ref]);
  // Another device may date or finish the task: the row would go to another group, and the field with it.
  useLayoutEffect(() => keepTaskRow(task.path), [task.path]);
  return (
    <input
      {...field}
      class="orvu-task-rename"
      onKeyDown={(event) => {
        event.stopPropagation();
        field.onKeyDown(event);
      }}
    />
  );
}
