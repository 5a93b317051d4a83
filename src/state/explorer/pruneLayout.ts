import { joinPath } from '../../shared/pathParts';
import { buildLayout, type ExplorerLayout, layoutMapEntries, type PathMap } from './layoutFormat';

/** Lists with what `change` makes of them; those that it empties are left out. */
export function changedLists(
  lists: PathMap<readonly string[]>,
  change: (list: readonly string[], folder: string) => readonly string[],
): PathMap<readonly string[]> {
  const changed = Object.entries(lists).map(([folder, list]) => [folder, change(list, folder)] as const);
  return Object.fromEntries(changed.filter(([, list]) => list.length > 0));
}

/** The layout without all that it says of paths that are gone. */
export function pruneLayout(layout: ExplorerLayout, isGone: (path: string) => boolean): ExplorerLayout {
  const pruned = buildLayout(layout.panels, (name) => layoutMapEntries(layout, name).filter(([path]) => !isGone(path)));
  return {
    ...pruned,
    order: changedLists(pruned.order, (names, folder) => names.filter((name) => !isGone(joinPath(folder, name)))),
    pinned: changedLists(pruned.pinned, (paths) => paths.filter((path) => !isGone(path))),
  };
}
