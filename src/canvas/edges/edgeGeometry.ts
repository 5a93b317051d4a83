import type { CanvasEdgeRecord, CanvasNodeRecord, CanvasSide } from '../../bridge/records/boards';
import { clampNumber, isOneOf } from '../../shared/recordRules';
import { styleAttr } from '../document/readCanvas';
import { sideNormals } from '../geometry/nearest';
import { boundsOfPoints, centreOf, inflateRect, type Point, type Rect, rectContains } from '../geometry/rects';
import { type ArrowHead, arrowHead, arrowKind, arrowLength } from './arrowHeads';
import {
  cleanPolyline,
  distance,
  elbowPoints,
  pathPoint,
  pointAlong,
  polylineMidpoint,
  roundedPolyline,
} from './polylines';
import { type RouteEnd, routeAroundCards } from './routeAroundCards';

/** All that it takes to draw and hit an edge, in world units. */
export interface EdgeGeometry {
  /** SVG path data of the line. */
  readonly d: string;
  readonly from: { readonly point: Point; readonly side: CanvasSide };
  readonly to: { readonly point: Point; readonly side: CanvasSide };
  readonly fromArrow: ArrowHead | null;
  readonly toArrow: ArrowHead | null;
  /** The middle of the label. */
  readonly label: Point;
  readonly bbox: Rect;
}

const pathStyles = ['bezier', 'direct', 'square', 'a-star'] as const;
export type PathStyle = (typeof pathStyles)[number];

export const canvasSides: readonly CanvasSide[] = ['top', 'right', 'bottom', 'left'];

const shortestControl = 24;
const longestControl = 150;
const stubLength = 30;
const cornerRadius = 10;

interface End extends RouteEnd {
  readonly point: Point;
  /** Where the line stops: at the base of the head, if there is one. */
  readonly lineEnd: Point;
  readonly arrow: ArrowHead | null;
}

interface Line {
  readonly d: string;
  readonly label: Point;
  readonly points: readonly Point[];
}

/** A curve, unless the edge names another style that is known. */
export function pathStyle(edge: CanvasEdgeRecord): PathStyle {
  const style = styleAttr(edge, 'pathfindingMethod');
  return isOneOf(pathStyles, style) ? style : 'bezier';
}

/** The middle of a side. */
export function sidePoint(rect: Rect, side: CanvasSide): Point {
  const [centre, normal] = [centreOf(rect), sideNormals[side]];
  return { x: centre.x + (normal.x * rect.width) / 2, y: centre.y + (normal.y * rect.height) / 2 };
}

/** The side of `a` through which the line to the centre of `b` leaves. */
function facingSide(a: Rect, b: Rect): CanvasSide {
  const [from, to] = [centreOf(a), centreOf(b)];
  const angle = Math.atan2(to.y - from.y, to.x - from.x);
  const corner = Math.atan2(a.height, a.width);
  if (angle > -corner && angle <= corner) return 'right';
  if (angle > corner && angle <= Math.PI - corner) return 'bottom';
  return angle > corner - Math.PI && angle <= -corner ? 'top' : 'left';
}

/** The stored sides; for an end that has none, or floats, the one that faces the other card. */
export function edgeSides(
  { fromSide, fromFloating, toSide, toFloating }: CanvasEdgeRecord,
  from: Rect,
  to: Rect,
): { readonly from: CanvasSide; readonly to: CanvasSide } {
  const start = isOneOf(canvasSides, fromSide) && fromFloating !== true ? fromSide : facingSide(from, to);
  const end = isOneOf(canvasSides, toSide) && toFloating !== true ? toSide : facingSide(to, from);
  // An edge of a card to itself goes round a corner, else there would be nothing to see of it.
  const isLoop = start === end && rectContains(from, to) && rectContains(to, from);
  return { from: start, to: isLoop ? (canvasSides[(canvasSides.indexOf(start) + 1) % 4] ?? end) : end };
}

function endOf(edge: CanvasEdgeRecord, rect: Rect, side: CanvasSide, hasHead: boolean): End {
  const [point, normal] = [sidePoint(rect, side), sideNormals[side]];
  return {
    rect,
    point,
    normal,
    stub: pointAlong(point, normal, stubLength),
    lineEnd: hasHead ? pointAlong(point, normal, arrowLength) : point,
    arrow: hasHead ? arrowHead(arrowKind(edge), point, { x: -normal.x, y: -normal.y }) : null,
  };
}

function curve(from: End, to: End): Line {
  const reach = clampNumber(distance(from.point, to.point) / 2, shortestControl, longestControl);
  const [a, d] = [from.lineEnd, to.lineEnd];
  const [b, c] = [pointAlong(a, from.normal, reach), pointAlong(d, to.normal, reach)];
  return {
    d: `M${pathPoint(a)} C${pathPoint(b)} ${pathPoint(c)} ${pathPoint(d)}`,
    label: { x: (a.x + 3 * b.x + 3 * c.x + d.x) / 8, y: (a.y + 3 * b.y + 3 * c.y + d.y) / 8 },
    points: [a, b, c, d],
  };
}

function polyline(points: readonly Point[]): Line {
  return { d: roundedPolyline(points, cornerRadius), label: polylineMidpoint(points), points };
}

function lineOf(edge: CanvasEdgeRecord, from: End, to: End, cards: readonly CanvasNodeRecord[]): Line {
  const style = pathStyle(edge);
  if (style === 'bezier') return curve(from, to);
  if (style === 'direct') return polyline([from.lineEnd, to.lineEnd]);
  const route = style === 'a-star' ? routeAroundCards(edge, from, to, cards) : null;
  const inner = route ?? elbowPoints(from.stub, from.normal, to.stub, to.normal);
  return polyline(cleanPolyline([from.lineEnd, from.stub, ...inner, to.stub, to.lineEnd]));
}

/** Lays an edge between the `displayRect`s of its cards. Only the style "a-star" goes around other cards. */
export function edgeGeometry(
  edge: CanvasEdgeRecord,
  fromRect: Rect,
  toRect: Rect,
  obstacles: readonly CanvasNodeRecord[] = [],
): EdgeGeometry {
  const sides = edgeSides(edge, fromRect, toRect);
  const from = endOf(edge, fromRect, sides.from, edge.fromEnd === 'arrow');
  const to = endOf(edge, toRect, sides.to, (edge.toEnd ?? 'arrow') === 'arrow');
  const { d, label, points } = lineOf(edge, from, to, obstacles);
  return {
    d,
    from: { point: from.point, side: sides.from },
    to: { point: to.point, side: sides.to },
    fromArrow: from.arrow,
    toArrow: to.arrow,
    label,
    bbox: inflateRect(boundsOfPoints([...points, from.point, to.point]) ?? fromRect, arrowLength),
  };
}
