import type { SheetTab } from '../../bridge/records/sheets';
import { memoize } from '../../shared/memoize';
import { parseNumber } from '../../shared/text/writtenNumbers';
import { worksheetNumbers } from '../../shared/worksheetNumbers';
import { cellRef, type GridRect, type GridSelection, rectCellCount, selectionRect } from './cells';

export interface SheetSelectionStats {
  /** Cells that show something. */
  readonly count: number;
  readonly numeric: number;
  readonly sum: number;
  readonly average: number | null;
}

/** Of the sheets in view: what a column's numbers look like is found out once. */
const numbersOf = memoize(worksheetNumbers, new WeakMap());

/** Goes through the cells that show something, each with the number that it counts as. */
function eachShown(tab: SheetTab, rect: GridRect, visit: (text: string, value: number | null) => void): void {
  const numberAt = numbersOf(tab);
  for (let row = rect.top; row <= rect.bottom; row++) {
    const shown = tab.display[row] ?? [];
    for (let col = rect.left; col <= rect.right && col < shown.length; col++) {
      const text = shown[col] ?? '';
      if (text !== '') visit(text, numberAt(row, col));
    }
  }
}

export function rangeNumberStats(tab: SheetTab, rect: GridRect): SheetSelectionStats {
  let [count, numeric, sum] = [0, 0, 0];
  eachShown(tab, rect, (_, value) => {
    count++;
    if (value === null) return;
    numeric++;
    sum += value;
  });
  return { count, numeric, sum, average: numeric > 0 ? sum / numeric : null };
}

/** How many texts somebody could take for an amount that are in no sum, such as "12 kg". */
function countLeftOut(tab: SheetTab, rect: GridRect): number {
  let leftOut = 0;
  eachShown(tab, rect, (text, value) => {
    const written = value === null ? parseNumber(text) : null;
    if (written && written.after.trim().length <= 4) leftOut++;
  });
  return leftOut;
}

const sheetNumberFormat: Intl.NumberFormatOptions = { maximumFractionDigits: 2 };

/** The texts of the status line. */
export function sheetStatusParts(tab: SheetTab, selection: GridSelection): readonly string[] {
  const rect = selectionRect(selection);
  const parts = [`${tab.rows} × ${tab.cols}`, cellRef(selection.head.row, selection.head.col)];
  if (rectCellCount(rect) === 1) return parts;
  const { sum, average } = rangeNumberStats(tab, rect);
  const format = (value: number) => value.toLocaleString(undefined, sheetNumberFormat);
  const figures = average === null ? [] : [`Sum ${format(sum)}`, `Avg ${format(average)}`];
  const leftOut = countLeftOut(tab, rect);
  return [...parts, `${rectCellCount(rect)} selected`, ...figures, ...(leftOut > 0 ? [`${leftOut} not counted`] : [])];
}
