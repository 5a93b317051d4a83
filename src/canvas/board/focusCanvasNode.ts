import { fitMargin } from '../commands/zoom';
import { placedNode, placedNodes } from '../document/readCanvas';
import { type Rect, rectContains, rectOf, unionRect } from '../geometry/rects';
import type { BoardSession } from '../session';
import { emptyCanvasSelection } from '../store/CanvasStore';

/** What to show of a card: itself, with the first group that holds it. Null for a card that is not on the board. */
function focusRectOf({ store }: BoardSession, id: string): Rect | null {
  const doc = store.doc.peek();
  const card = placedNode(doc, id);
  if (!card) return null;
  const group = placedNodes(doc).find((other) => other.type === 'group' && other !== card && rectContains(other, card));
  return group ? unionRect(group, card) : rectOf(card);
}

/** Brings a card into view and, except in an embed, selects it. False when there is no such card. */
export function focusCanvasNode(session: BoardSession, id: string, animate: boolean): boolean {
  const rect = focusRectOf(session, id);
  if (!rect) return false;
  if (session.mode.peek() !== 'embed') session.store.select({ ...emptyCanvasSelection, nodes: new Set([id]) });
  session.camera.fit(rect, fitMargin, animate);
  return true;
}
