import type { Point } from '../geometry/rects';

const tolerance = 0.01;

/** A point in SVG path data. */
export function pathPoint({ x, y }: Point): string {
  return `${Math.round(x * 100) / 100} ${Math.round(y * 100) / 100}`;
}

/** The point that lies `length` times the direction away. */
export function pointAlong(point: Point, direction: Point, length: number): Point {
  return { x: point.x + direction.x * length, y: point.y + direction.y * length };
}

export function distance(a: Point, b: Point): number {
  return Math.hypot(b.x - a.x, b.y - a.y);
}

function towards(from: Point, to: Point, length: number): Point {
  return pointAlong(from, { x: to.x - from.x, y: to.y - from.y }, length / distance(from, to));
}

/** The corners between two points that are left and reached along the normals of their cards' sides. */
export function elbowPoints(from: Point, fromNormal: Point, to: Point, toNormal: Point): Point[] {
  const leavesSideways = fromNormal.x !== 0;
  if (leavesSideways !== (toNormal.x !== 0)) return [leavesSideways ? { x: to.x, y: from.y } : { x: from.x, y: to.y }];
  const middle = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 };
  return [from, to].map(({ x, y }) => (leavesSideways ? { x: middle.x, y } : { x, y: middle.y }));
}

/** A polyline without repeated points, and without those where the line runs on or doubles back. */
export function cleanPolyline(points: readonly Point[]): Point[] {
  const kept: Point[] = [];
  for (const point of points) {
    const [before, last] = [kept.at(-2), kept.at(-1)];
    if (last && Math.abs(point.x - last.x) < tolerance && Math.abs(point.y - last.y) < tolerance) continue;
    if (before && last) {
      const cross = (last.x - before.x) * (point.y - last.y) - (last.y - before.y) * (point.x - last.x);
      if (Math.abs(cross) < tolerance) kept.pop();
    }
    kept.push(point);
  }
  return kept;
}

/** Path data. No corner takes more than half of a segment. */
export function roundedPolyline(points: readonly Point[], radius: number): string {
  if (points.length < 2) return '';
  const commands = points.map((point, index) => {
    const [before, after] = [points[index - 1], points[index + 1]];
    if (!before) return `M${pathPoint(point)}`;
    const reach = after ? Math.min(radius, distance(before, point) / 2, distance(point, after) / 2) : 0;
    if (!after || reach <= tolerance) return `L${pathPoint(point)}`;
    const [entry, exit] = [towards(point, before, reach), towards(point, after, reach)];
    return `L${pathPoint(entry)} Q${pathPoint(point)} ${pathPoint(exit)}`;
  });
  return commands.join(' ');
}

/** The point at half the length. */
export function polylineMidpoint(points: readonly Point[]): Point {
  const segments = points.map((to, index) => ({ from: points[index - 1] ?? to, to }));
  let left = segments.reduce((sum, { from, to }) => sum + distance(from, to), 0) / 2;
  for (const { from, to } of segments) {
    const length = distance(from, to);
    if (length > 0 && length >= left) return towards(from, to, left);
    left -= length;
  }
  return points.at(-1) ?? { x: 0, y: 0 };
}
