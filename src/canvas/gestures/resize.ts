/*
 * Resizes one card from the handle that was pressed. The card and the pointer's place are taken at
 * the press, and each move computes a new rectangle from these and the total travel, not from the
 * previous size. All moves share one coalescing key, so ending or cancelling closes a single undo
 * step and keeps the size reached.
 */
import { batch } from '@preact/signals';
import { editBoard } from '../commands/editBoard';
import { patchNodes } from '../document/editCanvas';
import { lockedRatio, placedNode } from '../document/readCanvas';
import { isAtLeast, minCardSize, resizeRect } from '../geometry/resizeRect';
import { snapResize } from '../geometry/snapping';
import { type BoardGesture, dragKey, finishGuidedDrag, isEditingPress } from './gesture';

/** Drags a side or corner of a card. Shift keeps its proportions, and what keeps them doesn't snap. */
export const resize: BoardGesture = {
  name: 'resize',
  start(input) {
    const { session, hit } = input;
    // A handle "resize-se" gives "se", hence the bottom and right sides. Without a handle nothing
    // matches and the press is left to other gestures.
    const [, compass] = /^resize-(.+)/.exec(hit.handle ?? '') ?? [];
    const node = hit.id === null ? undefined : placedNode(session.store.doc.peek(), hit.id);
    if (!compass || !node || !isEditingPress(input)) return null;
    const faces = (letter: string) => compass.includes(letter);
    const sides = { top: faces('n'), right: faces('e'), bottom: faces('s'), left: faces('w') };
    const coalesce = dragKey('resize');
    const finish = () => finishGuidedDrag(session);
    return {
      name: 'resize',
      move({ shiftKey }, _screen, world) {
        // The card's own locked ratio comes before Shift. With Shift, a card of 400 by 200 at the
        // press keeps 2.
        const ratio = lockedRatio(node) ?? (shiftKey ? node.width / node.height : null);
        const free = resizeRect(node, sides, world.x - input.world.x, world.y - input.world.y, ratio);
        const snapped = ratio === null ? snapResize(session, free, sides, node.id) : null;
        // A snap that would make the card smaller than allowed is dropped with its guides, in
        // favour of the unsnapped rectangle.
        const { rect, guides } = snapped && isAtLeast(snapped.rect, minCardSize) ? snapped : { rect: free, guides: [] };
        batch(() => {
          session.gesture.value = 'resize';
          session.guides.value = guides;
          editBoard(session, 'Resize', (doc) => patchNodes(doc, new Map([[node.id, rect]])), { coalesce });
        });
      },
      end: finish,
      cancel: finish,
    };
  },
};
