import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { isPhone } from '../../shared/isPhone';
import { desktopPanes } from '../../state/desktopPanes';
import { preferences } from '../../state/settings/preferences';
import type { Preferences } from '../../state/settings/preferenceTable';
import { selectTask, visibleTaskOrder } from '../view/selection';

const sheetPath = signal<string | null>(null);

/** The task whose detail lies over the page. It follows the note when that is renamed. */
export const taskSheetPath: ReadonlySignal<string | null> = sheetPath;

export const taskSheetOpen = computed(() => sheetPath.value !== null);

/** The tasks behind the sheet when it was opened, or last went to another of them. */
let openedAmong: readonly string[] = [];

export function openTaskSheet(path: string): void {
  const order = visibleTaskOrder();
  if (order.includes(path) || sheetPath.peek() === null) openedAmong = order;
  sheetPath.value = path;
}

/** The tasks that a detail can go to, in their order, with its own: one that was just finished keeps its place. */
export function detailOrder(path: string): readonly string[] {
  const order = visibleTaskOrder();
  if (order.includes(path)) return order;
  return openedAmong.includes(path) ? openedAmong.filter((other) => other === path || order.includes(other)) : [];
}

export function closeTaskSheet(): void {
  sheetPath.value = null;
}

/** Where the user likes details. A phone has room for them over the page only. Follows changes. */
export function taskDetailMode(): Preferences['taskDetailMode'] {
  return isPhone() ? 'sheet' : preferences.value.taskDetailMode;
}

/** Shows a task over the page, or beside the list, which shows the selected one. */
export function openTaskDetail(path: string): void {
  const mode = taskDetailMode();
  if (mode === 'sheet' || mode === 'modal') openTaskSheet(path);
  else selectTask(path);
  if (mode === 'inspector') desktopPanes.showInspector('info');
}
