/*
 * Builds the worksheet records that the page shows. `typedTab` computes the formulas of typed
 * texts, derives display texts and flags cell by cell, lets `sheetTab` measure the result, and
 * then adds spare room.
 */
import type { SheetTab } from '../../../src/bridge/records/sheets';
import { cellFlag } from '../../../src/shared/worksheetNumbers';
import { computeFormulas } from './computeFormulas';
import { type Scalar, shownValue } from './formulaValues';
import { isFormula } from './references';

/** The page edits no larger sheet. */
export const editableLimit = { rows: 200_000, cols: 512 } as const;

export const cellFlags = (isNumber: boolean, hasFormula: boolean, isError: boolean): number =>
  (isNumber ? cellFlag.numeric : 0) | (hasFormula ? cellFlag.formula : 0) | (isError ? 4 : 0);

/** A worksheet that is just as large as its tables. */
export function sheetTab(name: string, tables: Pick<SheetTab, 'cells' | 'display' | 'flags'>): SheetTab {
  let [cols, usedRow, usedCol] = [0, 0, 0];
  for (const [row, texts] of tables.cells.entries()) {
    // -1 for a row without text, which then moves neither `usedRow` nor `usedCol`. A row of "a",
    // "", "" counts three columns, but its last used one is 0.
    const last = texts.findLastIndex((text) => text !== '');
    cols = Math.max(cols, texts.length);
    usedCol = Math.max(usedCol, last);
    if (last >= 0) usedRow = row;
  }
  return { name, rows: tables.cells.length, cols, usedRow, usedCol, ...tables };
}

/** The worksheet of typed texts, with its formulas computed and spare rows and columns to type in. */
export function typedTab(name: string, cells: readonly (readonly string[])[]): SheetTab {
  const values = computeFormulas(cells);
  const table = <T>(make: (text: string, value: Scalar) => T) =>
    cells.map((texts, row) => texts.map((text, col) => make(text, values[row]?.[col] ?? null)));
  const tab = sheetTab(name, {
    cells,
    display: table((text, value) => (isFormula(text) ? shownValue(value) : text)),
    flags: table((text, value) => cellFlags(typeof value === 'number', isFormula(text), value instanceof Error)),
  });
  // 20 rows become 50 and 45 become 55. Close to the limit the spare rows shrink, and a sheet that
  // is already larger keeps its own size, since `tab.rows` takes part in the maximum.
  return {
    ...tab,
    rows: Math.max(tab.rows, 50, Math.min(tab.rows + 10, editableLimit.rows)),
    cols: Math.max(tab.cols, 12, Math.min(tab.cols + 2, editableLimit.cols)),
  };
}
