import type { MenuEntry, MenuItem } from './menuState';

export function isMenuItem(entry: MenuEntry | null | undefined): entry is MenuItem {
  return entry != null && entry !== 'sep' && 'label' in entry;
}

/** The entries without those for the desktop, and without the separators that would then lie at an edge or side by side. */
export function phoneMenuEntries(entries: readonly MenuEntry[]): readonly MenuEntry[] {
  const kept: MenuEntry[] = [];
  for (const entry of entries) {
    if (isMenuItem(entry) && entry.desktopOnly) continue;
    if (entry === 'sep' && (kept.length === 0 || kept.at(-1) === 'sep')) continue;
    kept.push(entry);
  }
  if (kept.at(-1) === 'sep') kept.pop();
  return kept;
}

/** Positions of the items that the keyboard can reach. */
export function enabledItemIndexes(entries: readonly MenuEntry[]): readonly number[] {
  return entries.flatMap((entry, index) => (isMenuItem(entry) && !entry.disabled ? [index] : []));
}
