import type { CanvasSide } from '../../bridge/records/boards';
import type { Rect, Size } from './rects';

/** The sides of a rectangle that a handle drags. */
export type MovingSides = { readonly [Side in CanvasSide]?: boolean };

/** The least width and height to which a card can be resized. */
export const minCardSize: Size = { width: 40, height: 30 };

export function isAtLeast({ width, height }: Size, least: Size): boolean {
  return width >= least.width && height >= least.height;
}

/** Drags sides of a rectangle. With a ratio (width by height), the direction that grew more leads the other. */
export function resizeRect(rect: Rect, sides: MovingSides, dx: number, dy: number, ratio: number | null): Rect {
  let [left, top, right, bottom] = [rect.x, rect.y, rect.x + rect.width, rect.y + rect.height];
  if (sides.left) left = Math.min(left + dx, right - minCardSize.width);
  if (sides.right) right = Math.max(right + dx, left + minCardSize.width);
  if (sides.top) top = Math.min(top + dy, bottom - minCardSize.height);
  if (sides.bottom) bottom = Math.max(bottom + dy, top + minCardSize.height);
  let [width, height] = [right - left, bottom - top];
  if (ratio === null || !(ratio > 0 && Number.isFinite(ratio))) return { x: left, y: top, width, height };

  const widthLeads =
    (sides.left || sides.right) && (!(sides.top || sides.bottom) || width / rect.width >= height / rect.height);
  if (widthLeads) height = width / ratio;
  else width = height * ratio;
  const scale = Math.max(1, minCardSize.width / width, minCardSize.height / height);
  [width, height] = [width * scale, height * scale];
  return { x: sides.left ? right - width : left, y: sides.top ? bottom - height : top, width, height };
}
