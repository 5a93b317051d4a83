import type { CanvasFile } from '../../bridge/records/boards';
import { type CanvasItem, canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from '../document/readCanvas';

/** The host's document, with our own record wherever the host touched none: caches go by a record's identity. */
export function mergeHostDocument(ours: CanvasFile, theirs: CanvasFile, touched: ReadonlySet<string>): CanvasFile {
  const merged = <Item extends CanvasItem>(
    items: readonly Item[],
    indexOf: (doc: CanvasFile) => ReadonlyMap<string, Item>,
  ) => {
    const [own, first] = [indexOf(ours), indexOf(theirs)];
    // A second record with the same id is not the one that we know by it.
    return items.map((item) => (first.get(item?.id) === item && !touched.has(item.id) && own.get(item.id)) || item);
  };
  const { orvu } = theirs;
  return {
    ...theirs,
    nodes: merged(theirs.nodes, canvasNodeIndex),
    edges: merged(theirs.edges, canvasEdgeIndex),
    ...(orvu && Array.isArray(orvu.ink) && { orvu: { ...orvu, ink: merged(orvu.ink, canvasStrokeIndex) } }),
  };
}
