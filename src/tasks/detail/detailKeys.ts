import { isTypingTarget } from '../../shared/keyboard';
import { openFile } from '../../state/navigate';
import { closeTaskSheet, detailOrder, openTaskSheet } from './openTaskDetail';

/** Shows the task so many places further in the list behind the detail, if there is one. */
export function stepTaskDetail(path: string, step: number): void {
  const order = detailOrder(path);
  const next = order.includes(path) ? order[order.indexOf(path) + step] : undefined;
  if (next !== undefined) openTaskSheet(next);
}

export function openTaskAsPage(path: string): void {
  closeTaskSheet();
  openFile(path);
}

const keyActions: Readonly<Record<string, (path: string) => void>> = {
  ArrowDown: (path) => stepTaskDetail(path, 1),
  ArrowUp: (path) => stepTaskDetail(path, -1),
  Enter: openTaskAsPage,
  ' ': closeTaskSheet,
};

/** The keys of the detail, outside its fields. Enter and Space stay a button's own. */
export function taskDetailKeys(path: string, event: KeyboardEvent): void {
  const { key, target } = event;
  const action = keyActions[key];
  const pressesButton = !key.startsWith('Arrow') && target instanceof HTMLButtonElement;
  if (!action || pressesButton || isTypingTarget(target)) return;
  event.preventDefault();
  action(path);
}
