import { baseName, isAtOrUnder, movedPath } from '../../shared/pathParts';
import { selectedTreePath } from '../explorer/treeState';
import { activeLeaf, type LeafKind, patchLeaf, setSingleLeaf } from '../leaves';
import { closeLeaf, tellMove } from '../navigate';
import { onPathMoved, onPathTrashed } from './pathMoves';

const kindsWithPaths: readonly LeafKind[] = ['note', 'table', 'folder'];

/** The open leaf, if it shows the path or something in it. */
function leafAtOrUnder(path: string) {
  const leaf = activeLeaf.peek();
  if (!leaf?.target || !kindsWithPaths.includes(leaf.kind) || !isAtOrUnder(leaf.target, path)) return null;
  return { ...leaf, target: leaf.target };
}

function moveLeaf(from: string, to: string): void {
  const leaf = leafAtOrUnder(from);
  if (!leaf) return;
  const target = movedPath(leaf.target, from, to);
  patchLeaf(leaf.id, { target, title: baseName(target), history: [target] });
  tellMove(leaf, target);
}

/** Lets the open leaf and the selection follow what the page moves and deletes. */
export function startFollowingMoves(): void {
  onPathMoved((from, to) => {
    const selected = selectedTreePath.peek();
    if (selected !== null) selectedTreePath.value = movedPath(selected, from, to);
    moveLeaf(from, to);
  });
  onPathTrashed((path) => {
    if (isAtOrUnder(selectedTreePath.peek() ?? '', path)) selectedTreePath.value = null;
    if (!leafAtOrUnder(path)) return;
    setSingleLeaf(null);
    closeLeaf();
  });
}
