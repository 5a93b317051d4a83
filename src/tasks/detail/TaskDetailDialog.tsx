/*
 * Draws one task's detail over the page and picks its frame from the user's preference and the
 * device. Both frames get the same head, content and close action; the side sheet also reads its
 * width from the workspace state and writes it back there.
 */
import { Modal } from '../../shared/dialog/Modal';
import { isPhone } from '../../shared/isPhone';
import { preferences } from '../../state/settings/preferences';
import { taskSheetWidthBounds } from '../../state/stateLimits';
import { tasksByPath } from '../../state/tasks/taskMap';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';
import { closeTaskSheet } from './openTaskDetail';
import { SideSheet } from './SideSheet';
import { TaskDetailScope } from './TaskDetail';
import { TaskDetailHeader } from './TaskDetailHeader';

/** The detail of a task: at the side of a wide screen where the user wants that, else in a dialog. */
export function TaskDetailDialog({ path }: { readonly path: string }) {
  // A path that the task map doesn't hold serves as its own title.
  const title = tasksByPath.value.get(path)?.title ?? path;
  const parts = {
    head: <TaskDetailHeader path={path} />,
    children: <TaskDetailScope path={path} />,
    onClose: closeTaskSheet,
  };
  // A phone gets the dialog even in 'sheet' mode.
  if (preferences.value.taskDetailMode !== 'sheet' || isPhone()) return <Modal title={title} size="wide" {...parts} />;
  return (
    <SideSheet
      label={title}
      width={workspaceState().tasks.sheetWidth}
      min={taskSheetWidthBounds.min}
      max={taskSheetWidthBounds.max}
      onWidth={(sheetWidth) => patchWorkspaceState({ tasks: { ...workspaceState().tasks, sheetWidth } })}
      {...parts}
    />
  );
}
