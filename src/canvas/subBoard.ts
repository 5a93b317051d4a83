import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord, InkStroke } from '../bridge/records/boards';
import { addCanvasItems, appendStrokes, newCanvasId } from './document/editCanvas';
import { canvasEdgeIndex, crossBoardRef, placedNodes, placedStrokes } from './document/readCanvas';
import { boundsOf, type Point, type Rect, rectContains } from './geometry/rects';
import type { CanvasSelection } from './store/CanvasStore';

/** Some records of a board, in its order. */
export interface SubBoard {
  readonly nodes: readonly CanvasNodeRecord[];
  readonly edges: readonly CanvasEdgeRecord[];
  readonly strokes: readonly InkStroke[];
}

export interface ClonedSubBoard extends SubBoard {
  /** From the old id to the new one. */
  readonly ids: ReadonlyMap<string, string>;
}

export interface ExtractedSubBoard {
  /** The new board, with its top left corner at the origin. */
  readonly sub: CanvasFile;
  /** All that the outer board loses. */
  readonly ids: readonly string[];
  /** Where it lay. */
  readonly bbox: Rect;
  /** The edges between the two boards, whose inner end goes through the portal. */
  readonly crossing: readonly CanvasEdgeRecord[];
}

/** The selected cards, followed by the others that lie wholly inside a selected group. */
export function withGroupContents(
  nodes: readonly CanvasNodeRecord[],
  selectedIds: ReadonlySet<string>,
): CanvasNodeRecord[] {
  const selected = nodes.filter(({ id }) => selectedIds.has(id));
  const groups = selected.filter(({ type }) => type === 'group');
  const isContent = (node: CanvasNodeRecord) =>
    !selectedIds.has(node.id) && groups.some((group) => rectContains(group, node));
  return groups.length === 0 ? selected : [...selected, ...nodes.filter(isContent)];
}

/** The named cards and strokes, with the edges between these cards. */
export function subBoardOf(doc: CanvasFile, nodeIds: Iterable<string>, strokeIds: Iterable<string>): SubBoard {
  const [namedNodes, namedStrokes] = [new Set(nodeIds), new Set(strokeIds)];
  return {
    nodes: placedNodes(doc).filter(({ id }) => namedNodes.has(id)),
    edges: [...canvasEdgeIndex(doc).values()].filter(
      ({ fromNode, toNode }) => namedNodes.has(fromNode) && namedNodes.has(toNode),
    ),
    strokes: placedStrokes(doc).filter(({ id }) => namedStrokes.has(id)),
  };
}

/** What is copied of a selection: its cards with what their groups hold, and its strokes. Null when that is nothing. */
export function selectedSubBoard(doc: CanvasFile, selection: CanvasSelection): SubBoard | null {
  const nodeIds = withGroupContents(placedNodes(doc), selection.nodes).map(({ id }) => id);
  const sub = subBoardOf(doc, nodeIds, selection.strokes);
  return sub.nodes.length + sub.strokes.length > 0 ? sub : null;
}

function shifted<Item extends Point>(item: Item, dx: number, dy: number): Item {
  return { ...item, x: Math.round(item.x + dx) + 0, y: Math.round(item.y + dy) + 0 };
}

/** A copy somewhere else, without provenance. Its fresh ids are added to `taken`. */
export function cloneSubBoard(sub: SubBoard, dx: number, dy: number, taken: Set<string>): ClonedSubBoard {
  const ids = new Map<string, string>();
  const renamed = <Item extends { readonly id: string }>(item: Item): Item => {
    const id = newCanvasId(taken);
    ids.set(item.id, id);
    return { ...item, id };
  };
  const nodes = sub.nodes.map(({ orvu: _, ...node }) => renamed(shifted(node, dx, dy)));
  const nodeIds = new Map(ids);
  const edges = sub.edges.flatMap(({ orvu: _, ...edge }) => {
    const [fromNode, toNode] = [nodeIds.get(edge.fromNode), nodeIds.get(edge.toNode)];
    return fromNode && toNode ? [renamed({ ...edge, fromNode, toNode })] : [];
  });
  return { nodes, edges, strokes: sub.strokes.map((stroke) => renamed(shifted(stroke, dx, dy))), ids };
}

/** Adds cards, edges and ink on top of what the board has. */
export function appendSubBoard(doc: CanvasFile, { nodes, edges, strokes }: SubBoard): CanvasFile {
  return appendStrokes(addCanvasItems(doc, nodes, edges), strokes);
}

/** Makes a board of the selected cards, with what their groups hold and the ink on them. Null without a card. */
export function extractSubBoard(
  doc: CanvasFile,
  selection: CanvasSelection,
  strokeRect: (stroke: InkStroke) => Rect,
  portalId: string,
): ExtractedSubBoard | null {
  const taken = new Set(withGroupContents(placedNodes(doc), selection.nodes).map(({ id }) => id));
  const { nodes, edges } = subBoardOf(doc, taken, []);
  const strokes = placedStrokes(doc).filter(
    (stroke) => selection.strokes.has(stroke.id) || nodes.some((node) => rectContains(node, strokeRect(stroke))),
  );
  const bounds = boundsOf([...nodes, ...strokes.map(strokeRect)]);
  if (nodes.length === 0 || !bounds) return null;

  const bbox = shifted(bounds, 0, 0);
  const toOrigin = <Item extends Point>(item: Item) => ({ ...item, x: item.x - bbox.x, y: item.y - bbox.y });
  const end = (id: string) => (taken.has(id) ? crossBoardRef(portalId, id) : id);
  const crossing = [...canvasEdgeIndex(doc).values()]
    .filter(({ fromNode, toNode }) => taken.has(fromNode) !== taken.has(toNode))
    .map((edge) => ({ ...edge, fromNode: end(edge.fromNode), toNode: end(edge.toNode) }));
  return {
    sub: appendStrokes({ nodes: nodes.map(toOrigin), edges }, strokes.map(toOrigin)),
    ids: [...nodes, ...edges, ...crossing, ...strokes].map(({ id }) => id),
    bbox,
    crossing,
  };
}
