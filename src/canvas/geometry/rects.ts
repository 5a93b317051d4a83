export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Rect extends Point, Size {}

/** The four fields, without the rest of a record. */
export function rectOf({ x, y, width, height }: Rect): Rect {
  return { x, y, width, height };
}

/** Whether a record has all four numbers of a rectangle: one from a file may lack them. */
export function isFiniteRect({ x, y, width, height }: Rect): boolean {
  return Number.isFinite(x) && Number.isFinite(y) && Number.isFinite(width) && Number.isFinite(height);
}

export function centreOf({ x, y, width, height }: Rect): Point {
  return { x: x + width / 2, y: y + height / 2 };
}

export function unionRect(a: Rect | null, b: Rect): Rect {
  if (!a) return rectOf(b);
  const x = Math.min(a.x, b.x);
  const y = Math.min(a.y, b.y);
  const width = Math.max(a.x + a.width, b.x + b.width) - x;
  const height = Math.max(a.y + a.height, b.y + b.height) - y;
  return { x, y, width, height };
}

/** The rectangle around all items that have a place; null when none has. */
export function boundsOf(rects: Iterable<Rect>): Rect | null {
  let bounds: Rect | null = null;
  for (const rect of rects) if (isFiniteRect(rect)) bounds = unionRect(bounds, rect);
  return bounds;
}

export function boundsOfPoints(points: readonly Point[]): Rect | null {
  return boundsOf(points.map(({ x, y }) => ({ x, y, width: 0, height: 0 })));
}

/** Rectangles that only touch don't overlap. */
export function rectsOverlap(a: Rect, b: Rect): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/** Whether one rectangle lies wholly inside another; their edges may touch. */
export function rectContains(outer: Rect, inner: Rect): boolean {
  return (
    inner.x >= outer.x &&
    inner.y >= outer.y &&
    inner.x + inner.width <= outer.x + outer.width &&
    inner.y + inner.height <= outer.y + outer.height
  );
}

/** A rectangle that is larger by so much on each side. */
export function inflateRect({ x, y, width, height }: Rect, dx: number, dy = dx): Rect {
  return { x: x - dx, y: y - dy, width: width + 2 * dx, height: height + 2 * dy };
}

/** The rectangle between two opposite corners, given in any order. */
export function rectBetween(a: Point, b: Point): Rect {
  return { x: Math.min(a.x, b.x), y: Math.min(a.y, b.y), width: Math.abs(b.x - a.x), height: Math.abs(b.y - a.y) };
}
