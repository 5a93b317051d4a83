import { getStroke, type StrokeOptions } from 'perfect-freehand';
import type { InkStroke } from '../../bridge/records/boards';
import { BoundedCache } from '../../shared/boundedCache';
import { memoize } from '../../shared/memoize';
import { isFiniteNumber, isText } from '../../shared/recordRules';
import { withFallback } from '../../shared/withFallback';
import { boundsOfPoints, type Rect } from '../geometry/rects';
import { decodeInkPoints, type InkPoint } from './pointCodec';

export type InkStyle = Pick<InkStroke, 'tool' | 'color' | 'size' | 'pen'>;

export type OutlinePoint = readonly [x: number, y: number];

/** The filled shape of a stroke, in the units of its points. */
export interface StrokeOutline {
  readonly polygon: readonly OutlinePoint[];
  /** Closed SVG path data. */
  readonly d: string;
  readonly box: Rect;
}

export interface OutlineOptions {
  /** The coarser outline of a board seen from afar. */
  readonly detail?: boolean;
  /** False while the stroke is being drawn. */
  readonly last?: boolean;
}

const cacheLimit = 4000;
const decodedPoints = new BoundedCache<string, readonly InkPoint[]>(cacheLimit);
const outlines = new BoundedCache<string, StrokeOutline>(cacheLimit);

/** How a stroke is drawn, whatever its record holds. */
export function inkStyle({ tool, color, size, pen }: InkStroke): InkStyle {
  return {
    tool: tool === 'highlighter' ? tool : 'pen',
    color: isText(color) ? color : '',
    size: isFiniteNumber(size) && size > 0 ? size : 4,
    pen: pen === true,
  };
}

/** The points of a stroke, relative to its origin. None when they can't be read. */
export function strokePoints(stroke: InkStroke): readonly InkPoint[] {
  const withPressure = stroke.pen === true;
  const key = `${Number(withPressure)}|${pointsText(stroke)}`;
  const points = decodedPoints.get(key) ?? withFallback(() => decodeInkPoints(pointsText(stroke), withPressure), []);
  decodedPoints.set(key, points);
  return points;
}

function pointsText({ points }: InkStroke): string {
  return isText(points) ? points : '';
}

/** The points of a stroke, in world units. */
export function absoluteStrokePoints(stroke: InkStroke): InkPoint[] {
  return strokePoints(stroke).map(([x, y, pressure]) => [x + stroke.x, y + stroke.y, pressure]);
}

/** The settings of perfect-freehand for a kind of stroke. */
function freehandOptions(style: InkStyle, { detail = false, last = false }: OutlineOptions): StrokeOptions {
  const options = {
    size: style.size,
    thinning: 0.6,
    smoothing: 0.5,
    streamline: detail ? 0.7 : 0.5,
    simulatePressure: false,
    start: { cap: true, taper: 0 },
    end: { cap: true, taper: 0 },
    last,
  };
  if (style.tool === 'highlighter') return { ...options, size: style.size * 4, thinning: 0 };
  return style.pen ? options : { ...options, thinning: 0.5, simulatePressure: true };
}

export function outlineOfPoints(points: readonly InkPoint[], style: InkStyle, options: OutlineOptions): StrokeOutline {
  const input = points.map(([x, y, pressure]) => [x, y, pressure]);
  const polygon: readonly OutlinePoint[] = getStroke(input, freehandOptions(style, options));
  const box = boundsOfPoints(polygon.map(([x, y]) => ({ x, y }))) ?? { x: 0, y: 0, width: 0, height: 0 };
  return { polygon, d: outlinePath(polygon), box };
}

/** The outline of a finished stroke; cached. */
export function outlineOfStroke(stroke: InkStroke, detail = false): StrokeOutline {
  const style = inkStyle(stroke);
  const key = `${style.tool}|${style.pen}|${style.size}|${detail}|${pointsText(stroke)}`;
  const outline = outlines.get(key) ?? outlineOfPoints(strokePoints(stroke), style, { detail, last: true });
  outlines.set(key, outline);
  return outline;
}

/** A smooth closed curve along a polygon; "" for fewer than four points. */
export function outlinePath(polygon: readonly OutlinePoint[]): string {
  const [first, second, third, ...rest] = polygon;
  if (!first || !second || !third || rest.length === 0) return '';
  const curve = rest.map((point, index) => `${midpointText(rest[index - 1] ?? third, point)} `).join('');
  return `M${pointText(first)} Q${pointText(second)} ${midpointText(second, third)} T${curve}Z`;
}

function pointText([x, y]: OutlinePoint): string {
  return `${x.toFixed(2)},${y.toFixed(2)}`;
}

function midpointText(a: OutlinePoint, b: OutlinePoint): string {
  return pointText([(a[0] + b[0]) / 2, (a[1] + b[1]) / 2]);
}

/**
 * The rectangle around a drawn stroke, in world units. Every change of a board measures all its strokes, and there may be
 * more of them than outlines in the cache.
 */
export const strokeBounds = memoize((stroke: InkStroke): Rect => {
  const { box } = outlineOfStroke(stroke);
  return { ...box, x: box.x + stroke.x, y: box.y + stroke.y };
}, new WeakMap());
