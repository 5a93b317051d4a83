import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { memoize } from '../../shared/memoize';
import { isFiniteNumber, isOneOf, isPlainObject, isText } from '../../shared/recordRules';
import { isFiniteRect } from '../geometry/rects';

export type CanvasItem = CanvasNodeRecord | CanvasEdgeRecord | InkStroke;

/** What earlier versions called a key. */
export const legacyKeyAliases = {
  dynamicHeight: 'autoResizeHeight',
  ratio: 'sideRatio',
  collapsed: 'isCollapsed',
  portal: 'portalToFile',
} as const;

/** What a style is when a record doesn't name it. These values are never stored. */
export const styleDefaults = {
  shape: 'rectangle',
  border: 'solid',
  textAlign: 'left',
  path: 'solid',
  pathfindingMethod: 'bezier',
  arrow: 'triangle',
} as const;

export type StyleKey = keyof typeof styleDefaults;

export type CanvasColor = { readonly preset: number } | { readonly hex: string };

const noStrokes: readonly InkStroke[] = [];

/** Of several records with one id the first counts; the others are only written back. */
function indexById<Item extends CanvasItem>(items: readonly Item[]): ReadonlyMap<string, Item> {
  const index = new Map<string, Item>();
  for (const item of items) if (isText(item?.id) && !index.has(item.id)) index.set(item.id, item);
  return index;
}

const nodeIndex = memoize(indexById<CanvasNodeRecord>, new WeakMap());
const edgeIndex = memoize(indexById<CanvasEdgeRecord>, new WeakMap());
const strokeIndex = memoize(indexById<InkStroke>, new WeakMap());

const usableNodes = memoize(
  (nodes: readonly CanvasNodeRecord[]): readonly CanvasNodeRecord[] =>
    [...nodeIndex(nodes).values()].filter((node) => isKnownNodeType(node.type) && isFiniteRect(node)),
  new WeakMap(),
);
const usableStrokes = memoize(
  (strokes: readonly InkStroke[]): readonly InkStroke[] =>
    [...strokeIndex(strokes).values()].filter(({ x, y }) => isFiniteNumber(x) && isFiniteNumber(y)),
  new WeakMap(),
);

/** Every card that has an id, in the order of the file. */
export function canvasNodeIndex(doc: CanvasFile): ReadonlyMap<string, CanvasNodeRecord> {
  return nodeIndex(doc.nodes);
}

export function canvasEdgeIndex(doc: CanvasFile): ReadonlyMap<string, CanvasEdgeRecord> {
  return edgeIndex(doc.edges);
}

export function canvasStrokeIndex(doc: CanvasFile): ReadonlyMap<string, InkStroke> {
  return strokeIndex(inkStrokesOf(doc));
}

/** The cards that can be drawn and hit: with an id of their own, a known type and a place. In the order of the file. */
export function placedNodes(doc: CanvasFile): readonly CanvasNodeRecord[] {
  return usableNodes(doc.nodes);
}

/** The card of an id, when it has a place. */
export function placedNode(doc: CanvasFile, id: string): CanvasNodeRecord | undefined {
  const node = canvasNodeIndex(doc).get(id);
  return node && isFiniteRect(node) ? node : undefined;
}

/** The strokes that can be drawn and hit. */
export function placedStrokes(doc: CanvasFile): readonly InkStroke[] {
  return usableStrokes(inkStrokesOf(doc));
}

/** The list as the file has it. */
export function inkStrokesOf(doc: CanvasFile): readonly InkStroke[] {
  return Array.isArray(doc.orvu?.ink) ? doc.orvu.ink : noStrokes;
}

/** Cards, then edges, then strokes, by id. */
export function canvasItems(doc: CanvasFile): ReadonlyMap<string, CanvasItem> {
  return new Map<string, CanvasItem>([...canvasNodeIndex(doc), ...canvasEdgeIndex(doc), ...canvasStrokeIndex(doc)]);
}

/** The ids of all cards, edges and strokes, in a set that is the caller's own. */
export function canvasIds(doc: CanvasFile): Set<string> {
  return new Set(canvasItems(doc).keys());
}

/** A style attribute of a card or an edge; undefined for the default. */
export function styleAttr(record: Pick<CanvasNodeRecord, 'styleAttributes'>, key: StyleKey): string | undefined {
  const value = record.styleAttributes?.[key];
  return isText(value) && value !== '' && value !== styleDefaults[key] ? value : undefined;
}

function aliasedValue(node: CanvasNodeRecord, key: keyof typeof legacyKeyAliases): unknown {
  return node[key] === undefined ? Reflect.get(node, legacyKeyAliases[key]) : node[key];
}

/** Whether a card has a flag. Only the boolean true counts. */
export function canvasFlag(node: CanvasNodeRecord, key: 'dynamicHeight' | 'collapsed' | 'portal'): boolean {
  return aliasedValue(node, key) === true;
}

export function lockedRatio(node: CanvasNodeRecord): number | undefined {
  const ratio = aliasedValue(node, 'ratio');
  return isFiniteNumber(ratio) && ratio > 0 ? ratio : undefined;
}

export function isKnownNodeType(type: unknown): type is CanvasNodeRecord['type'] {
  return isOneOf(['text', 'file', 'link', 'group'], type);
}

/** A colour as JSON Canvas writes it: "1" to "6", or a hex colour. Null for anything else. */
export function parseCanvasColor(value: unknown): CanvasColor | null {
  if (!isText(value)) return null;
  if (/^[1-6]$/.test(value)) return { preset: Number(value) };
  return /^#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.test(value) ? { hex: value } : null;
}

/** The first slide of a presentation. */
export function startNodeId(doc: CanvasFile): string | undefined {
  if (isPlainObject(doc.metadata) && isText(doc.metadata.startNode)) return doc.metadata.startNode;
  return [...canvasNodeIndex(doc).values()].find((node) => node.isStartNode === true)?.id;
}

/** The cards in paint order; the same list when no card is pinned. */
export function zOrderedNodes(nodes: readonly CanvasNodeRecord[]): readonly CanvasNodeRecord[] {
  const layer = (node: CanvasNodeRecord) => (isFiniteNumber(node?.zIndex) ? node.zIndex : 0);
  return nodes.some((node) => layer(node) !== 0) ? nodes.toSorted((a, b) => layer(a) - layer(b)) : nodes;
}

/** Who wrote most of the named cards and edges from outside; of equals, the one met first. */
export function mostFrequentAuthor(doc: CanvasFile, ...idLists: readonly (readonly string[])[]): string | null {
  const ids = new Set(idLists.flat());
  const counts = new Map<string, number>();
  for (const [id, { orvu }] of [...canvasNodeIndex(doc), ...canvasEdgeIndex(doc)]) {
    if (ids.has(id) && isText(orvu?.by) && orvu.by !== '') counts.set(orvu.by, (counts.get(orvu.by) ?? 0) + 1);
  }
  return [...counts].sort(([, a], [, b]) => b - a)[0]?.[0] ?? null;
}

export const crossBoardPrefix = 'acportal||';

/** How an edge names a card of the board inside a portal card. */
export function crossBoardRef(portalId: string, innerId: string): string {
  return `${crossBoardPrefix}${portalId}||${innerId}`;
}
