import { baseName } from '../shared/pathParts';
import { fileIconOf } from './explorer/fileIcons';
import { iconOf } from './explorer/layoutEntries';
import { patchPreferences, preferences } from './settings/preferences';
import { type RibbonItem, ribbonActions } from './settings/ribbonSettings';

/** Two items with one key are the same. */
export function ribbonItemKey(item: RibbonItem): string {
  if (item.kind === 'action') return `action:${item.id}`;
  return item.kind === 'path' ? `path:${item.path}` : `task:${item.target}`;
}

export function isInRibbon(item: RibbonItem): boolean {
  const key = ribbonItemKey(item);
  return preferences.value.ribbonItems.some((other) => ribbonItemKey(other) === key);
}

/** Adds an item at the end, unless it is there. */
export function addToRibbon(item: RibbonItem): void {
  if (isInRibbon(item)) return;
  patchPreferences({ ribbonItems: [...preferences.peek().ribbonItems, item], ribbonOffered: [...ribbonActions] });
}

/** The item that opens a file or folder. */
export function ribbonPathItem(path: string, isFolder: boolean): Extract<RibbonItem, { kind: 'path' }> {
  const icon = iconOf(path) ?? (isFolder ? 'folder' : fileIconOf(path));
  return { kind: 'path', path, icon, label: baseName(path) || 'Vault' };
}
