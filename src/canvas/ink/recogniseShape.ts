import { polygonDistance, segmentDistance, simplifyPolyline, type Vertex, vertexDistance } from '../geometry/polygons';
import { centreOf, type Rect } from '../geometry/rects';
import { boxOfPoints } from './editStrokes';

/** What a stroke that is held still turns into. `rect` lies around its points. */
export type RecognisedShape =
  { readonly kind: 'line' } | { readonly kind: 'rect' | 'diamond' | 'ellipse'; readonly rect: Rect };

const smallestShape = 8;
/** Of its length: how far a line may wobble. */
const lineWobble = 0.04;
/** Of its diagonal: how far the ends of a closed shape may be apart. */
const closingGap = 0.25;
const ellipseErrorLimit = 0.12;
/** Degrees: a smaller turn is no corner. */
const smallestCorner = 30;
const rightAngleSlack = 20;

function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}

/** Degrees from 0 (straight on) to 180 by which a way turns at `b`. */
function turnAngle(a: Vertex, b: Vertex, c: Vertex): number {
  const turn = Math.abs(Math.atan2(c[1] - b[1], c[0] - b[0]) - Math.atan2(b[1] - a[1], b[0] - a[0]));
  return (Math.min(turn, 2 * Math.PI - turn) * 180) / Math.PI;
}

function turnsOf(polygon: readonly Vertex[]): number[] {
  return polygon.map((corner, index) =>
    turnAngle(polygon.at(index - 1) ?? corner, corner, polygon[(index + 1) % polygon.length] ?? corner),
  );
}

/** Whether each reference point has a vertex of its own near it. */
function cornersNear(
  vertices: readonly Vertex[],
  references: readonly Vertex[],
  xTolerance: number,
  yTolerance: number,
): boolean {
  const free = [...vertices];
  return references.every(([x, y]) => {
    const index = free.findIndex(([vx, vy]) => Math.abs(vx - x) <= xTolerance && Math.abs(vy - y) <= yTolerance);
    return index >= 0 && free.splice(index, 1).length === 1;
  });
}

/** The midpoints of the top, right, bottom and left sides. */
export function diamondCorners({ x, y, width, height }: Rect): Vertex[] {
  return [
    [x + width / 2, y],
    [x + width, y + height / 2],
    [x + width / 2, y + height],
    [x, y + height / 2],
  ];
}

function boxCorners({ x, y, width, height }: Rect): Vertex[] {
  return [
    [x, y],
    [x + width, y],
    [x + width, y + height],
    [x, y + height],
  ];
}

function cornersOf(points: readonly Vertex[], size: number, box: Rect): Vertex[] {
  const corners = simplifyPolyline(points, Math.max(2 * size, 1));
  const [first, last] = [corners[0], corners.at(-1)];
  const isClosed = first && last && vertexDistance(first, last) < closingGap * Math.hypot(box.width, box.height);
  if (corners.length > 2 && isClosed) corners.pop();
  while (corners.length > 4) {
    const turns = turnsOf(corners);
    const least = Math.min(...turns);
    if (least >= smallestCorner) break;
    corners.splice(turns.indexOf(least), 1);
  }
  return corners;
}

/** The rectangle or diamond that a closed stroke follows, and how far it strays from it for its size. */
function fitQuadrilateral(
  points: readonly Vertex[],
  size: number,
  box: Rect,
): { readonly kind: 'rect' | 'diamond'; readonly err: number } | null {
  const corners = cornersOf(points, size, box);
  if (corners.length !== 4) return null;
  const standAt = (references: readonly Vertex[]) => cornersNear(corners, references, box.width / 4, box.height / 4);
  const isRect = turnsOf(corners).every((turn) => Math.abs(turn - 90) <= rightAngleSlack) && standAt(boxCorners(box));
  if (!isRect && !standAt(diamondCorners(box))) return null;
  const err = mean(points.map((point) => polygonDistance(point, corners))) / ((box.width + box.height) / 4);
  return { kind: isRect ? 'rect' : 'diamond', err };
}

/** How far the points stray from the ellipse in their box, for its size. */
function ellipseFitError(points: readonly Vertex[], box: Rect): number {
  const [a, b] = [Math.max(box.width / 2, 1), Math.max(box.height / 2, 1)];
  const centre = centreOf(box);
  const errors = points.map(([x, y]) => {
    const angle = Math.atan2(y - centre.y, x - centre.x);
    const radius = (a * b) / Math.hypot(b * Math.cos(angle), a * Math.sin(angle));
    return Math.abs(Math.hypot(x - centre.x, y - centre.y) - radius);
  });
  return mean(errors) / ((a + b) / 2);
}

/** The shape that was meant by points in world units, drawn with a nib of this size; null for none. */
export function recogniseShape(points: readonly Vertex[], size: number): RecognisedShape | null {
  const [first, last] = [points[0], points.at(-1)];
  const rect = boxOfPoints(points);
  const diagonal = Math.hypot(rect.width, rect.height);
  if (!first || !last || points.length < 3 || diagonal < smallestShape) return null;
  const gap = vertexDistance(first, last);
  const isStraight = points.every((point) => segmentDistance(point, first, last) < lineWobble * gap);
  if (gap >= smallestShape && isStraight) return { kind: 'line' };
  if (gap > closingGap * diagonal) return null;
  const ellipseError = ellipseFitError(points, rect);
  const quadrilateral = fitQuadrilateral(points, size, rect);
  if (quadrilateral && quadrilateral.err <= ellipseError) return { kind: quadrilateral.kind, rect };
  return ellipseError < ellipseErrorLimit ? { kind: 'ellipse', rect } : null;
}
