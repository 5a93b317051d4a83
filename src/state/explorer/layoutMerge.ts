import { joinPath } from '../../shared/pathParts';
import { buildLayout, type ExplorerLayout, type LayoutMapName, layoutMapEntries, type PathMap } from './layoutFormat';

/** Lists with what `change` makes of them; those that it empties are left out. */
export function changedLists(
  lists: PathMap<readonly string[]>,
  change: (list: readonly string[], folder: string) => readonly string[],
): PathMap<readonly string[]> {
  const changed = Object.entries(lists).map(([folder, list]) => [folder, change(list, folder)] as const);
  return Object.fromEntries(changed.filter(([, list]) => list.length > 0));
}

/** The layout without what it says of files and folders that aren't there. */
export function pruneLayout(
  layout: ExplorerLayout,
  files: ReadonlySet<string>,
  folders: ReadonlySet<string>,
): ExplorerLayout {
  const isFile = (path: string) => files.has(path);
  const exists = (path: string) => files.has(path) || folders.has(path);
  const isFolder = (path: string) => path === '' || folders.has(path);
  const keyRules: Partial<Record<LayoutMapName, (path: string) => boolean>> = {
    icons: (path) => path === '' || exists(path),
    covers: exists,
    sheets: isFile,
    pageStyle: isFile,
  };
  const pruned = buildLayout(layout.panels, (name) =>
    layoutMapEntries(layout, name).filter(([path]) => (keyRules[name] ?? isFolder)(path)),
  );
  return {
    ...pruned,
    order: changedLists(pruned.order, (names, folder) => names.filter((name) => exists(joinPath(folder, name)))),
    pinned: changedLists(pruned.pinned, (paths) => paths.filter(exists)),
  };
}

/**
 * This device's layout with the entries that others added. `baseline` is what both come from: it tells an entry that was
 * removed here from one that is new there. Without one the file was never read here, and its order counts, too.
 */
export function mergeWithDiskLayout(
  mine: ExplorerLayout,
  disk: ExplorerLayout,
  baseline: ExplorerLayout | null,
): ExplorerLayout {
  return buildLayout((baseline ? mine : disk).panels, (name) => {
    if (name === 'order' && baseline) return layoutMapEntries(mine, name);
    const wasRemoved = (path: string) =>
      baseline !== null && Object.hasOwn(baseline[name], path) && !Object.hasOwn(mine[name], path);
    return [...layoutMapEntries(disk, name).filter(([path]) => !wasRemoved(path)), ...layoutMapEntries(mine, name)];
  });
}
