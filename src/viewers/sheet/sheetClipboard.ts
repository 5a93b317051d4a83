import { hostClipboard } from '../../bridge/hostClipboard';
import type { CellEdit } from '../../bridge/records/sheets';
import type { GridRect } from './cells';
import {
  cellsToHtmlTable,
  cellsToTsv,
  parseTsv,
  selectedCellTexts,
  selectedDisplayTexts,
  type TextRows,
} from './cellTexts';
import { applySheetEdits, clearSheetRange, type SheetOps, sameTextEdits, toastSheetProblem } from './sheetEdits';

const toastUnreachable = () => toastSheetProblem('Could not reach the clipboard.');

/** Copies what was typed, or with `values` what is shown. A cut clears the cells only once they are copied. */
export async function copySheetRange(ops: SheetOps, rect: GridRect, cut: boolean, values: boolean): Promise<void> {
  const rows = (values ? selectedDisplayTexts : selectedCellTexts)(ops.tab, rect);
  const flavour = (type: string, text: string) => ({ [type]: new Blob([text], { type }) });
  try {
    const flavours = { ...flavour('text/plain', cellsToTsv(rows)), ...flavour('text/html', cellsToHtmlTable(rows)) };
    await hostClipboard.write([new ClipboardItem(flavours)]);
  } catch {
    toastUnreachable();
    return;
  }
  if (cut) clearSheetRange(ops, rect);
}

/** A block lies from the rectangle's first cell on, whatever their sizes. A single value fills the rectangle. */
function pasteCellEdits(rows: TextRows, rect: GridRect): readonly CellEdit[] {
  const edits = rows.flatMap((texts, row) =>
    texts.map((text, col) => ({ row: rect.top + row, col: rect.left + col, text })),
  );
  return edits.length === 1 && edits[0] ? sameTextEdits(rect, edits[0].text) : edits;
}

export async function pasteIntoSheet(ops: SheetOps, rect: GridRect): Promise<void> {
  if (ops.locked) return;
  const text = await hostClipboard.readText().catch(() => null);
  if (text === null) toastUnreachable();
  else applySheetEdits(ops, pasteCellEdits(parseTsv(text), rect));
}
