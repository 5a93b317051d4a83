/*
 * Makes the text and group tools from one factory. While the pointer moves, the snapped rectangle
 * is kept in the session's marquee, and the release takes it from there, goes back to the select
 * tool and hands it to the tool's own add function.
 */
import { addGroup, addTextCard } from '../commands/addCards';
import { type Point, type Rect, rectBetween, type Size } from '../geometry/rects';
import { isAtLeast, minCardSize } from '../geometry/resizeRect';
import { snapMove } from '../geometry/snapping';
import type { BoardSession } from '../session';
import { type BoardGesture, dragFrom, isEditingPress } from './gesture';

/** Without a rectangle, the item gets its usual size around the point. */
type AddItem = (session: BoardSession, at: Point, rect: Rect | undefined) => void;

function snapPoint(session: BoardSession, x: number, y: number): Point {
  // With no size, all three anchors of the rectangle fall on the point itself.
  const { dx, dy } = snapMove(session, { x, y, width: 0, height: 0 }, 0, 0);
  return { x: x + dx, y: y + dy };
}

function dragToSize(tool: 'text' | 'group', least: Size, add: AddItem): BoardGesture {
  const name = `${tool}-tool`;
  return {
    name,
    start(input) {
      const { session, hit } = input;
      if (!isEditingPress(input) || hit.kind !== 'empty' || session.tool.peek() !== tool) return null;
      const drag = dragFrom(input, name);
      return {
        name,
        move(_event, screen, world) {
          if (!drag.follow(screen)) return;
          const { x, y, width, height } = rectBetween(input.world, world);
          // Snapping can swap the corners: with a card's line at 103 and the grid on, at zoom 1,
          // 100 goes to 103 but 109.5 to 100. The outer call puts them in order again.
          session.marquee.value = rectBetween(snapPoint(session, x, y), snapPoint(session, x + width, y + height));
        },
        end() {
          // Has to be read before the next line clears it.
          const rect = session.marquee.peek();
          session.marquee.value = null;
          session.tool.value = 'select';
          add(session, input.world, rect && isAtLeast(rect, least) ? rect : undefined);
        },
        // Unlike a release, this keeps the tool chosen.
        cancel() {
          session.marquee.value = null;
        },
      };
    },
  };
}

/** Drags out a new text card. */
export const textTool = dragToSize('text', minCardSize, (session, at, rect) =>
  addTextCard(session, at, rect && { rect }),
);

/** Drags out a new group. */
export const groupTool = dragToSize('group', { width: 80, height: 60 }, addGroup);
