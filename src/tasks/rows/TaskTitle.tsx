import { rowPeekHandlers } from '../../state/peeks/hoverPeeks';
import { renamingTaskPath } from '../../state/tasks/renameTask';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { TaskRenameInput } from './TaskRenameInput';
import { openTaskFromBar } from './taskPointer';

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
