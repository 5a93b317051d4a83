import { firstCell, rangeRef, selectionRect } from './cells';
import { fillDown } from './fillSeries';
import type { SheetSession } from './SheetSession';
import { copySheetRange, pasteIntoSheet } from './sheetClipboard';

/** Runs what a key with Ctrl or Cmd stands for, anywhere in the view. */
export function runSheetShortcut(event: KeyboardEvent, session: SheetSession): void {
  const ops = session.ops.peek();
  // AltGr, with which characters are typed, is reported as Ctrl and Alt.
  if (!ops || !(event.ctrlKey || event.metaKey) || event.altKey) return;
  const rect = selectionRect(session.selection.peek());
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
      session.select(rangeRef(rect) === rangeRef(selectionRect(used)) ? whole : used);
    },
  };
  const key = event.key.toLowerCase();
  const run = shortcuts[key];
  // In a field it selects the text: what is typed next would else replace another cell.
  if (!run || (key === 'a' && event.target instanceof HTMLInputElement)) return;
  event.preventDefault();
  run();
}
