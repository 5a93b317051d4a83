import type { Point, Rect } from '../geometry/rects';

/** Places an element of the world layer at a point. */
export function pointStyle({ x, y }: Point) {
  return { left: `${x}px`, top: `${y}px` };
}

/** Places an element of the world layer on a rectangle. */
export function boxStyle(rect: Rect) {
  return { ...pointStyle(rect), width: `${rect.width}px`, height: `${rect.height}px` };
}

/** The value of an attribute that is present or not. */
export function presentIf(isSet: boolean): '' | undefined {
  return isSet ? '' : undefined;
}
