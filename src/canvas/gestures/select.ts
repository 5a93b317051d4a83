/*
 * Holds the ways a press changes the selection: toggling one item, picking an edge, and dragging a
 * rectangle over empty board. The rectangle and the lasso both go through `areaSelector`, which
 * fixes its base at the press and replaces the whole selection at each call. That is why a marquee
 * can shrink again and let go of cards it had caught.
 */
import { batch } from '@preact/signals';
import { rectBetween, rectsOverlap } from '../geometry/rects';
import { reachableItems, strokesInRect } from '../ink/strokeHits';
import type { BoardSession } from '../session';
import { type CanvasSelection, emptyCanvasSelection } from '../store/CanvasStore';
import { type BoardGesture, dragFrom, type GestureInput } from './gesture';

/** Selects an item alone. Additive: it joins the selection, or leaves it. */
export function toggleSelect(
  { store }: BoardSession,
  kind: keyof CanvasSelection,
  id: string,
  additive: boolean,
): void {
  const base = additive ? store.selection.peek() : emptyCanvasSelection;
  const ids = new Set(base[kind]);
  // `delete` tells whether the id was there. When not additive the set starts empty, so the item
  // ends up selected even if it was before.
  if (!ids.delete(id)) ids.add(id);
  store.select({ ...base, [kind]: ids });
}

/** Answers what selects the catch of a marquee or lasso. With Shift, what was selected at the press stays. */
export function areaSelector({ session: { store }, event }: GestureInput) {
  // Read once, at the press. Reading it at each move would keep everything the rectangle had ever
  // touched.
  const base = event.shiftKey ? store.selection.peek() : emptyCanvasSelection;
  return ({ nodes, strokes }: { readonly nodes: readonly string[]; readonly strokes: readonly string[] }) =>
    store.select({
      nodes: new Set([...base.nodes, ...nodes]),
      edges: base.edges,
      strokes: new Set([...base.strokes, ...strokes]),
    });
}

/**
 * Claims the press with a session that has no handlers: the edge is toggled at once, and dragging
 * on does nothing.
 */
export const pickEdge: BoardGesture = {
  name: 'pick-edge',
  start({ session, event, hit }) {
    if (event.button !== 0 || hit.kind !== 'edge' || hit.id === null) return null;
    toggleSelect(session, 'edges', hit.id, event.shiftKey);
    return { name: 'select' };
  },
};

/** A drag over empty board selects all that its rectangle overlaps. */
export const marquee: BoardGesture = {
  name: 'marquee',
  start(input) {
    const { session, event, hit } = input;
    if (event.button !== 0 || hit.kind !== 'empty' || session.tool.peek() !== 'select') return null;
    const select = areaSelector(input);
    // Done at the press and not in the first counted move, so that a mere click on empty board
    // deselects.
    if (!event.shiftKey) session.store.clearSelection();
    const drag = dragFrom(input, 'marquee');
    const finish = () => {
      session.marquee.value = null;
    };
    return {
      name: 'marquee',
      move(_event, screen, world) {
        if (!drag.follow(screen)) return;
        // What is hidden by a collapse is passed on, as cards and strokes that can't be seen
        // should not be caught.
        const [doc, hidden] = [session.store.doc.peek(), session.scene.collapse.peek()];
        const rect = rectBetween(input.world, world);
        const cards = reachableItems(doc, hidden).nodes.filter((node) => rectsOverlap(node, rect));
        batch(() => {
          session.marquee.value = rect;
          select({ nodes: cards.map(({ id }) => id), strokes: strokesInRect(doc, rect, hidden) });
        });
      },
      end: finish,
      cancel: finish,
    };
  },
};
