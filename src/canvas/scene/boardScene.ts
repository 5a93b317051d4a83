import { computed, type ReadonlySignal } from '@preact/signals';
import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { stableList } from '../../shared/sameItems';
import type { Camera } from '../camera';
import { canvasEdgeIndex, placedNode, placedNodes, placedStrokes, zOrderedNodes } from '../document/readCanvas';
import { boundsOf, type Rect, rectOf, rectsOverlap, unionRect } from '../geometry/rects';
import { strokeBounds } from '../ink/strokes';
import type { CanvasStore } from '../store/CanvasStore';
import { type CollapseIndex, indexCollapsedGroups, isCollapsedGroup } from './collapsedGroups';

/** What there is to draw. Each list stays the same object while it holds the same records; each id occurs once. */
export interface BoardScene {
  /** What is in sight, with a wide margin; it changes only now and then during a pan. Width 0: nothing is culled. */
  readonly cull: ReadonlySignal<Rect>;
  readonly collapse: ReadonlySignal<CollapseIndex>;
  /** In paint order. */
  readonly groups: ReadonlySignal<readonly CanvasNodeRecord[]>;
  /** The other cards in paint order, selected ones last. */
  readonly nodes: ReadonlySignal<readonly CanvasNodeRecord[]>;
  readonly edges: ReadonlySignal<readonly CanvasEdgeRecord[]>;
}

const collapsedHeight = 40;
const noCulling: Rect = { x: 0, y: 0, width: 0, height: 0 };

/** All that is drawn of a collapsed group. */
function collapsedHeaderRect({ x, y, width, height }: Rect): Rect {
  return { x, y, width, height: Math.min(height, collapsedHeight) };
}

/** The room that a card takes on the screen. */
export function displayRect(node: CanvasNodeRecord): Rect {
  return isCollapsedGroup(node) ? collapsedHeaderRect(node) : rectOf(node);
}

/** The cards that an edge is drawn between: a hidden end is its group. Null when a group hides both. */
export function visibleEndpoints(
  { fromNode, toNode }: CanvasEdgeRecord,
  { owner }: CollapseIndex,
): { readonly from: string; readonly to: string } | null {
  const from = owner.get(fromNode) ?? fromNode;
  const to = owner.get(toNode) ?? toNode;
  return from === to && fromNode !== toNode ? null : { from, to };
}

/** The rectangle around all cards and ink; null for an empty board. */
export function contentBounds(doc: CanvasFile): Rect | null {
  return boundsOf([...placedNodes(doc), ...placedStrokes(doc).map(strokeBounds)]);
}

/** Whether something at this place is drawn. */
export function meetsCull(cull: Rect, rect: Rect): boolean {
  return cull.width === 0 || rectsOverlap(cull, rect);
}

/** One viewport more on every side, snapped outwards to a coarse grid. */
function cullRect({ x, y, width, height }: Rect): Rect {
  if (width === 0 || height === 0) return noCulling;
  const cell = 2 ** Math.ceil(Math.log2(Math.max(width, height)));
  const left = Math.floor((x - width) / cell) * cell;
  const top = Math.floor((y - height) / cell) * cell;
  const right = Math.ceil((x + 2 * width) / cell) * cell;
  const bottom = Math.ceil((y + 2 * height) / cell) * cell;
  return { x: left, y: top, width: right - left, height: bottom - top };
}

/** An edge with the cards that it is drawn between, and the rectangle around these. */
interface SpannedEdge {
  readonly edge: CanvasEdgeRecord;
  readonly from: CanvasNodeRecord;
  readonly to: CanvasNodeRecord;
  readonly span: Rect;
}

function spanned(edge: CanvasEdgeRecord, from: CanvasNodeRecord, to: CanvasNodeRecord): SpannedEdge {
  return { edge, from, to, span: unionRect(displayRect(from), displayRect(to)) };
}

function spannedEdges(doc: CanvasFile, collapse: CollapseIndex): SpannedEdge[] {
  return [...canvasEdgeIndex(doc).values()].flatMap((edge) => {
    const ends = visibleEndpoints(edge, collapse);
    const from = ends && placedNode(doc, ends.from);
    const to = ends && placedNode(doc, ends.to);
    return from && to ? [spanned(edge, from, to)] : [];
  });
}

/** The cards that were changed, each with what it is now. Null when cards have come, gone or changed places in the list. */
function changedCards(before: CanvasFile, after: CanvasFile): Map<CanvasNodeRecord, CanvasNodeRecord> | null {
  const [old, fresh] = [placedNodes(before), placedNodes(after)];
  if (old.length !== fresh.length || before.nodes.length !== after.nodes.length) return null;
  const changed = new Map<CanvasNodeRecord, CanvasNodeRecord>();
  const isInStep = old.every((node, index) => {
    const now = fresh[index];
    return now === node || (now?.id === node.id && changed.set(node, now));
  });
  return isInStep ? changed : null;
}

/** While cards are dragged, only their own edges are measured again. */
function followSpans(doc: ReadonlySignal<CanvasFile>, collapse: ReadonlySignal<CollapseIndex>) {
  let last: { doc: CanvasFile; collapse: CollapseIndex; spans: readonly SpannedEdge[] } | undefined;
  return computed(() => {
    const now = { doc: doc.value, collapse: collapse.value };
    const known = last?.doc.edges === now.doc.edges && last.collapse === now.collapse ? last : undefined;
    const changed = known && changedCards(known.doc, now.doc);
    const spans = changed
      ? known.spans.map((entry) => {
          const [from, to] = [changed.get(entry.from), changed.get(entry.to)];
          return from || to ? spanned(entry.edge, from ?? entry.from, to ?? entry.to) : entry;
        })
      : spannedEdges(now.doc, now.collapse);
    last = { ...now, spans };
    return spans;
  });
}

export function createBoardScene(store: Pick<CanvasStore, 'doc' | 'selection'>, camera: Camera): BoardScene {
  let lastCull = noCulling;
  const cull = computed(() => {
    const next = cullRect(camera.viewport());
    const { x, y, width, height } = lastCull;
    if (next.x !== x || next.y !== y || next.width !== width || next.height !== height) lastCull = next;
    return lastCull;
  });
  const collapse = computed(() => indexCollapsedGroups(store.doc.value, strokeBounds));
  const shown = stableList(() => {
    const hidden = collapse.value.nodes;
    const nodes = zOrderedNodes(placedNodes(store.doc.value));
    return hidden.size === 0 ? nodes : nodes.filter(({ id }) => !hidden.has(id));
  });
  const near = stableList(() => {
    const area = cull.value;
    return shown.value.filter((node) => meetsCull(area, node));
  });
  const spans = followSpans(store.doc, collapse);
  return {
    cull,
    collapse,
    groups: stableList(() => near.value.filter(({ type }) => type === 'group')),
    nodes: stableList(() => {
      const cards = near.value.filter(({ type }) => type !== 'group');
      const selected = store.selection.value.nodes;
      if (selected.size === 0) return cards;
      return [...cards.filter(({ id }) => !selected.has(id)), ...cards.filter(({ id }) => selected.has(id))];
    }),
    edges: stableList(() => {
      const area = cull.value;
      return spans.value.filter(({ span }) => meetsCull(area, span)).map(({ edge }) => edge);
    }),
  };
}
