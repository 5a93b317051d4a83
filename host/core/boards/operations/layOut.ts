import type { CanvasEdgeRecord } from '../../../../src/bridge/records/boards';
import { type Box, boxAround, clearOf, holds, rowsOf } from '../boxes';
import { cardGap, type Operation, type Piece, piecesOf, placeInGrid, placePiece } from './arrange';
import type { BoardDraft } from './BoardDraft';
import { type Flow, flowSides, type Link, layInLayers } from './layers';

/** The edges that lead from one of the pieces to another. */
function linksBetween(draft: BoardDraft, pieces: readonly Piece[]): Map<CanvasEdgeRecord, Link<Piece>> {
  const pieceOf = new Map(pieces.flatMap((piece) => piece.ids.map((id) => [id, piece] as const)));
  const links = new Map<CanvasEdgeRecord, Link<Piece>>();
  for (const edge of draft.edges) {
    const [from, to] = [pieceOf.get(edge.fromNode), pieceOf.get(edge.toNode)];
    if (from && to && from !== to) links.set(edge, [from, to]);
  }
  return links;
}

/** One link to each piece, from the neighbour nearest to its root, whichever way the edges point. */
function treeLinks(pieces: readonly Piece[], links: readonly Link<Piece>[], root: Piece | undefined): Link<Piece>[] {
  const neighbours = new Map(pieces.map((piece): [Piece, Piece[]] => [piece, []]));
  for (const [from, to] of links) {
    neighbours.get(from)?.push(to);
    neighbours.get(to)?.push(from);
  }
  const targets = new Set(links.map(([, to]) => to));
  const reached = new Set<Piece>();
  const tree: Link<Piece>[] = [];
  for (const start of [root ?? [], pieces.filter((piece) => !targets.has(piece)), pieces].flat()) {
    const queue = reached.has(start) ? [] : [start];
    reached.add(start);
    for (const parent of queue) {
      for (const child of neighbours.get(parent) ?? []) {
        if (reached.has(child)) continue;
        reached.add(child);
        queue.push(child);
        tree.push([parent, child]);
      }
    }
  }
  return tree;
}

/** Stored sides would lead the edges round the cards at their new places. Ends without one choose by themselves. */
function turnEdge(draft: BoardDraft, edge: CanvasEdgeRecord, from: Box, to: Box, flow: Flow): void {
  const [ahead, axis] = flow === 'TB' ? ([['TB', 'BT'], 'y'] as const) : ([['LR', 'RL'], 'x'] as const);
  const { fromSide, toSide } = flowSides[ahead[from[axis] <= to[axis] ? 0 : 1]];
  draft.replaceEdge({ ...edge, ...(edge.fromSide && { fromSide }), ...(edge.toSide && { toSide }) });
}

/** How far down the branches of a root must go so as to cover none of the cards that stay. */
function roomForBranches(draft: BoardDraft, pieces: readonly Piece[], root: Piece, branches: Box): number {
  const moving = new Set(pieces.flatMap(({ ids }) => ids));
  const staying = draft.cards.filter((card) => !moving.has(card.id) && !holds(card, root));
  return clearOf(branches, staying, 'y', cardGap).y - branches.y;
}

/**
 * Layers follow the edges downwards. A tree grows to the right, but for chosen cards that all point at its root, which
 * stand on the left. The root stays where it is; without one, the top left corner does. Ink goes with the card on which it
 * lies.
 */
export function layOut(draft: BoardDraft, { algo, ids, root: rootId }: Operation<'layout'>): void {
  draft.takesInkAlong = true;
  const rootIds = rootId === undefined ? [] : [draft.card(rootId).id];
  const pieces = rowsOf(piecesOf(draft, ids && [...rootIds, ...ids])).flat();
  if (algo === 'grid' || pieces.length === 0) {
    placeInGrid(draft, pieces);
    return;
  }
  const root = pieces.find((piece) => rootIds.some((id) => piece.ids.includes(id)));
  const linkOfEdge = linksBetween(draft, pieces);
  const links = [...linkOfEdge.values()];
  const treeFlow = ids && root && links.length > 0 && links.every(([, to]) => to === root) ? 'RL' : 'LR';
  const flow = algo === 'tree' ? treeFlow : 'TB';
  const places = layInLayers(pieces, algo === 'tree' ? treeLinks(pieces, links, root) : links, flow);
  const placeOf = (piece: Piece) => places.get(piece) ?? piece;

  const fixed = root ? [root] : pieces;
  const [now, laid] = [boxAround(fixed), boxAround(fixed.map(placeOf))];
  const anchored = (box: Box): Box => ({ ...box, x: box.x + now.x - laid.x, y: box.y + now.y - laid.y });
  const branches = pieces.filter((piece) => piece !== root);
  const drop = root ? roomForBranches(draft, pieces, root, anchored(boxAround(branches.map(placeOf)))) : 0;
  for (const piece of branches) {
    const { x, y } = anchored(placeOf(piece));
    placePiece(draft, piece, { x, y: y + drop });
  }
  for (const [edge, [from, to]] of linkOfEdge) turnEdge(draft, edge, placeOf(from), placeOf(to), flow);
}
