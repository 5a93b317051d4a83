import { folderNotePath } from '../../bridge/paths';
import type { VaultEntry } from '../../bridge/records/vault';
import { filePathSet, vaultTree } from '../../bridge/vaultTree';
import { baseName } from '../../shared/pathParts';
import { keepSameList } from '../../shared/sameItems';
import { searchKey } from '../../shared/text/searchKey';
import { preferences } from '../settings/preferences';
import { isHiddenEntry } from './hiddenFiles';
import { folderSortOf } from './layoutEntries';
import { applyManualOrder } from './layoutPaths';

/**
 * Folders before files, the newest first, at every depth; a folder is as new as the newest thing in it. `newest` is the
 * latest time of all, 0 without entries.
 */
function sortByModified(entries: readonly VaultEntry[]): { nodes: readonly VaultEntry[]; newest: number } {
  const timed = entries.map((entry) => {
    if (!entry.is_dir) return { entry, time: entry.mtime_ms };
    const { nodes, newest } = sortByModified(entry.children);
    return { entry: { ...entry, children: nodes }, time: Math.max(entry.mtime_ms, newest) };
  });
  timed.sort((a, b) => Number(b.entry.is_dir) - Number(a.entry.is_dir) || b.time - a.time);
  return { nodes: timed.map(({ entry }) => entry), newest: timed.reduce((most, { time }) => Math.max(most, time), 0) };
}

type SortMode = 'name' | 'modified' | 'manual';

/** `given` is the mode whose order the children have from a folder above. */
function listed(folder: string, children: readonly VaultEntry[], given: SortMode): readonly VaultEntry[] {
  const { treeSort, folderNoteRow } = preferences.value;
  const { sort = treeSort, filter } = folderSortOf(folder) ?? {};
  const mode = sort === 'name' ? given : sort;
  let ordered = children;
  if (mode !== given) ordered = mode === 'manual' ? applyManualOrder(children, folder) : sortByModified(children).nodes;

  const ownNote = folderNoteRow || folder === '' ? null : `${baseName(folder)}.md`;
  const wanted = filter && searchKey(filter);
  const shown: VaultEntry[] = [];
  for (const entry of ordered) {
    if (entry.name === ownNote || (wanted && !searchKey(entry.name).includes(wanted))) continue;
    if (isHiddenEntry(entry)) continue;
    const inside = entry.is_dir ? listed(entry.path, entry.children, mode) : entry.children;
    shown.push(inside === entry.children ? entry : { ...entry, children: inside });
  }
  return keepSameList(ordered, shown);
}

/**
 * What a folder shows and in which order, at every depth. Follows settings and layout. Where nothing is hidden or sorted,
 * the entries and lists are the given objects.
 */
export function listFolderChildren(folder: string, children: readonly VaultEntry[]): readonly VaultEntry[] {
  return listed(folder, children, 'name');
}

/** The tree's entry at a path. Null for the vault's root, too. */
export function findTreeEntry(path: string): VaultEntry | null {
  let found: VaultEntry | undefined;
  for (const name of path.split('/')) {
    found = (found?.children ?? vaultTree.value).find((entry) => entry.name === name);
    if (!found) break;
  }
  return found ?? null;
}

/** The path of a folder's own note, if it has one. */
export function folderNoteOf(folder: string): string | null {
  const path = folderNotePath(folder);
  return path !== null && filePathSet.value.has(path) ? path : null;
}
