import { type ReadonlySignal, signal } from '@preact/signals';

const itemsPrefix = 'items:';

const target = signal<string | null>(null);

/** Whose icon is being chosen: a path, "" for the vault, or "items:" and a folder for the default of its items. */
export const iconPickerTarget: ReadonlySignal<string | null> = target;

export function openIconPicker(path: string): void {
  target.value = path;
}

export function closeIconPicker(): void {
  target.value = null;
}

/** The folder whose items a target stands for; null when it stands for a path itself. */
export function folderOfItemsTarget(path: string): string | null {
  return path.startsWith(itemsPrefix) ? path.slice(itemsPrefix.length) : null;
}
