/**
 * While somebody writes on a board, the view follows: a card that would be too small to read comes near, the caret stays
 * in sight when the on-screen keyboard takes half of the page, and afterwards the board is seen as before.
 */
import { clampNumber } from '../../shared/recordRules';
import type { CameraView } from '../camera';
import { placedNode } from '../document/readCanvas';
import type { Rect, Size } from '../geometry/rects';
import { doubleTapMs } from '../input/doubleTap';
import type { BoardSession } from '../session';

/** Below this zoom nobody can read what they type. */
const readableZoom = 0.7;
/** Pixels around what is brought into view. */
const margin = 16;
/** The tap that ends the writing may be the first of two, and the second has to find the board as it was. */
const returnDelayMs = doubleTapMs + 50;

interface NearView {
  /** Where the user was, and how large the board was then: the phone may be turned meanwhile. */
  readonly home: { readonly view: CameraView; readonly size: Size };
  /** Where the view was last put from here. Once the user has moved it, it stays. */
  at: CameraView;
  timer?: ReturnType<typeof setTimeout>;
}

const nearViews = new WeakMap<BoardSession, NearView>();

/** Where a stretch begins so that it lies in the middle of a room; one that is too long shows its start, or its end. */
function placed(length: number, from: number, to: number, show: 'start' | 'end'): number {
  if (length <= to - from) return (from + to - length) / 2;
  return show === 'start' ? from : to - length;
}

/** The caret starts at the end of a card's text. */
function nearViewOf({ camera }: BoardSession, card: Rect): CameraView {
  const { width, height } = camera.size.peek();
  const { top, bottom } = camera.covered();
  const zoom = clampNumber((width - 2 * margin) / card.width, readableZoom, 1);
  const left = placed(card.width * zoom, margin, width - margin, 'start');
  const start = placed(card.height * zoom, top + margin, height - bottom - margin, 'end');
  return { x: card.x - left / zoom, y: card.y - start / zoom, zoom };
}

/** Brings a card near whose text is about to be written, unless it can be read. Answers what is to be called afterwards. */
export function startNearView(session: BoardSession, id: string): () => void {
  const { camera, store } = session;
  const card = placedNode(store.doc.peek(), id);
  const before = nearViews.get(session);
  clearTimeout(before?.timer);
  const now = camera.view.peek();
  if (card && now.zoom < readableZoom) {
    const at = nearViewOf(session, card);
    nearViews.set(session, { home: before?.home ?? { view: now, size: camera.size.peek() }, at });
    camera.animateTo(at);
  }
  return () => {
    const near = nearViews.get(session);
    if (near) near.timer = setTimeout(() => goHome(session, near), returnDelayMs);
  };
}

function isWhereItWasPut({ camera }: BoardSession, { at }: NearView): boolean {
  const { x, y, zoom } = camera.view.peek();
  return camera.isFlying || (Math.abs(zoom - at.zoom) < 1e-3 && Math.hypot(x - at.x, y - at.y) * zoom < 1);
}

function goHome(session: BoardSession, near: NearView): void {
  if (session.held.pointer) {
    near.timer = setTimeout(() => goHome(session, near), returnDelayMs);
    return;
  }
  nearViews.delete(session);
  if (isWhereItWasPut(session, near)) returnHome(session, near);
}

function returnHome({ camera }: BoardSession, { home }: NearView, ms?: number): void {
  camera.animateTo(camera.turned(home.view, home.size), ms);
}

/** Ends the near view of a board that is left, so that it is remembered as the user had it. */
export function endNearView(session: BoardSession): void {
  const near = nearViews.get(session);
  clearTimeout(near?.timer);
  nearViews.delete(session);
  if (near && isWhereItWasPut(session, near)) returnHome(session, near, 0);
}

/** How far a stretch has to move to lie between two edges. */
function missing(start: number, end: number, from: number, to: number): number {
  if (start < from) return from - start;
  return end > to ? Math.max(to - end, from - start) : 0;
}

/** Moves the board until a place on the page, such as the caret's, is in sight. */
export function keepInSight(session: BoardSession, place: Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>): void {
  const { camera, root } = session;
  if (!root || camera.isFlying) return;
  const board = root.getBoundingClientRect();
  const { top, bottom } = camera.covered();
  const dx = missing(place.left, place.right, board.left + margin, board.right - margin);
  const dy = missing(place.top, place.bottom, board.top + top + margin, board.bottom - bottom - margin);
  if (dx === 0 && dy === 0) return;
  const near = nearViews.get(session);
  const follows = near && isWhereItWasPut(session, near);
  camera.panBy(dx, dy);
  if (follows) near.at = camera.view.peek();
}
