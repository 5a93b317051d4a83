import { placedNode } from '../document/readCanvas';
import { boundsOf, centreOf, type Point, rectContains } from '../geometry/rects';
import { contentBounds } from '../scene/boardScene';
import type { BoardSession } from '../session';
import { selectedNodes } from './editBoard';

/** Screen pixels that stay free around what the camera is fitted to. */
export const fitMargin = 40;

function screenCentre({ camera }: BoardSession): Point {
  const { width, height } = camera.size.peek();
  return { x: width / 2, y: height / 2 };
}

/** The world point in the middle of the board's element. */
export function viewportCentre(session: BoardSession): Point {
  return session.camera.toWorld(screenCentre(session));
}

/** Shows all there is; of an empty board, its origin. */
export function zoomToFit({ camera, store }: BoardSession, animate = true): void {
  const bounds = contentBounds(store.doc.peek());
  if (bounds) camera.fit(bounds, fitMargin, animate);
  else camera.centreOn({ x: 0, y: 0 }, 1);
}

/** Shows a board that is opened: all there is, or its start where all would be too small to read. */
export function showBoard(session: BoardSession): void {
  const { camera, store } = session;
  const bounds = contentBounds(store.doc.peek());
  // In a note a board is a picture of the whole.
  if (bounds && session.mode.peek() !== 'embed') camera.set(camera.opening(bounds));
  else zoomToFit(session, false);
}

/** Shows the selected cards, if there are any. */
export function zoomToSelection(session: BoardSession): void {
  const bounds = boundsOf(selectedNodes(session));
  if (bounds) session.camera.fit(bounds, fitMargin, true);
}

/** Zooms about the middle of the board's element. */
export function zoomByFactor(session: BoardSession, factor: number): void {
  session.camera.zoomAt(screenCentre(session), factor);
}

/** One pixel for one world unit. */
export function zoomToActual(session: BoardSession): void {
  session.camera.stop();
  session.camera.zoomTo(screenCentre(session), 1);
}

/** Centres a card that is not wholly in view. The zoom stays. */
export function ensureNodeVisible({ camera, store }: BoardSession, id: string): void {
  const node = placedNode(store.doc.peek(), id);
  if (!node || rectContains(camera.viewport(), node)) return;
  camera.centreOn(centreOf(node));
}
