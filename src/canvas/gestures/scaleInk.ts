/*
 * Scales the selected strokes by dragging a corner of their common box. The strokes, the box and
 * the fixed corner are captured at the press, and each move scales those captured strokes afresh,
 * so factors don't multiply from one move to the next. The edits share one coalescing key until
 * the drag finishes.
 */
import { editBoard } from '../commands/editBoard';
import { patchStrokes } from '../document/editCanvas';
import { placedStrokes } from '../document/readCanvas';
import { boundsOf } from '../geometry/rects';
import { scaleStroke } from '../ink/editStrokes';
import { strokeBounds } from '../ink/strokes';
import { type BoardGesture, dragKey, isEditingPress } from './gesture';

/**
 * The least magnitude of a factor, so that ink is never flattened to nothing: 0.005 becomes 0.02
 * and -0.005 becomes -0.02.
 */
const smallestFactor = 0.02;

function withMagnitude(factor: number, magnitude: number): number {
  return factor < 0 ? -magnitude : magnitude;
}

/** A corner of the box around selected ink scales it about the opposite one; evenly with Shift. */
export const scaleInk: BoardGesture = {
  name: 'scale-ink',
  start(input) {
    const { store, gesture } = input.session;
    const [, vertical, horizontal] = /^ink-([ns])([we])$/.exec(input.hit.handle ?? '') ?? [];
    if (!vertical || !isEditingPress(input)) return null;
    const selected = store.selection.peek().strokes;
    const strokes = placedStrokes(store.doc.peek()).filter(({ id }) => selected.has(id));
    const box = boundsOf(strokes.map(strokeBounds));
    if (!box) return null;
    const [isEast, isSouth] = [horizontal === 'e', vertical === 's'];
    const anchor = { x: isEast ? box.x : box.x + box.width, y: isSouth ? box.y : box.y + box.height };
    // Signed from the fixed corner to the dragged one. A straight vertical or horizontal line can
    // have a side of 0, and the 1 keeps the division below finite.
    const toCorner = { x: (isEast ? box.width : -box.width) || 1, y: (isSouth ? box.height : -box.height) || 1 };
    const coalesce = dragKey('scale-ink');
    const finish = () => store.endCoalesce();
    gesture.value = 'scale-ink';
    return {
      name: 'scale-ink',
      move({ shiftKey }, _screen, world) {
        // With a box 100 wide, an east corner dragged 150 from the anchor gives 1.5; dragged 50
        // past the anchor it gives -0.5, a mirror image.
        const [fx, fy] = [(world.x - anchor.x) / toCorner.x, (world.y - anchor.y) / toCorner.y];
        // With Shift the larger magnitude counts for both axes, each with its own sign: 1.5 and
        // -0.5 become 1.5 and -1.5.
        const least = Math.max(smallestFactor, shiftKey ? Math.max(Math.abs(fx), Math.abs(fy)) : 0);
        const limited = (factor: number) => withMagnitude(factor, Math.max(least, Math.abs(factor)));
        const patches = strokes.map((stroke) => {
          const { x, y, size, points } = scaleStroke(stroke, anchor, limited(fx), limited(fy));
          return [stroke.id, { x, y, size, points }] as const;
        });
        editBoard(input.session, 'Scale ink', (doc) => patchStrokes(doc, new Map(patches)), { coalesce });
      },
      end: finish,
      cancel: finish,
    };
  },
};
