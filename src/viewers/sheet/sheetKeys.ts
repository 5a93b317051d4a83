/*
 * Answers key presses in two handlers that complement each other. runGridKey moves, types and
 * clears through the grid's props, and lets letters pressed with Ctrl or Cmd pass;
 * runSheetShortcut looks those up and works on the session's ops and selection. Both cancel the
 * browser's default only once they have found something to run.
 */
import { type CellPos, firstCell, rangeRef, selectionRect } from './cells';
import { clampCell, type Direction, jumpToDataEdge, moveCellCursor, stepCellInReadingOrder } from './cursor';
import { fillDown } from './fillSeries';
import type { SheetGridProps } from './gridProps';
import type { SheetSession } from './SheetSession';
import { copySheetRange, pasteIntoSheet } from './sheetClipboard';
import type { GridView } from './useGridView';

/** Does what a key means in a grid. Keys that mean nothing there are left to the view around it. */
export function runGridKey(event: KeyboardEvent, grid: SheetGridProps, view: GridView): void {
  // During an edit the keys belong to the field: Backspace would otherwise clear the selected
  // cells.
  if (grid.editing) return;
  const { tab, readOnly } = grid;
  const { anchor, head } = grid.selection;
  const mod = event.ctrlKey || event.metaKey;
  const pageRows = Math.max(1, Math.floor(view.height / view.rowHeight) - 1);
  const select = (target: CellPos, extend = event.shiftKey) => {
    const cell = clampCell(target, tab);
    grid.onSelect({ anchor: extend ? anchor : cell, head: cell });
    view.reveal(cell);
  };
  const arrow = (direction: Direction) => () => select((mod ? jumpToDataEdge : moveCellCursor)(head, direction, tab));
  const edit = () => readOnly || grid.onEditStart(head, null);
  const clear = () => readOnly || grid.onClear();
  const keys: Readonly<Record<string, () => unknown>> = {
    ArrowUp: arrow('up'),
    ArrowDown: arrow('down'),
    ArrowLeft: arrow('left'),
    ArrowRight: arrow('right'),
    Tab: () => select(stepCellInReadingOrder(head, event.shiftKey, tab), false),
    Enter: edit,
    F2: edit,
    Home: () => select({ row: mod ? 0 : head.row, col: 0 }),
    End: () => select(mod ? { row: tab.usedRow, col: tab.usedCol } : { row: head.row, col: tab.cols - 1 }),
    PageDown: () => select({ ...head, row: head.row + pageRows }),
    // The row may fall below 0 here; `select` passes it through clampCell before anyone sees it.
    PageUp: () => select({ ...head, row: head.row - pageRows }),
    Backspace: clear,
    Delete: clear,
    Escape: () => select(head, false),
  };
  // Named keys such as Enter are longer than one character and go to the table. In a read-only
  // grid letters find no entry there and are left alone.
  const isTyped = event.key.length === 1 && !mod && !event.altKey && !readOnly;
  const run = isTyped ? () => grid.onEditStart(head, event.key) : keys[event.key];
  if (!run) return;
  event.preventDefault();
  run();
}

/** Runs what a key with Ctrl or Cmd stands for, anywhere in the view. */
export function runSheetShortcut(event: KeyboardEvent, session: SheetSession): void {
  const ops = session.ops.peek();
  // AltGr, with which characters are typed, is reported as Ctrl and Alt.
  if (!ops || !(event.ctrlKey || event.metaKey) || event.altKey) return;
  // Taken once per press, so a copy or paste that waits for the clipboard still works on the cells
  // selected at that moment.
  const rect = selectionRect(session.selection.peek());
  // The lock isn't checked here, since the functions called do it: on a locked sheet, a cut copies
  // and clears nothing.
  const shortcuts: Readonly<Record<string, () => unknown>> = {
    c: () => copySheetRange(ops, rect, false, false),
    x: () => copySheetRange(ops, rect, true, false),
    v: () => pasteIntoSheet(ops, rect),
    d: () => fillDown(ops, rect),
    z: () => session.replay(event.shiftKey),
    a() {
      const { usedRow, usedCol, rows, cols } = ops.tab;
      const used = { anchor: firstCell, head: { row: usedRow, col: usedCol } };
      const whole = { anchor: firstCell, head: { row: rows - 1, col: cols - 1 } };
      // The first press selects the used cells, a second the whole sheet. Both ranges are built
      // anew on each press, so they are compared by their references, not by identity.
      session.select(rangeRef(rect) === rangeRef(selectionRect(used)) ? whole : used);
    },
  };
  // With Shift the key arrives as Z, which would miss the entry and leave redo without a shortcut.
  const key = event.key.toLowerCase();
  const run = shortcuts[key];
  // In a field it selects the text: what is typed next would else replace another cell.
  if (!run || (key === 'a' && event.target instanceof HTMLInputElement)) return;
  event.preventDefault();
  run();
}
