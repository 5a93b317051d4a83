/** A point as ink keeps it: x and y first, and whatever follows. */
export type Vertex = readonly [x: number, y: number, ...more: number[]];

export function vertexDistance(a: Vertex, b: Vertex): number {
  return Math.hypot(b[0] - a[0], b[1] - a[1]);
}

/** The distance from a point to the line segment between `a` and `b`. */
export function segmentDistance([x, y]: Vertex, [ax, ay]: Vertex, [bx, by]: Vertex): number {
  const [dx, dy] = [bx - ax, by - ay];
  const along = Math.min(1, Math.max(0, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1)));
  return Math.hypot(x - ax - along * dx, y - ay - along * dy);
}

/** The distance from a point to the nearest side of a closed polygon. */
export function polygonDistance(point: Vertex, polygon: readonly Vertex[]): number {
  return polygon.reduce(
    (least, corner, index) => Math.min(least, segmentDistance(point, polygon.at(index - 1) ?? corner, corner)),
    Number.POSITIVE_INFINITY,
  );
}

/** Whether a point lies in a polygon, by the even-odd rule. */
export function isInPolygon([x, y]: Vertex, polygon: readonly Vertex[]): boolean {
  let isInside = false;
  polygon.forEach((corner, index) => {
    const [[ax, ay], [bx, by]] = [corner, polygon.at(index - 1) ?? corner];
    if (ay > y !== by > y && x < ax + ((y - ay) * (bx - ax)) / (by - ay)) isInside = !isInside;
  });
  return isInside;
}

/** Ramer–Douglas–Peucker: keeps the ends, and the points without which the line would stray beyond the tolerance. */
export function simplifyPolyline<P extends Vertex>(points: readonly P[], tolerance: number): P[] {
  const kept = new Set([0, points.length - 1]);
  const ranges: [number, number][] = [[0, points.length - 1]];
  for (let range = ranges.pop(); range; range = ranges.pop()) {
    const [from, to] = range;
    const [a, b] = [points[from], points[to]];
    if (!a || !b) continue;
    let [farthest, most] = [-1, tolerance];
    for (let index = from + 1; index < to; index++) {
      const distance = segmentDistance(points[index] ?? a, a, b);
      if (distance > most) [farthest, most] = [index, distance];
    }
    if (farthest < 0) continue;
    kept.add(farthest);
    ranges.push([from, farthest], [farthest, to]);
  }
  return points.filter((_, index) => kept.has(index));
}
