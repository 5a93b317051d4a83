/** Rows and columns count from 0. */
export interface CellPos {
  readonly row: number;
  readonly col: number;
}

/** The cell where a selection started, and the one that it reaches. */
export interface GridSelection {
  readonly anchor: CellPos;
  readonly head: CellPos;
}

/** All four bounds belong to it. */
export interface GridRect {
  readonly top: number;
  readonly left: number;
  readonly bottom: number;
  readonly right: number;
}

export const firstCell: CellPos = { row: 0, col: 0 };

export const isSameCell = (a: CellPos, b: CellPos): boolean => a.row === b.row && a.col === b.col;

export function selectionRect({ anchor, head }: GridSelection): GridRect {
  return {
    top: Math.min(anchor.row, head.row),
    left: Math.min(anchor.col, head.col),
    bottom: Math.max(anchor.row, head.row),
    right: Math.max(anchor.col, head.col),
  };
}

export function isCellInRange({ top, left, bottom, right }: GridRect, row: number, col: number): boolean {
  return top <= row && row <= bottom && left <= col && col <= right;
}

export function rectCellCount({ top, left, bottom, right }: GridRect): number {
  return (bottom - top + 1) * (right - left + 1);
}

/** The whole numbers from one to the other, both included. */
export function indexesBetween(first: number, last: number): number[] {
  return Array.from({ length: last - first + 1 }, (_, offset) => first + offset);
}

/** Something for each cell of a rectangle, row by row. */
export function mapRect<T>(rect: GridRect, make: (row: number, col: number) => T): T[][] {
  const cols = indexesBetween(rect.left, rect.right);
  return indexesBetween(rect.top, rect.bottom).map((row) => cols.map((col) => make(row, col)));
}

/** The name of a column: "A" for 0, "AA" for 26. */
export function columnLetters(col: number): string {
  return (col < 26 ? '' : columnLetters(Math.floor(col / 26) - 1)) + String.fromCharCode(65 + (col % 26));
}

export const cellRef = (row: number, col: number): string => `${columnLetters(col)}${row + 1}`;

/** The name of a range: "B3:C4", or "B3" for one cell. */
export function rangeRef(rect: GridRect): string {
  const first = cellRef(rect.top, rect.left);
  return rectCellCount(rect) === 1 ? first : `${first}:${cellRef(rect.bottom, rect.right)}`;
}
