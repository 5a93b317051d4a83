import type { CanvasSide } from '../../bridge/records/boards';
import { centreOf, type Point, type Rect } from './rects';

/** The side of a card that looks in a direction. */
export const sideTowards = { up: 'top', down: 'bottom', left: 'left', right: 'right' } as const;

export type Direction = keyof typeof sideTowards;

export const oppositeSide: Readonly<Record<CanvasSide, CanvasSide>> = {
  top: 'bottom',
  right: 'left',
  bottom: 'top',
  left: 'right',
};

/** The unit vectors that point out of each side of a card. */
export const sideNormals: Readonly<Record<CanvasSide, Point>> = {
  top: { x: 0, y: -1 },
  right: { x: 1, y: 0 },
  bottom: { x: 0, y: 1 },
  left: { x: -1, y: 0 },
};

/** The item with the lowest score, of equals the first. One that scores `Infinity` is never chosen. */
export function lowestScoring<Item>(items: Iterable<Item>, score: (item: Item) => number): Item | null {
  let best: Item | null = null;
  let lowest = Infinity;
  for (const item of items) {
    const value = score(item);
    if (value < lowest) [best, lowest] = [item, value];
  }
  return best;
}

/** The side of a rectangle that is nearest to a point; of equally near ones, the first clockwise from the top. */
export function nearestSide({ x, y, width, height }: Rect, point: Point): CanvasSide {
  const offsets = { top: point.y - y, right: x + width - point.x, bottom: y + height - point.y, left: point.x - x };
  return lowestScoring(['top', 'right', 'bottom', 'left'] as const, (side) => Math.abs(offsets[side])) ?? 'top';
}

/** The candidate that an arrow key leads to. Being off to the side counts twice as much as being far ahead. */
export function nearestInDirection(
  from: Rect,
  candidates: readonly { readonly id: string; readonly rect: Rect }[],
  direction: Direction,
): string | null {
  const origin = centreOf(from);
  const unit = sideNormals[sideTowards[direction]];
  const nearest = lowestScoring(candidates, ({ rect }) => {
    const centre = centreOf(rect);
    const [dx, dy] = [centre.x - origin.x, centre.y - origin.y];
    const along = dx * unit.x + dy * unit.y;
    return along > 0.5 ? along + 2 * Math.abs(dx * unit.y - dy * unit.x) : Infinity;
  });
  return nearest?.id ?? null;
}
