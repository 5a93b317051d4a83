/*
 * Collects in one set the ids of cards, edges and strokes that stay bright, starting from the
 * selection. Selected groups first add what lies within their rectangles; then one pass over the
 * edges adds direct neighbours.
 */
import type { CanvasFile, InkStroke } from '../../bridge/records/boards';
import { isText } from '../../shared/recordRules';
import { canvasEdgeIndex, placedNodes, placedStrokes } from '../document/readCanvas';
import { type Rect, rectContains } from '../geometry/rects';
import { type CanvasSelection, selectionSize } from '../store/CanvasStore';

/** The ids that focus mode leaves bright: the selection, what its groups hold, and their neighbours. Null without one. */
export function focusScope(
  doc: CanvasFile,
  selection: CanvasSelection,
  strokeRect: (stroke: InkStroke) => Rect,
): ReadonlySet<string> | null {
  if (selectionSize(selection) === 0) return null;
  const groups = placedNodes(doc).filter(({ id, type }) => type === 'group' && selection.nodes.has(id));
  // Cards are kept apart from the scope because the edge pass tests against them.
  const cards = new Set(selection.nodes);
  const scope = new Set([...selection.edges, ...selection.strokes]);
  for (const group of groups) {
    for (const node of placedNodes(doc)) if (rectContains(group, node)) cards.add(node.id);
    for (const stroke of placedStrokes(doc)) if (rectContains(group, strokeRect(stroke))) scope.add(stroke.id);
  }
  for (const id of cards) scope.add(id);
  for (const { id, fromNode, toNode } of canvasEdgeIndex(doc).values()) {
    if (cards.has(fromNode) || cards.has(toNode) || selection.edges.has(id)) {
      // Neighbours go into the scope but not into the cards, so it spreads one step only: with A
      // selected in A–B–C, B is bright and C is not.
      for (const member of [id, fromNode, toNode].filter(isText)) scope.add(member);
    }
  }
  return scope;
}
