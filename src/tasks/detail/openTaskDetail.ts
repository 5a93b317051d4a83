import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { desktopPanes } from '../../state/desktopPanes';
import { preferences } from '../../state/settings/preferences';
import { selectTask } from '../view/selection';

const sheetPath = signal<string | null>(null);

/** The task whose detail lies over the page. It follows the note when that is renamed. */
export const taskSheetPath: ReadonlySignal<string | null> = sheetPath;

export const taskSheetOpen = computed(() => sheetPath.value !== null);

export function openTaskSheet(path: string): void {
  sheetPath.value = path;
}

export function closeTaskSheet(): void {
  sheetPath.value = null;
}

/** Shows a task where the user likes details: over the page, or beside the list, which shows the selected one. */
export function openTaskDetail(path: string): void {
  const mode = preferences.peek().taskDetailMode;
  if (mode === 'sheet' || mode === 'modal') openTaskSheet(path);
  else selectTask(path);
  if (mode === 'inspector') desktopPanes.showInspector('info');
}
