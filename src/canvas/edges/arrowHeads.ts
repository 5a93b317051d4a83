import type { CanvasEdgeRecord } from '../../bridge/records/boards';
import { styleAttr } from '../document/readCanvas';
import type { Point } from '../geometry/rects';
import { pathPoint, pointAlong } from './polylines';

export interface ArrowHead {
  /** SVG path data. */
  readonly d: string;
  /** Whether it is filled with the colour of the line. */
  readonly fill: boolean;
}

/** The length of an arrowhead, from its tip to the middle of its base. */
export const arrowLength = 12;
const halfWidth = 6;

/** `at` gives the point so many lengths behind the tip and so many half-widths beside the line. */
type Shape = (at: (behind: number, beside: number) => string) => string;

const arc = `A${arrowLength / 2} ${arrowLength / 2} 0 1 0`;
const triangle: Shape = (at) => `M${at(0, 0)} L${at(1, 1)} L${at(1, -1)} Z`;
const diamond: Shape = (at) => `M${at(0, 0)} L${at(0.5, 0.8)} L${at(1, 0)} L${at(0.5, -0.8)} Z`;
const circle: Shape = (at) => `M${at(0, 0)} ${arc} ${at(1, 0)} ${arc} ${at(0, 0)} Z`;

const heads = {
  triangle: { shape: triangle, fill: true },
  'triangle-outline': { shape: triangle, fill: false },
  'thin-triangle': { shape: (at) => `M${at(1, 1)} L${at(0, 0)} L${at(1, -1)}`, fill: false },
  'halved-triangle': { shape: (at) => `M${at(0, 0)} L${at(1, 1)} L${at(1, 0)} Z`, fill: true },
  diamond: { shape: diamond, fill: true },
  'diamond-outline': { shape: diamond, fill: false },
  circle: { shape: circle, fill: true },
  'circle-outline': { shape: circle, fill: false },
  blunt: { shape: (at) => `M${at(1, 1)} L${at(1, -1)}`, fill: false },
} satisfies Record<string, { readonly shape: Shape; readonly fill: boolean }>;

export type ArrowKind = keyof typeof heads;

function isArrowKind(value: string): value is ArrowKind {
  return Object.hasOwn(heads, value);
}

/** A triangle, unless the edge names another kind that is known. */
export function arrowKind(edge: CanvasEdgeRecord): ArrowKind {
  const kind = styleAttr(edge, 'arrow') ?? '';
  return isArrowKind(kind) ? kind : 'triangle';
}

/** `direction` is the unit vector along which the line arrives at the tip. */
export function arrowHead(kind: ArrowKind, tip: Point, direction: Point): ArrowHead {
  const { shape, fill } = heads[kind];
  const across = { x: -direction.y, y: direction.x };
  const at = (behind: number, beside: number) =>
    pathPoint(pointAlong(pointAlong(tip, direction, -behind * arrowLength), across, beside * halfWidth));
  return { d: shape(at), fill };
}
