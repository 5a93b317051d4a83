import type { CanvasFile, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { placedNodes, placedStrokes } from '../document/readCanvas';
import { isInPolygon, polygonDistance, type Vertex, vertexDistance } from '../geometry/polygons';
import { centreOf, inflateRect, type Point, type Rect, rectContains, rectsOverlap } from '../geometry/rects';
import { type CollapseIndex, indexCollapsedGroups } from '../scene/collapsedGroups';
import { absoluteStrokePoints, inkStyle, outlineOfStroke, strokeBounds, strokePoints } from './strokes';

/** What marquee, lasso and eraser can take: all that no collapsed group hides. */
export function reachableItems(
  doc: CanvasFile,
  hidden: CollapseIndex = indexCollapsedGroups(doc, strokeBounds),
): { readonly nodes: readonly CanvasNodeRecord[]; readonly strokes: readonly InkStroke[] } {
  return {
    nodes: placedNodes(doc).filter(({ id }) => !hidden.nodes.has(id)),
    strokes: placedStrokes(doc).filter(({ id }) => !hidden.strokes.has(id)),
  };
}

/** Whether a world point lies on the ink of a stroke, or within the tolerance of it. */
export function hitStroke(stroke: InkStroke, { x, y }: Point, tolerance: number): boolean {
  if (!rectContains(inflateRect(strokeBounds(stroke), tolerance), { x, y, width: 0, height: 0 })) return false;
  const local: Vertex = [x - stroke.x, y - stroke.y];
  const { polygon } = outlineOfStroke(stroke);
  if (polygon.length >= 3) return isInPolygon(local, polygon) || polygonDistance(local, polygon) <= tolerance;
  const reach = tolerance + inkStyle(stroke).size / 2;
  return strokePoints(stroke).some((point) => vertexDistance(point, local) <= reach);
}

/** The ids of the strokes whose bounds overlap a rectangle. */
export function strokesInRect(doc: CanvasFile, rect: Rect, hidden?: CollapseIndex): string[] {
  return reachableItems(doc, hidden)
    .strokes.filter((stroke) => rectsOverlap(strokeBounds(stroke), rect))
    .map(({ id }) => id);
}

/** The ids of the cards whose centre lies in a loop, and of the strokes that have most of their points in it. */
export function lassoSelect(doc: CanvasFile, loop: readonly Point[]): { nodes: string[]; strokes: string[] } {
  if (loop.length < 3) return { nodes: [], strokes: [] };
  const polygon = loop.map(({ x, y }): Vertex => [x, y]);
  const holdsCentre = ({ x, y }: Point) => isInPolygon([x, y], polygon);
  const holdsMost = (points: readonly Vertex[]) =>
    points.filter((point) => isInPolygon(point, polygon)).length > points.length / 2;
  const { nodes, strokes } = reachableItems(doc);
  return {
    nodes: nodes.filter((node) => holdsCentre(centreOf(node))).map(({ id }) => id),
    strokes: strokes.filter((stroke) => holdsMost(absoluteStrokePoints(stroke))).map(({ id }) => id),
  };
}
