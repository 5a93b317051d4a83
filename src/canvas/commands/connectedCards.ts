/*
 * Adds, copies and selects cards relative to the focused card. The adding commands describe the
 * change as board operations with a `near` hint, and `runBoardOps` carries them out, so the final
 * place is not computed here. New ids are drawn from the current document before the operations
 * are built, because the edge or the fill-in step must name the card too. Commands that add answer
 * the new id, or null when there is no focused card or the operations fail.
 */
import type { BoardOp, CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { mergeCanvasPatch, newCanvasId } from '../document/editCanvas';
import { canvasEdgeIndex, canvasIds, isKnownNodeType, placedNode, placedNodes } from '../document/readCanvas';
import { type Direction, lowestScoring, nearestInDirection, oppositeSide, sideTowards } from '../geometry/nearest';
import { centreOf, type Rect } from '../geometry/rects';
import { runBoardOps } from '../host/runBoardOps';
import type { BoardSession } from '../session';
import { defaultCardSizes } from './addCards';
import { selectNodes } from './editBoard';
import { finishCardEditing } from './tools';
import { ensureNodeVisible, viewportCentre } from './zoom';

interface EditOption {
  /** False leaves the new card's editor closed. */
  readonly edit?: boolean;
}

const siblingGap = 20;

/** The card that is being edited, else the only selected one. */
export function focusedNode({ editing, store }: BoardSession): CanvasNodeRecord | null {
  const { nodes } = store.selection.peek();
  // With several cards selected and none being edited there is no focus, so the commands that need
  // one do nothing.
  const id = editing.peek() ?? (nodes.size === 1 ? [...nodes][0] : undefined);
  return id === undefined ? null : (placedNode(store.doc.peek(), id) ?? null);
}

function showCard(session: BoardSession, id: string): void {
  selectNodes(session, [id]);
  ensureNodeVisible(session, id);
}

function addTextBeside(
  session: BoardSession,
  label: string,
  edit: boolean,
  operations: (focused: CanvasNodeRecord, id: string) => readonly BoardOp[],
): string | null {
  // Taken before editing is finished, because the edited card has precedence as the focused one
  // and may not be selected.
  const focused = focusedNode(session);
  if (!focused || session.readOnly.peek()) return null;
  finishCardEditing(session);
  // Read after editing is finished, so the id is checked against the document that the operations
  // will meet.
  const id = newCanvasId(canvasIds(session.store.doc.peek()));
  if (!runBoardOps(session, label, operations(focused, id))) return null;
  showCard(session, id);
  if (edit) session.editing.value = id;
  return id;
}

/** A new text card beside the focused one, with an edge to it. */
export function addConnectedCard(
  session: BoardSession,
  dir: Direction,
  { edit = true }: EditOption = {},
): string | null {
  const side = sideTowards[dir];
  return addTextBeside(session, 'Add connected card', edit, (focused, id) => [
    { op: 'add_node', id, kind: 'text', text: '', near: { id: focused.id, dir } },
    { op: 'connect', from: focused.id, to: id, from_side: side, to_side: oppositeSide[side] },
  ]);
}

/**
 * Compares the distance between centres on each axis. Centres at 50,350 and 50,50 differ by 300
 * down and 0 across, which gives true; an exact diagonal gives false.
 */
function isAboveOrBelow(a: Rect, b: Rect): boolean {
  const [from, to] = [centreOf(a), centreOf(b)];
  return Math.abs(to.y - from.y) > Math.abs(to.x - from.x);
}

function siblingOperations(doc: CanvasFile, focused: CanvasNodeRecord, id: string): BoardOp[] {
  // The first edge that arrives from a placed card decides the parent; further incoming edges are
  // ignored.
  const edge = [...canvasEdgeIndex(doc).values()].find(
    ({ fromNode, toNode }) => toNode === focused.id && placedNode(doc, fromNode),
  );
  const parent = edge && placedNode(doc, edge.fromNode);
  // Siblings line up across the direction of the parent: to the right when it is above or below,
  // otherwise down. A card without a parent also gets its sibling below.
  const dir = parent && isAboveOrBelow(focused, parent) ? 'right' : 'down';
  const size = { width: focused.width, height: defaultCardSizes.text.height };
  const near = { id: focused.id, dir, gap: siblingGap } as const;
  const add: BoardOp = { op: 'add_node', id, kind: 'text', text: '', ...size, near };
  if (!edge) return [add];
  // A side that the edge does not name is left out of the operation rather than sent as undefined.
  const sides = { ...(edge.fromSide && { from_side: edge.fromSide }), ...(edge.toSide && { to_side: edge.toSide }) };
  return [add, { op: 'connect', from: edge.fromNode, to: id, ...sides }];
}

/** A new text card next to the focused one, reached from the same card as that. */
export function addSiblingCard(session: BoardSession, { edit = true }: EditOption = {}): string | null {
  return addTextBeside(session, 'Add sibling card', edit, (focused, id) =>
    siblingOperations(session.store.doc.peek(), focused, id),
  );
}

/** A copy of the focused card, at the place that the host finds for it. */
export function cloneCard(session: BoardSession, dir: Direction): string | null {
  const focused = focusedNode(session);
  if (!focused) return null;
  const id = newCanvasId(canvasIds(session.store.doc.peek()));
  const { width, height } = focused;
  // An unknown type is added as text for the moment; `fillIn` then puts the focused card's own
  // type back.
  const kind = isKnownNodeType(focused.type) ? focused.type : 'text';
  // Runs on the document that holds the added node. It takes only the position from that node and
  // the rest from the focused card, under the new id.
  const fillIn = (doc: CanvasFile) => ({
    ...doc,
    nodes: doc.nodes.map((node) => (node?.id === id ? mergeCanvasPatch(focused, { id, x: node.x, y: node.y }) : node)),
  });
  const add: BoardOp = { op: 'add_node', id, kind, width, height, near: { id: focused.id, dir } };
  if (!runBoardOps(session, 'Clone card', [add], fillIn)) return null;
  showCard(session, id);
  return id;
}

/** Moves the selection on from the focused card; without one, to the card nearest to the middle of the view. */
export function selectNearestCard(session: BoardSession, direction: Direction): void {
  const hidden = session.scene.collapse.peek().nodes;
  // Groups are no targets, nor are cards hidden in a collapsed group, since neither should take
  // the selection by arrow key.
  const cards = placedNodes(session.store.doc.peek()).filter(({ id, type }) => type !== 'group' && !hidden.has(id));
  const focused = focusedNode(session);
  if (!focused) {
    const { x, y } = viewportCentre(session);
    // Ignores the direction, as there is no card to start from.
    const nearest = lowestScoring(cards, (card) => Math.hypot(centreOf(card).x - x, centreOf(card).y - y));
    if (nearest) selectNodes(session, [nearest.id]);
    return;
  }
  const selected = session.store.selection.peek().nodes;
  // While a card is edited, others can be selected, and those are no step onward.
  const others = cards.filter(({ id }) => id !== focused.id && !selected.has(id));
  const id = nearestInDirection(
    focused,
    others.map((rect) => ({ id: rect.id, rect })),
    direction,
  );
  // With no card in that direction the selection stays as it is.
  if (id !== null) showCard(session, id);
}
