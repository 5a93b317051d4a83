/*
 * Changes which cards lie over which, and collapses groups. Order in the file and `zIndex` are
 * handled apart: `moveLayer` rearranges the node list, while `pinLayer` only writes numbers. All
 * changes go through `editBoard`, which refuses them on a read-only board, and the moves hand back
 * the same document when the order stays, so that no empty undo step arises.
 */
import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { isFiniteNumber } from '../../shared/recordRules';
import { sameItems } from '../../shared/sameItems';
import { patchNodes, reorderNodes } from '../document/editCanvas';
import { canvasNodeIndex, placedNodes } from '../document/readCanvas';
import { rectsOverlap } from '../geometry/rects';
import { isCollapsedGroup } from '../scene/collapsedGroups';
import type { BoardSession } from '../session';
import { editBoard, selectItems } from './editBoard';

export type LayerStep = 'front' | 'forward' | 'backward' | 'back';

/**
 * These texts also name the undo steps.
 */
export const layerStepLabels: Readonly<Record<LayerStep, string>> = {
  front: 'Bring to front',
  forward: 'Bring forward',
  backward: 'Send backward',
  back: 'Send to back',
};

/** Moves each named card past the next one of its kind that it overlaps. The same document when none moves. */
function stepLayer(doc: CanvasFile, ids: ReadonlySet<string>, direction: 'forward' | 'backward'): CanvasFile {
  const placed = new Set(placedNodes(doc));
  // Groups compete only with groups and cards with cards. Named cards do not count as obstacles,
  // or moving two overlapping ones would just swap them.
  const competes = (card: CanvasNodeRecord, other: CanvasNodeRecord) =>
    placed.has(other) &&
    !ids.has(other.id) &&
    (card.type === 'group') === (other.type === 'group') &&
    rectsOverlap(card, other);
  // Forward is backward in the reversed list.
  const nodes = direction === 'forward' ? doc.nodes.toReversed() : [...doc.nodes];
  // Splicing during the loop is sound because a card only moves to an earlier index, so those not
  // yet visited keep their places. For a forward in a, far, b, c the reversed list c, b, far, a
  // becomes c, a, b, far, which reads far, b, a, c again.
  for (const [index, card] of nodes.entries()) {
    if (!placed.has(card) || !ids.has(card.id)) continue;
    const below = nodes.findLastIndex((other, position) => position < index && competes(card, other));
    // The inner splice runs first and removes behind `below`, so that index still holds.
    if (below >= 0) nodes.splice(below, 0, ...nodes.splice(index, 1));
  }
  if (direction === 'forward') nodes.reverse();
  return sameItems(nodes, doc.nodes) ? doc : { ...doc, nodes };
}

export function moveLayer(session: BoardSession, ids: Iterable<string>, step: LayerStep): void {
  editBoard(session, layerStepLabels[step], (doc) => {
    if (step === 'forward' || step === 'backward') return stepLayer(doc, new Set(ids), step);
    const moved = reorderNodes(doc, ids, step);
    // Compares the order itself, so bringing the last card to the front records nothing.
    return sameItems(moved.nodes, doc.nodes) ? doc : moved;
  });
}

/** A pinned card stays above all others, wherever it stands in the file. */
export function pinLayer(session: BoardSession, ids: Iterable<string>, pin: boolean): void {
  const chosen = new Set(ids);
  editBoard(session, pin ? 'Pin layer' : 'Unpin layer', (doc) => {
    const nodes = [...canvasNodeIndex(doc).values()];
    // Chosen cards are left out of the maximum. It starts at 0, so the first pin on a board gives
    // 1.
    const highest = nodes.reduce(
      (top, { id, zIndex }) => (!chosen.has(id) && isFiniteNumber(zIndex) ? Math.max(top, zIndex) : top),
      0,
    );
    // A card that is pinned already keeps its number, while unpinning clears any value, even one
    // that is not a number.
    const changing = nodes.filter(
      ({ id, zIndex }) => chosen.has(id) && (pin ? !isFiniteNumber(zIndex) : zIndex !== undefined),
    );
    return patchNodes(doc, new Map(changing.map(({ id }) => [id, { zIndex: pin ? highest + 1 : undefined }])));
  });
}

/** What a group hides by collapsing leaves the selection. */
export function toggleGroupCollapsed(session: BoardSession, id: string): void {
  const group = canvasNodeIndex(session.store.doc.peek()).get(id);
  if (group?.type !== 'group') return;
  const collapse = !isCollapsedGroup(group);
  // Expanding patches in undefined instead of storing false.
  const toggle = (doc: CanvasFile) => patchNodes(doc, { [id]: { collapsed: collapse || undefined } });
  if (!editBoard(session, collapse ? 'Collapse group' : 'Expand group', toggle) || !collapse) return;
  // Read after the edit, so that it includes what this group has just hidden.
  const hidden = session.scene.collapse.peek();
  const { nodes, edges, strokes } = session.store.selection.peek();
  selectItems(session, {
    nodes: [...nodes].filter((node) => !hidden.nodes.has(node)),
    edges,
    strokes: [...strokes].filter((stroke) => !hidden.strokes.has(stroke)),
  });
}
