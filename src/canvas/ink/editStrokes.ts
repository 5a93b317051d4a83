import type { CanvasFile, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { patchStrokes } from '../document/editCanvas';
import { placedStrokes } from '../document/readCanvas';
import { type Vertex, vertexDistance } from '../geometry/polygons';
import { boundsOfPoints, type Point, type Rect, rectContains } from '../geometry/rects';
import { encodeInkPoints, type InkPoint } from './pointCodec';
import { absoluteStrokePoints, type InkStyle, inkStyle, strokeBounds, strokePoints } from './strokes';

type StrokeExtras = Omit<InkStroke, keyof InkStyle | 'id' | 'x' | 'y' | 'points'>;

/** The keys that a stroke keeps when it is made anew, known or not. */
function strokeExtras({ id, tool, color, size, x, y, pen, points, ...extras }: InkStroke): StrokeExtras {
  return extras;
}

/** The rectangle around the points themselves, without the width of the nib. */
export function boxOfPoints(points: readonly Vertex[]): Rect {
  return boundsOfPoints(points.map(([x, y]) => ({ x, y }))) ?? { x: 0, y: 0, width: 0, height: 0 };
}

/** A stroke through points in world units. */
export function makeStroke(
  id: string,
  points: readonly InkPoint[],
  style: InkStyle,
  extras: StrokeExtras = {},
): InkStroke {
  const { tool, color, size, pen } = style;
  const box = boxOfPoints(points);
  const [x, y] = [Math.floor(box.x), Math.floor(box.y)];
  const relative = points.map(([px, py, pressure]): InkPoint => [px - x, py - y, pressure]);
  return { id, tool, color, size, x, y, pen, points: encodeInkPoints(relative, pen), ...extras };
}

/**
 * Stretches a stroke away from a point, and its nib with it. A factor below 0 mirrors. One whose points can't be read
 * stays.
 */
export function scaleStroke(stroke: InkStroke, origin: Point, sx: number, sy: number): InkStroke {
  if (strokePoints(stroke).length === 0) return stroke;
  const style = inkStyle(stroke);
  const size = Math.max(0.5, Math.round(style.size * Math.sqrt(Math.abs(sx * sy)) * 100) / 100);
  const points = absoluteStrokePoints(stroke).map(
    ([x, y, pressure]): InkPoint => [origin.x + (x - origin.x) * sx, origin.y + (y - origin.y) * sy, pressure],
  );
  return makeStroke(stroke.id, points, { ...style, size }, strokeExtras(stroke));
}

/** The points of a line, and more between them, so that no two neighbours are farther apart than `step`. */
export function resamplePoints(points: readonly InkPoint[], step: number): InkPoint[] {
  return points.flatMap((to, index) => {
    const from = points[index - 1];
    if (!from) return [to];
    const parts = Math.max(1, Math.ceil(vertexDistance(from, to) / step));
    return Array.from({ length: parts }, (_, part): InkPoint => {
      const between = (key: 0 | 1 | 2) => from[key] + ((to[key] - from[key]) * (part + 1)) / parts;
      return [between(0), between(1), between(2)];
    });
  });
}

/** What an eraser leaves of a stroke; the first piece keeps its id. Null when the eraser doesn't touch it. */
export function splitStrokeAt(stroke: InkStroke, at: Point, radius: number, newId: () => string): InkStroke[] | null {
  const style = inkStyle(stroke);
  const reach = radius + (style.tool === 'highlighter' ? style.size * 2 : style.size / 2);
  const runs: InkPoint[][] = [[]];
  for (const sample of resamplePoints(absoluteStrokePoints(stroke), Math.max(0.5, reach / 2))) {
    if (vertexDistance(sample, [at.x, at.y]) <= reach) runs.push([]);
    else runs.at(-1)?.push(sample);
  }
  if (runs.length === 1) return null;
  return runs
    .filter((run) => run.length >= 2)
    .map((run, index) => makeStroke(index === 0 ? stroke.id : newId(), run, style, strokeExtras(stroke)));
}

/** Where the strokes start that go along with a move: the selected ones, and those wholly inside a moved group. */
export function strokesMovingWith(
  doc: CanvasFile,
  selected: ReadonlySet<string>,
  moved: readonly CanvasNodeRecord[],
): Map<string, Point> {
  const groups = moved.filter(({ type }) => type === 'group');
  const moving = placedStrokes(doc).filter(
    (stroke) => selected.has(stroke.id) || groups.some((group) => rectContains(group, strokeBounds(stroke))),
  );
  return new Map(moving.map(({ id, x, y }) => [id, { x, y }]));
}

/** The patches that put items so far from where they started. */
export function shiftedPlaces(starts: ReadonlyMap<string, Point>, dx: number, dy: number): Map<string, Point> {
  return new Map([...starts].map(([id, { x, y }]) => [id, { x: x + dx, y: y + dy }]));
}

export function shiftStrokes(doc: CanvasFile, starts: ReadonlyMap<string, Point>, dx: number, dy: number): CanvasFile {
  return patchStrokes(doc, shiftedPlaces(starts, dx, dy));
}

/** Whether the device measures pressure. Those that don't report 0, 0.5 or 1. */
export function isPenLike({ pointerType, pressure }: Pick<PointerEvent, 'pointerType' | 'pressure'>): boolean {
  return pointerType === 'pen' || (pressure > 0 && pressure < 1 && pressure !== 0.5);
}
