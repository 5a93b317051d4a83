import type { BoardOp, CanvasNodeRecord } from '../../../../src/bridge/records/boards';
import { type Box, boxAround, lengthOf, outermost, rowsOf } from '../boxes';
import type { BoardDraft } from './BoardDraft';

/** The operation of one name. */
export type Operation<Name extends BoardOp['op']> = Extract<BoardOp, { readonly op: Name }>;

/** What moves as one: a card, or a group with all that it holds. */
export interface Piece extends Box {
  readonly ids: readonly string[];
}

/** Between cards that the host places. */
export const cardGap = 40;

/** Without ids, of the whole board. */
export function piecesOf(draft: BoardDraft, ids: readonly string[] | undefined): Piece[] {
  const named = ids ? [...new Set(ids)].map((id) => draft.card(id)) : draft.cards;
  const idOf = ({ id }: CanvasNodeRecord) => id;
  return [...outermost(named, draft.cards)].map(([{ id, x, y, width, height }, contents]) => ({
    ids: [id, ...contents.map(idOf)],
    x,
    y,
    width,
    height,
  }));
}

export function placePiece(draft: BoardDraft, piece: Piece, { x = piece.x, y = piece.y }: Partial<Box>): void {
  for (const id of piece.ids) draft.moveCard(id, Math.round(x) - piece.x, Math.round(y) - piece.y);
}

/** The axis, and how far along each card the line lies. */
const alignments = {
  left: ['x', 0],
  center_x: ['x', 0.5],
  right: ['x', 1],
  top: ['y', 0],
  center_y: ['y', 0.5],
  bottom: ['y', 1],
} as const;

export function align(draft: BoardDraft, { ids, to }: Operation<'align'>): void {
  const [axis, share] = alignments[to];
  const pieces = piecesOf(draft, ids);
  const bounds = boxAround(pieces);
  for (const piece of pieces) {
    placePiece(draft, piece, { [axis]: bounds[axis] + (lengthOf(bounds, axis) - lengthOf(piece, axis)) * share });
  }
}

/** The outermost stay, and the gaps become equal. */
export function distribute(draft: BoardDraft, { ids, axis }: Operation<'distribute'>): void {
  const pieces = piecesOf(draft, ids).sort((a, b) => a[axis] - b[axis]);
  const [first, last] = [pieces[0], pieces.pop()];
  if (!first || !last) return;
  const filled = pieces.reduce((sum, piece) => sum + lengthOf(piece, axis), 0);
  const gap = (last[axis] - first[axis] - filled) / pieces.length;
  let next = first[axis];
  for (const piece of pieces) {
    placePiece(draft, piece, { [axis]: next });
    next += lengthOf(piece, axis) + gap;
  }
}

/** From the top left corner of what they cover. Without `columnWidths` the pieces of a row follow each other closely. */
function placeRows(draft: BoardDraft, rows: readonly Piece[][], columnWidths: readonly number[] = []): void {
  const bounds = boxAround(rows.flat());
  let y = bounds.y;
  for (const row of rows) {
    let x = bounds.x;
    for (const [column, piece] of row.entries()) {
      placePiece(draft, piece, { x, y });
      x += (columnWidths[column] ?? piece.width) + cardGap;
    }
    y += Math.max(...row.map(({ height }) => height)) + cardGap;
  }
}

/** Keeps the rows that there are, and makes them straight. Ink goes with the card on which it lies. */
export function tidy(draft: BoardDraft, { ids }: Operation<'tidy'>): void {
  draft.takesInkAlong = true;
  placeRows(draft, rowsOf(piecesOf(draft, ids)));
}

/** About as many columns as rows, in reading order. */
export function placeInGrid(draft: BoardDraft, pieces: readonly Piece[]): void {
  const ordered = rowsOf(pieces).flat();
  const columns = Math.ceil(Math.sqrt(ordered.length));
  const rows = ordered.flatMap((_, index) => (index % columns === 0 ? [ordered.slice(index, index + columns)] : []));
  const widths = Array.from({ length: columns }, (_, column) =>
    Math.max(...rows.map((row) => row[column]?.width ?? 0)),
  );
  placeRows(draft, rows, widths);
}
