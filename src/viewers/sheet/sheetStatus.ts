import type { SheetTab } from '../../bridge/records/sheets';
import { numberReader } from '../../shared/text/decimalComma';
import {
  cellFlag,
  cellRef,
  type GridRect,
  type GridSelection,
  indexesBetween,
  rectCellCount,
  selectionRect,
} from './cells';
import { numberIn } from './cellTexts';

export interface SheetSelectionStats {
  /** Cells that show something. */
  readonly count: number;
  readonly numeric: number;
  readonly sum: number;
  readonly average: number | null;
}

/** A number that is shown in a format, as "1,234.50", counts by what was typed. */
export function rangeNumberStats({ cells, display, flags }: SheetTab, rect: GridRect): SheetSelectionStats {
  let [count, numeric, sum] = [0, 0, 0];
  const readers = indexesBetween(rect.left, rect.right).map((col) => numberReader(cells, col));
  for (let row = rect.top; row <= rect.bottom; row++) {
    const shown = display[row] ?? [];
    for (let col = rect.left; col <= rect.right && col < shown.length; col++) {
      if (shown[col]) count++;
      const bits = flags[row]?.[col] ?? 0;
      if (!(bits & cellFlag.numeric)) continue;
      const typed = bits & cellFlag.formula ? '' : (cells[row]?.[col] ?? '');
      const value = readers[col - rect.left]?.(typed) ?? numberIn(shown[col]) ?? numberIn(typed);
      if (value === null) continue;
      numeric++;
      sum += value;
    }
  }
  return { count, numeric, sum, average: numeric > 0 ? sum / numeric : null };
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
  return [...parts, `${rectCellCount(rect)} selected`, ...figures];
}
