/*
 * Builds the edits that continue each selected column downwards and hands them all to one
 * applySheetEdits call, so a single undo takes back the whole fill. In each column a formula in
 * the top cell is repeated with shifted references; otherwise the top one or two cells seed
 * fillSeries.
 */
import type { CellEdit, SheetTab } from '../../bridge/records/sheets';
import { vaultStore } from '../../bridge/vaultStore';
import { numberIn } from '../../shared/text/writtenNumbers';
import { toastIfFails } from '../../shared/toast/toast';
import { cellFlag } from '../../shared/worksheetNumbers';
import { type GridRect, indexesBetween } from './cells';
import { applySheetEdits, type SheetOps, toastSheetFailure } from './sheetEdits';

/** Continues two or more numbers by their last difference, and repeats anything else, as well as numbers too long to add to. */
export function fillSeries(seeds: readonly string[], count: number): readonly string[] {
  const numbers = seeds.map((seed) => numberIn(seed));
  // A lone number leaves `last` undefined, so it is repeated rather than counted up.
  const [before, last] = numbers.slice(-2);
  const isArithmetic =
    before != null && last != null && numbers.every((number) => number !== null && Math.abs(number) <= 2 ** 53);
  // Keeps leading zeros: 007 and 008 give 3 digits, so the next are 009 and 010. If any seed lacks
  // the zero, the width is 0 and nothing is padded.
  const digits = seeds.every((seed) => /^0\d+$/.test(seed)) ? (seeds[0]?.length ?? 0) : 0;
  // Rounding to 10 decimals drops binary noise: 0.1 and 0.2 continue with 0.3, not
  // 0.30000000000000004.
  return Array.from({ length: count }, (_, index) =>
    isArithmetic
      ? String(Number((last + (last - before) * (index + 1)).toFixed(10))).replace(/^\d+/, (whole) =>
          whole.padStart(digits, '0'),
        )
      : (seeds[index % seeds.length] ?? ''),
  );
}

function columnFill({ cells, flags }: SheetTab, { top, bottom }: GridRect, col: number): readonly CellEdit[] {
  const first = cells[top]?.[col] ?? '';
  if ((flags[top]?.[col] ?? 0) & cellFlag.formula) {
    const shifted = (row: number) => vaultStore().sheetShiftRefs(first, row - top, 0);
    return indexesBetween(top + 1, bottom).map((row) => ({ row, col, text: shifted(row) }));
  }
  const second = cells[top + 1]?.[col];
  const seeds = second ? [first, second] : [first];
  // With two seeds in a two-row rectangle the count below comes to 0, so nothing is written.
  const start = top + seeds.length;
  return fillSeries(seeds, bottom - start + 1).map((text, offset) => ({ row: start + offset, col, text }));
}

/** Fills each column from its top cells down, as one step. */
export function fillDown(ops: SheetOps, rect: GridRect): void {
  if (ops.locked || rect.top === rect.bottom) return;
  toastIfFails(() => {
    const edits = indexesBetween(rect.left, rect.right).flatMap((col) => columnFill(ops.tab, rect, col));
    applySheetEdits(ops, edits);
  }, toastSheetFailure);
}
