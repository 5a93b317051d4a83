import type { SheetTab } from '../../bridge/records/sheets';
import { clampNumber } from '../../shared/recordRules';
import { type CellPos, isSameCell } from './cells';

type Extent = Pick<SheetTab, 'rows' | 'cols'>;

const sheetDirectionSteps = {
  up: { row: -1, col: 0 },
  down: { row: 1, col: 0 },
  left: { row: 0, col: -1 },
  right: { row: 0, col: 1 },
} as const;

export type Direction = keyof typeof sheetDirectionSteps;

/** The nearest cell of the sheet; A1 of one without cells. */
export function clampCell({ row, col }: CellPos, { rows, cols }: Extent): CellPos {
  return { row: clampNumber(row, 0, Math.max(0, rows - 1)), col: clampNumber(col, 0, Math.max(0, cols - 1)) };
}

export function moveCellCursor({ row, col }: CellPos, direction: Direction, sheet: Extent): CellPos {
  const step = sheetDirectionSteps[direction];
  return clampCell({ row: row + step.row, col: col + step.col }, sheet);
}

/** The next cell, from the end of a row to the start of the one below. It stops at both ends of the sheet. */
export function stepCellInReadingOrder({ row, col }: CellPos, backwards: boolean, sheet: Extent): CellPos {
  const cols = Math.max(1, sheet.cols);
  const index = clampNumber(row * cols + col + (backwards ? -1 : 1), 0, Math.max(1, sheet.rows) * cols - 1);
  return { row: Math.floor(index / cols), col: index % cols };
}

/** The end of the run of filled cells, or from an empty cell the next filled one. At a run's end, one step. */
export function jumpToDataEdge(start: CellPos, direction: Direction, tab: Extent & Pick<SheetTab, 'cells'>): CellPos {
  const isFilled = ({ row, col }: CellPos) => Boolean(tab.cells[row]?.[col]);
  const isInRun = isFilled(start);
  for (let at = start; ; ) {
    const next = moveCellCursor(at, direction, tab);
    if (isSameCell(next, at)) return at;
    if (isFilled(next) !== isInRun) return isInRun && at !== start ? at : next;
    at = next;
  }
}
