import { lazyDialog } from '../../shared/dialog/lazyDialog';
import { closeTaskSheet, taskSheetPath } from './openTaskDetail';

const TaskDialog = lazyDialog(async () => (await import('./TaskDetailDialog')).TaskDetailDialog, closeTaskSheet);

/** Shows the task of `taskSheetPath` over the page. */
export function TaskDetailOverlay() {
  const path = taskSheetPath.value;
  return path !== null && <TaskDialog path={path} />;
}
