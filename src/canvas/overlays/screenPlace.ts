import type { Camera } from '../camera';
import type { Point, Size } from '../geometry/rects';

/** Pixels that an overlay keeps from the board's edges. */
const overlayMargin = 8;

/** Where a world point is on the screen. Tracked, unlike `toScreen`. */
export function screenPlace(camera: Camera, point: Point): Point {
  const { x, y, zoom } = camera.view.value;
  return { x: (point.x - x) * zoom, y: (point.y - y) * zoom };
}

/** Moves a box of this size into the board. Where it doesn't fit, its top left corner stays in sight. */
export function insideBoard(camera: Camera, { x, y }: Point, size: Size): Point {
  const { width, height } = camera.size.value;
  return {
    x: Math.max(overlayMargin, Math.min(x, width - size.width)),
    y: Math.max(overlayMargin, Math.min(y, height - size.height)),
  };
}
