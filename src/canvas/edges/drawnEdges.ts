import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { canvasEdgeIndex, placedNode, placedNodes } from '../document/readCanvas';
import { displayRect, visibleEndpoints } from '../scene/boardScene';
import type { CollapseIndex } from '../scene/collapsedGroups';
import type { BoardSession } from '../session';
import { type EdgeGeometry, edgeGeometry, pathStyle } from './edgeGeometry';

interface KnownGeometry {
  readonly from: CanvasNodeRecord;
  readonly to: CanvasNodeRecord;
  readonly geometry: EdgeGeometry;
}

const edgeGeometryCache = new WeakMap<CanvasEdgeRecord, KnownGeometry>();

/**
 * How an edge runs: one object for as long as the edge and its two cards stay the same. An edge that goes around cards
 * depends on all of them.
 */
function cachedEdgeGeometry(
  edge: CanvasEdgeRecord,
  from: CanvasNodeRecord,
  to: CanvasNodeRecord,
  cards: readonly CanvasNodeRecord[],
): EdgeGeometry {
  if (pathStyle(edge) === 'a-star') return edgeGeometry(edge, displayRect(from), displayRect(to), cards);
  const known = edgeGeometryCache.get(edge);
  if (known?.from === from && known.to === to) return known.geometry;
  const geometry = edgeGeometry(edge, displayRect(from), displayRect(to));
  edgeGeometryCache.set(edge, { from, to, geometry });
  return geometry;
}

/** How an edge runs, to the collapsed group where one hides its card. Null for an edge that is not drawn. */
export function visibleEdgeGeometry(
  edge: CanvasEdgeRecord,
  doc: CanvasFile,
  collapse: CollapseIndex,
): EdgeGeometry | null {
  const ends = visibleEndpoints(edge, collapse);
  const from = ends && placedNode(doc, ends.from);
  const to = ends && placedNode(doc, ends.to);
  return from && to ? cachedEdgeGeometry(edge, from, to, placedNodes(doc)) : null;
}

/** How the edge with this id runs on a board; tracked. Null for one that is not drawn. */
export function drawnEdgeGeometry({ store, scene }: BoardSession, id: string): EdgeGeometry | null {
  const doc = store.doc.value;
  const edge = canvasEdgeIndex(doc).get(id);
  return edge ? visibleEdgeGeometry(edge, doc, scene.collapse.value) : null;
}
