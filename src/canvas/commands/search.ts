import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { baseName } from '../../shared/pathParts';
import { text } from '../../shared/recordRules';
import { searchKey } from '../../shared/text/searchKey';
import { canvasEdgeIndex, placedNode, placedNodes } from '../document/readCanvas';
import { edgeGeometry } from '../edges/edgeGeometry';
import { centreOf, type Point, type Rect } from '../geometry/rects';
import { focusBoard } from '../input/focusBoard';
import { displayRect } from '../scene/boardScene';
import type { BoardSession } from '../session';

export interface SearchMatch {
  readonly kind: 'node' | 'edge';
  readonly id: string;
}

/** How long a match that was gone to stays marked. */
const flashMs = 1200;

const matchMargin = 80;

let lastFlash = 0;

/** What a card is found by. */
function searchText(node: CanvasNodeRecord): string {
  if (node.type === 'file') return baseName(text(node.file, '')) + text(node.subpath, '');
  return text({ text: node.text, group: node.label, link: node.url }[node.type], '');
}

/** The cards and edges whose text holds the query in any case, top to bottom and then left to right. */
export function searchBoard(doc: CanvasFile, query: string, hidden: ReadonlySet<string>): SearchMatch[] {
  const wanted = searchKey(query.trim());
  if (wanted === '') return [];
  const matches = (text: string) => searchKey(text).includes(wanted);
  const shownCentre = (id: string) => {
    const node = hidden.has(id) ? undefined : placedNode(doc, id);
    return node && centreOf(node);
  };
  const found: (SearchMatch & Point)[] = placedNodes(doc)
    .filter((node) => !hidden.has(node.id) && matches(searchText(node)))
    .map(({ id, x, y }) => ({ kind: 'node', id, x, y }));
  for (const { id, label, fromNode, toNode } of canvasEdgeIndex(doc).values()) {
    if (!matches(text(label, ''))) continue;
    const [from, to] = [shownCentre(fromNode), shownCentre(toNode)];
    if (from && to) found.push({ kind: 'edge', id, x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 });
  }
  return found.sort((a, b) => a.y - b.y || a.x - b.x).map(({ kind, id }) => ({ kind, id }));
}

/** The matches of the open search. Tracked. */
export function searchResults({ search, store, scene }: BoardSession): SearchMatch[] {
  return search.value ? searchBoard(store.doc.value, search.value.query, scene.collapse.value.nodes) : [];
}

/** Opens the search bar, or selects the text of the open one. */
export function openBoardSearch(session: BoardSession): void {
  if (!session.search.peek()) session.search.value = { query: '', index: 0 };
  requestAnimationFrame(() => {
    const input = session.root?.querySelector<HTMLInputElement>('.orvu-canvas-search input');
    input?.focus({ preventScroll: true });
    input?.select();
  });
}

export function closeSearch(session: BoardSession): void {
  session.search.value = null;
  session.flash.value = null;
  focusBoard(session);
}

/** Where a match is drawn; null when it is gone. Tracked. */
export function searchMatchRect({ store }: BoardSession, { kind, id }: SearchMatch): Rect | null {
  const doc = store.doc.value;
  const drawnRect = (nodeId: string) => {
    const node = placedNode(doc, nodeId);
    return node ? displayRect(node) : null;
  };
  if (kind === 'node') return drawnRect(id);
  const edge = canvasEdgeIndex(doc).get(id);
  const [from, to] = edge ? [drawnRect(edge.fromNode), drawnRect(edge.toNode)] : [];
  return edge && from && to ? edgeGeometry(edge, from, to).bbox : null;
}

/** Flies to a match and marks it for a moment. The index wraps around at both ends. */
export function goToSearchMatch(session: BoardSession, wanted: number): void {
  const { camera, flash, search } = session;
  const open = search.peek();
  if (!open) return;
  const matches = searchResults(session);
  const count = Math.max(1, matches.length);
  const index = ((wanted % count) + count) % count;
  search.value = { ...open, index };

  const match = matches[index];
  const rect = match && searchMatchRect(session, match);
  if (!match || !rect) return;
  camera.animateTo(camera.fitted(rect, matchMargin, Math.max(1, camera.view.peek().zoom)));
  const seq = ++lastFlash;
  flash.value = { ...match, seq };
  setTimeout(() => {
    if (flash.peek()?.seq === seq) flash.value = null;
  }, flashMs);
}
