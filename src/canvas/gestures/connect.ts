import { batch } from '@preact/signals';
import type { CanvasNodeRecord, CanvasSide } from '../../bridge/records/boards';
import { defaultCardSizes } from '../commands/addCards';
import { editBoard, selectItems, selectNodes } from '../commands/editBoard';
import { addCanvasItems, newCanvasId, patchEdges } from '../document/editCanvas';
import { canvasEdgeIndex, canvasIds, placedNode } from '../document/readCanvas';
import { canvasSides, edgeGeometry, edgeSides } from '../edges/edgeGeometry';
import { nearestSide, oppositeSide, sideNormals } from '../geometry/nearest';
import { centreOf, type Point, type Rect } from '../geometry/rects';
import { type BoardHit, boardHitTest } from '../input/boardHitTest';
import { displayRect } from '../scene/boardScene';
import type { BoardSession } from '../session';
import { type BoardGesture, dragFrom, type GestureInput, type GestureSession, isEditingPress } from './gesture';

/** A card, and the side of it where one is named. */
interface DropTarget {
  readonly id: string;
  readonly side: CanvasSide | null;
}

interface EdgeEnd<Side = CanvasSide> {
  readonly node: CanvasNodeRecord;
  readonly side: Side;
}

/** An edge that is dragged with one end fixed. */
interface EdgeDrag {
  readonly name: string;
  readonly fixed: EdgeEnd<CanvasSide | null>;
  /** Whether the loose end may lie on the card of the fixed one. */
  readonly mayLoop: boolean;
  drop(target: EdgeEnd | null, world: Point): void;
}

function targetOf({ kind, id, handle }: BoardHit): DropTarget | null {
  if (id === null || !(kind === 'node' || kind === 'group' || handle?.startsWith('connect-'))) return null;
  return { id, side: canvasSides.find((side) => handle === `connect-${side}`) ?? null };
}

const onSpot = [[0, 0]] as const;
/** A finger covers the card's edge that it aims at, so what lies this near counts as well. */
const underFinger = [...onSpot, [0, -16], [0, 16], [-16, 0], [16, 0]] as const;

/** The card or connect handle under a pointer. The event's own target is the board, which has captured it. */
function dropTargetAt({ clientX, clientY, pointerType }: PointerEvent): DropTarget | null {
  for (const [dx, dy] of pointerType === 'touch' ? underFinger : onSpot) {
    const target = targetOf(boardHitTest(document.elementFromPoint(clientX + dx, clientY + dy)));
    if (target) return target;
  }
  return null;
}

/** Path data of an edge that isn't there yet. */
function draftEdgePath(from: Rect, fromSide: CanvasSide | null, to: Rect, toSide: CanvasSide | null): string {
  const sides = { ...(fromSide && { fromSide }), ...(toSide && { toSide }) };
  return edgeGeometry({ id: 'draft', fromNode: '', toNode: '', ...sides }, from, to).d;
}

/** A new text card whose side that faces the source has its middle at the point. */
function placeConnectedCard(source: Rect, at: Point): { readonly rect: Rect; readonly side: CanvasSide } {
  const { width, height } = defaultCardSizes.text;
  const centre = centreOf(source);
  const [dx, dy] = [at.x - centre.x, at.y - centre.y];
  const [across, down] = [dx >= 0 ? 'left' : 'right', dy >= 0 ? 'top' : 'bottom'] as const;
  const side = Math.abs(dx) >= Math.abs(dy) ? across : down;
  const normal = sideNormals[side];
  const [x, y] = [at.x - ((1 + normal.x) * width) / 2, at.y - ((1 + normal.y) * height) / 2];
  return { rect: { x: Math.round(x), y: Math.round(y), width, height }, side };
}

function dragEdge(input: GestureInput, { name, fixed, mayLoop, drop }: EdgeDrag): GestureSession {
  const { session } = input;
  const drag = dragFrom(input, name);
  const endAt = (event: PointerEvent, world: Point): EdgeEnd | null => {
    const target = dropTargetAt(event);
    const node = target && placedNode(session.store.doc.peek(), target.id);
    return node ? { node, side: target.side ?? nearestSide(displayRect(node), world) } : null;
  };
  const isRefused = (end: EdgeEnd | null) => !mayLoop && end?.node.id === fixed.node.id;
  const show = (hover: string | null, draft: string | null) =>
    batch(() => {
      session.hover.value = hover;
      session.draft.value = draft;
    });
  return {
    name,
    move(event, screen, world) {
      if (!drag.follow(screen)) return;
      const under = endAt(event, world);
      const end = isRefused(under) ? null : under;
      const to = end ? displayRect(end.node) : { ...world, width: 0, height: 0 };
      show(end?.node.id ?? null, draftEdgePath(displayRect(fixed.node), fixed.side, to, end?.side ?? null));
    },
    end(event, _screen, world) {
      const end = endAt(event, world);
      show(null, null);
      // The card may have been deleted on the way, by a key or from outside.
      const isFixedThere = placedNode(session.store.doc.peek(), fixed.node.id) !== undefined;
      if (drag.hasStarted && isFixedThere && !isRefused(end)) drop(end, world);
    },
    cancel: () => show(null, null),
  };
}

function connectCards(session: BoardSession, from: EdgeDrag['fixed'], to: EdgeEnd): void {
  const id = newCanvasId(canvasIds(session.store.doc.peek()));
  const edge = {
    id,
    fromNode: from.node.id,
    toNode: to.node.id,
    ...(from.side && { fromSide: from.side }),
    toSide: to.side,
  };
  if (editBoard(session, 'Connect', (doc) => addCanvasItems(doc, [], [edge]))) {
    selectItems(session, { edges: [id] });
  }
}

function connectNewCard(session: BoardSession, from: EdgeDrag['fixed'], at: Point): void {
  const { rect, side } = placeConnectedCard(displayRect(from.node), at);
  const taken = canvasIds(session.store.doc.peek());
  const id = newCanvasId(taken);
  const edge = {
    id: newCanvasId(taken),
    fromNode: from.node.id,
    toNode: id,
    fromSide: from.side ?? oppositeSide[side],
    toSide: side,
  };
  if (
    !editBoard(session, 'Add connected card', (doc) =>
      addCanvasItems(doc, [{ id, type: 'text', text: '', ...rect }], [edge]),
    )
  )
    return;
  selectNodes(session, [id]);
  session.editing.value = id;
}

/** Draws an edge from a connect handle, or from a card with the connect tool, to a card or a new one. */
export const connect: BoardGesture = {
  name: 'connect',
  start(input) {
    const { session, hit } = input;
    const source = hit.kind === 'handle' || session.tool.peek() === 'connect' ? targetOf(hit) : null;
    const node = source && placedNode(session.store.doc.peek(), source.id);
    if (!node || !isEditingPress(input)) return null;
    const fixed = { node, side: source.side };
    return dragEdge(input, {
      name: 'connect',
      fixed,
      mayLoop: false,
      drop: (target, at) => (target ? connectCards(session, fixed, target) : connectNewCard(session, fixed, at)),
    });
  },
};

/** Drags an end of the selected edge to a card. Dropped anywhere else, the edge stays as it was. */
export const reconnectEdge: BoardGesture = {
  name: 'reconnect-edge',
  start(input) {
    const { session, hit } = input;
    if ((hit.handle !== 'edge-from' && hit.handle !== 'edge-to') || !isEditingPress(input)) return null;
    const doc = session.store.doc.peek();
    const edge = canvasEdgeIndex(doc).get(hit.id ?? '');
    const [from, to] = edge ? [placedNode(doc, edge.fromNode), placedNode(doc, edge.toNode)] : [];
    if (!edge || !from || !to) return null;
    const sides = edgeSides(edge, from, to);
    const movesStart = hit.handle === 'edge-from';
    return dragEdge(input, {
      name: 'reconnect-edge',
      fixed: movesStart ? { node: to, side: sides.to } : { node: from, side: sides.from },
      mayLoop: true,
      drop(target) {
        if (!target) return;
        const patch = movesStart
          ? { fromNode: target.node.id, fromSide: target.side, fromFloating: undefined }
          : { toNode: target.node.id, toSide: target.side, toFloating: undefined };
        editBoard(session, 'Reconnect edge', (now) => patchEdges(now, new Map([[edge.id, patch]])));
      },
    });
  },
};
