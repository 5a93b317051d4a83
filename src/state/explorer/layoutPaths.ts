import type { VaultEntry } from '../../bridge/records/vault';
import { movedLayout, prunedLayout } from '../../shared/fileLayout';
import { mergeChanges } from '../../shared/mergeChanges';
import { isAtOrUnder } from '../../shared/pathParts';
import { onPathMoved } from '../files/pathMoves';
import { explorerLayout, setExplorerLayout } from './explorerLayout';
import { type ExplorerLayout, entryAt } from './layoutFormat';

/** Lets the layout follow every move of a file or folder. Called once by the start-up list. */
export function startLayoutMoves(): void {
  onPathMoved((from, to) => setExplorerLayout(movedLayout(explorerLayout.peek(), from, to)));
}

/** Drops all that the layout says of a deleted path and of what lay in it. The answer brings exactly that back. */
export function forgetLayoutPaths(deleted: string): () => void {
  const before = explorerLayout.peek();
  const after = prunedLayout(before, (path) => isAtOrUnder(path, deleted));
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
