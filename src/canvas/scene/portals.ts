import { useMemo } from 'preact/hooks';
import { canvasPattern } from '../../bridge/fileKind';
import { hostHtml } from '../../bridge/hostHtml';
import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { vaultRevision } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { BoundedCache } from '../../shared/boundedCache';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { isFiniteNumber, isText } from '../../shared/recordRules';
import { withFallback } from '../../shared/withFallback';
import { parseCanvasText } from '../document/canvasText';
import { canvasFlag, crossBoardPrefix, placedNode, placedStrokes } from '../document/readCanvas';
import { boundsOfPoints, type Rect, rectOf } from '../geometry/rects';
import { strokeBounds } from '../ink/strokes';
import { lookupCanvasStore } from '../store/canvasStores';
import { displayRect } from './boardScene';

/** Between the border of a portal card and what lies inside it. */
const portalMargin = 50;

/** An edge across the border of a portal, with its ends in the units of the outer board. */
export interface PortalEdge {
  readonly edge: CanvasEdgeRecord;
  readonly from: Rect;
  readonly to: Rect;
}

/** The host's picture of a board. */
export interface PortalPreview {
  readonly target: string;
  /** One `svg` element. */
  readonly html: CleanHtml;
  /** What it shows, in the units of its own board. */
  readonly vb: readonly [x: number, y: number, width: number, height: number];
}

const portalPreviewCache = new WeakMap<CanvasFile, PortalPreview>();
/** A file that says the same gives the same document, so that its picture is not drawn again. */
const readBoards = new BoundedCache<string, { readonly text: string; readonly doc: CanvasFile }>(32);

/** Whether a card shows another board inside itself. */
export function isPortalCard(node: CanvasNodeRecord): node is CanvasNodeRecord & { readonly file: string } {
  return node.type === 'file' && isText(node.file) && canvasPattern.test(node.file) && canvasFlag(node, 'portal');
}

/** What takes a place on the inner board to the outer one. */
export function portalOffset(portal: CanvasNodeRecord, sub: CanvasFile): { readonly dx: number; readonly dy: number } {
  const corners = sub.nodes.filter((node) => isFiniteNumber(node?.x) && isFiniteNumber(node.y));
  // Ink may lie above the cards.
  const { x, y } = boundsOfPoints([...corners, ...placedStrokes(sub).map(strokeBounds)]) ?? { x: 0, y: 0 };
  return { dx: portal.x - x + portalMargin, dy: portal.y - y + portalMargin };
}

/** The edges between a board and a portal on it, as far as both of their ends can be found. */
export function resolvePortalEdges(outer: CanvasFile, portal: CanvasNodeRecord, sub: CanvasFile): PortalEdge[] {
  if (!Array.isArray(portal.interdimensionalEdges)) return [];
  const { dx, dy } = portalOffset(portal, sub);

  function endRect(end: unknown): Rect | undefined {
    if (!isText(end)) return undefined;
    if (!end.startsWith(crossBoardPrefix)) {
      const card = placedNode(outer, end);
      return card && displayRect(card);
    }
    const [portalId, innerId, ...more] = end.slice(crossBoardPrefix.length).split('||');
    if (portalId !== portal.id || innerId === undefined || more.length > 0) return undefined;
    const card = placedNode(sub, innerId);
    return card && { ...rectOf(card), x: card.x + dx, y: card.y + dy };
  }

  return portal.interdimensionalEdges.flatMap((edge: CanvasEdgeRecord) => {
    const [from, to] = [endRect(edge?.fromNode), endRect(edge?.toNode)];
    return from && to && isText(edge.id) ? [{ edge, from, to }] : [];
  });
}

/** The board of a path: as it is being edited when it is open, else as the file has it. Null when there is none. */
export function usePortalDocument(path: string): CanvasFile | null {
  const revision = vaultRevision.value;
  const store = lookupCanvasStore(path);
  const live = store?.status.value.kind === 'ready' ? store.doc.value : null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for the file
  return useMemo(() => live ?? readBoard(path), [path, revision, live]);
}

function readBoard(path: string): CanvasFile | null {
  return withFallback(() => {
    const text = vaultStore().readText(path);
    const known = readBoards.get(path);
    const doc = known?.text === text ? known.doc : parseCanvasText(text);
    readBoards.set(path, { text, doc });
    return doc;
  }, null);
}

/** The board that a portal shows, cached for each document. Throws when the host does. */
export function portalPreview(doc: CanvasFile, target: string): PortalPreview {
  const cached = portalPreviewCache.get(doc);
  if (cached?.target === target) return cached;
  const page = vaultStore().canvasStatic(JSON.stringify(doc), target, null, false);
  const svg = new DOMParser().parseFromString(page, 'text/html').querySelector('svg');
  const { x = 0, y = 0, width = 0, height = 0 } = svg?.viewBox.baseVal ?? {};
  const preview: PortalPreview = { target, html: hostHtml(svg?.outerHTML ?? ''), vb: [x, y, width, height] };
  portalPreviewCache.set(doc, preview);
  return preview;
}
