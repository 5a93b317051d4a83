import { signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { errorText } from '../../bridge/hostErrors';
import { toastError } from '../../shared/toast/toast';
import { closeTaskSheet, taskSheetPath } from './openTaskDetail';

const dialog = signal<ComponentType<{ readonly path: string }> | null>(null);

async function loadDialog(): Promise<void> {
  try {
    dialog.value = (await import('./TaskDetailDialog')).TaskDetailDialog;
  } catch (error) {
    closeTaskSheet();
    toastError(errorText(error));
  }
}

/** Shows the task of `taskSheetPath` over the page. Its script loads with the first one. */
export function TaskDetailOverlay() {
  const path = taskSheetPath.value;
  const Dialog = dialog.value;
  const isAwaited = path !== null && !Dialog;
  useLayoutEffect(() => {
    if (isAwaited) void loadDialog();
  }, [isAwaited]);
  return path !== null && Dialog ? <Dialog path={path} /> : null;
}
