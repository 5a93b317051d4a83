import { isAtOrUnder, movedPath } from '../../bridge/paths';
import type { VaultEntry } from '../../bridge/records/vault';
import { mergeChanges } from '../../shared/mergeChanges';
import { baseName, dirName } from '../../shared/pathParts';
import { explorerLayout, setExplorerLayout } from './explorerLayout';
import { buildLayout, type ExplorerLayout, entryAt, layoutMapEntries } from './layoutFormat';
import { changedLists, pruneLayout } from './pruneLayout';

type Order = ExplorerLayout['order'];

/** A folder without a list gets none. */
function withNames(order: Order, folder: string, change: (names: readonly string[]) => readonly string[]): Order {
  const names = entryAt(order, folder);
  return names ? { ...order, [folder]: change(names) } : order;
}

function withoutName(order: Order, path: string): Order {
  return withNames(order, dirName(path), (names) => names.filter((name) => name !== baseName(path)));
}

function withMovedName(order: Order, from: string, to: string): Order {
  const [oldName, newName, folder] = [baseName(from), baseName(to), dirName(to)];
  if (dirName(from) === folder) {
    return withNames(order, folder, (names) => names.map((name) => (name === oldName ? newName : name)));
  }
  return withNames(withoutName(order, from), folder, (names) =>
    names.includes(newName) ? names : [...names, newName],
  );
}

/** Takes along all that the layout says of a renamed or moved path and of what lies in it, and the covers that show it. */
export function carryLayoutOver(from: string, to: string): void {
  const move = (path: string) => movedPath(path, from, to);
  const old = explorerLayout.peek();
  const layout = buildLayout(old.panels, (name) =>
    layoutMapEntries(old, name).map(([path, entry]) => [move(path), entry] as const),
  );
  const covers = Object.entries(layout.covers).map(([path, cover]) => [path, { ...cover, path: move(cover.path) }]);
  setExplorerLayout({
    ...layout,
    order: withMovedName(layout.order, from, to),
    covers: Object.fromEntries(covers),
    pinned: changedLists(layout.pinned, (paths) => paths.map(move)),
  });
}

/** Drops all that the layout says of a deleted path and of what lay in it. The answer brings exactly that back. */
export function forgetLayoutPaths(deleted: string): () => void {
  const before = explorerLayout.peek();
  const after = pruneLayout(before, (path) => isAtOrUnder(path, deleted));
  setExplorerLayout(after);
  return () => setExplorerLayout(mergeChanges(after, explorerLayout.peek(), before) as ExplorerLayout);
}

/** A folder's entries in the order that the user gave them, at every depth. Those without a place come last. */
export function applyManualOrder(entries: readonly VaultEntry[], folder: string): readonly VaultEntry[] {
  const ordered = entries.map((entry) =>
    entry.is_dir ? { ...entry, children: applyManualOrder(entry.children, entry.path) } : entry,
  );
  const names = [...new Set(entryAt(explorerLayout.value.order, folder))];
  if (names.length === 0) return ordered;
  const places = new Map(names.map((name, index) => [name, index]));
  const placeOf = ({ name }: VaultEntry) => places.get(name) ?? names.length;
  return ordered.sort((a, b) => placeOf(a) - placeOf(b));
}
