/*
 * Builds the menus of a column, a row and the selected cells as plain entries, whose work starts
 * only when `run` is called. Inserting and deleting go through `structural`, which asks first
 * where content would be lost; the cell entries share their functions with the keyboard shortcuts.
 * Each entry keeps the ops it was built with, and so the hash of that book, however long the menu
 * or a question stays open.
 */
import type { SheetStructuralEdit } from '../../bridge/records/sheets';
import { confirm } from '../../shared/dialog/dialogState';
import type { MenuEntry, MenuItem } from '../../shared/menu/menuState';
import { setSheetSettings, sheetSettingsOf } from '../../state/explorer/layoutEntries';
import { type CellPos, columnLetters, type GridRect, rangeRef } from './cells';
import { fillDown } from './fillSeries';
import { copySheetRange, pasteIntoSheet } from './sheetClipboard';
import { applySheetStructural, clearSheetRange, type SheetOps } from './sheetEdits';

export const structuralIcons: Readonly<Record<SheetStructuralEdit, string>> = {
  'insert-row': 'between-horizontal-start',
  'insert-col': 'between-vertical-start',
  'remove-row': 'trash',
  'remove-col': 'trash',
};

/** Asks about a row or column that holds something: there is no way to take it back. */
async function mayRemove({ tab: { cells } }: SheetOps, edit: SheetStructuralEdit, index: number): Promise<boolean> {
  const isRow = edit === 'remove-row';
  // Rows may be shorter than the index, or absent; what they lack counts as empty. A row beyond
  // the stored cells gives an empty list, for which `every` is true, so it goes without a
  // question.
  const texts = isRow ? (cells[index] ?? []) : cells.map((row) => row[index] ?? '');
  if (texts.every((text) => text === '')) return true;
  const title = isRow ? `Delete row ${index + 1}?` : `Delete column ${columnLetters(index)}?`;
  return confirm({ title, body: "This can't be undone.", confirmLabel: 'Delete', destructive: true });
}

function structural(ops: SheetOps, label: string, edit: SheetStructuralEdit, index: number): MenuItem {
  const run = async () => {
    // An insert skips the question and is applied at once. A removal that is turned down changes
    // nothing.
    if (!edit.startsWith('remove') || (await mayRemove(ops, edit, index))) applySheetStructural(ops, edit, index);
  };
  return { label, icon: structuralIcons[edit], danger: edit.startsWith('remove'), disabled: ops.locked, run };
}

/**
 * An insert puts the new column at the given index, so "after" passes the next one: for column C,
 * index 2, before is 2 and after is 3.
 */
export function columnMenu(ops: SheetOps, col: number): readonly MenuEntry[] {
  const { headerRow, widths = {} } = sheetSettingsOf(ops.path) ?? {};
  // Splits off this column's width without changing the stored object: from widths 80 for column 0
  // and 140 for column 2, a reset of column 2 keeps just the 80.
  const { [col]: ownWidth, ...otherWidths } = widths;
  return [
    { heading: `Column ${columnLetters(col)}` },
    structural(ops, 'Insert column before', 'insert-col', col),
    structural(ops, 'Insert column after', 'insert-col', col + 1),
    'sep',
    structural(ops, 'Delete column', 'remove-col', col),
    'sep',
    {
      label: headerRow ? 'Treat first row as data' : 'Treat first row as a header',
      icon: 'rows-3',
      // A sheet without this setting counts as having no header, so the first use turns it on.
      run: () => setSheetSettings(ops.path, { headerRow: !headerRow }),
    },
    {
      label: 'Reset width',
      icon: 'columns-3',
      // Compared with undefined, so that settings are written only if the column has a width of
      // its own.
      run: () => ownWidth !== undefined && setSheetSettings(ops.path, { widths: otherWidths }),
    },
  ];
}

export function rowMenu(ops: SheetOps, row: number): readonly MenuEntry[] {
  return [
    { heading: `Row ${row + 1}` },
    structural(ops, 'Insert row above', 'insert-row', row),
    structural(ops, 'Insert row below', 'insert-row', row + 1),
    'sep',
    structural(ops, 'Delete row', 'remove-row', row),
  ];
}

/** Works on the selection; only its last two entries go by the cell that was pressed. */
export function cellMenu(ops: SheetOps, rect: GridRect, { row, col }: CellPos): readonly MenuEntry[] {
  // Disables just the entries that write. Both copies stay available on a locked sheet.
  const disabled = ops.locked;
  return [
    { heading: rangeRef(rect) },
    { label: 'Cut', icon: 'scissors', kbd: '⌘X', disabled, run: () => copySheetRange(ops, rect, true, false) },
    { label: 'Copy', icon: 'copy', kbd: '⌘C', run: () => copySheetRange(ops, rect, false, false) },
    { label: 'Copy values', icon: 'copy', run: () => copySheetRange(ops, rect, false, true) },
    { label: 'Paste', icon: 'clipboard', kbd: '⌘V', disabled, run: () => pasteIntoSheet(ops, rect) },
    'sep',
    { label: 'Clear', icon: 'eraser', disabled, run: () => clearSheetRange(ops, rect) },
    { label: 'Fill down', icon: 'arrow-down-up', kbd: '⌘D', disabled, run: () => fillDown(ops, rect) },
    'sep',
    structural(ops, 'Insert row above', 'insert-row', row),
    structural(ops, 'Insert column before', 'insert-col', col),
  ];
}
