import { useLayoutEffect } from 'preact/hooks';
import { rowPeekHandlers } from '../../state/peeks/hoverPeeks';
import { keepTaskRow } from '../../state/tasks/heldTasks';
import { renamingTaskPath } from '../../state/tasks/renameTask';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { openTaskFromBar } from './taskPointer';
import { useTitleField } from './useTitleField';

/** The title of a task, edited where it stands in its row or card. */
function TaskRenameInput({ task }: { readonly task: TaskRecord }) {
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

interface TaskTitleProps {
  readonly task: TaskRecord;
  readonly class?: string;
  /** Whether resting on it shows the note. */
  readonly peeks?: boolean;
}

/** The button that opens a task, or the field for its title while it is renamed. */
export function TaskTitle({ task, class: className = 'orvu-task-title', peeks = false }: TaskTitleProps) {
  if (renamingTaskPath.value === task.path) return <TaskRenameInput task={task} />;
  return (
    <button
      type="button"
      class={className}
      title={task.path}
      onClick={(click) => openTaskFromBar(task.path, click)}
      {...(peeks && rowPeekHandlers(task.path))}
    >
      {task.title}
    </button>
  );
}
