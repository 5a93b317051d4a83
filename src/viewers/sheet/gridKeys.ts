/*
 * Turns a key pressed in the grid into a new selection or a callback to the grid's owner. It keeps
 * no state: the current cell comes from the props, and a move is worked out from it, clamped,
 * reported through onSelect and then revealed.
 */
import type { CellPos } from './cells';
import { clampCell, type Direction, jumpToDataEdge, moveCellCursor, stepCellInReadingOrder } from './cursor';
import type { SheetGridProps } from './gridProps';
import type { GridView } from './useGridView';

/** Does what a key means in a grid. Keys that mean nothing there are left to the view around it. */
export function runGridKey(event: KeyboardEvent, grid: SheetGridProps, view: GridView): void {
  if (grid.editing) return;
  const { tab, readOnly } = grid;
  const { anchor, head } = grid.selection;
  const mod = event.ctrlKey || event.metaKey;
  // One row less than fits, so that a row stays in sight: 600 pixels of 28 hold 21 rows and move
  // by 20. The minimum of 1 keeps the keys working in a very low view.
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
    // Shift already means backwards here, so extending is switched off explicitly.
    Tab: () => select(stepCellInReadingOrder(head, event.shiftKey, tab), false),
    Enter: edit,
    F2: edit,
    Home: () => select({ row: mod ? 0 : head.row, col: 0 }),
    End: () => select(mod ? { row: tab.usedRow, col: tab.usedCol } : { row: head.row, col: tab.cols - 1 }),
    PageDown: () => select({ ...head, row: head.row + pageRows }),
    PageUp: () => select({ ...head, row: head.row - pageRows }),
    Backspace: clear,
    Delete: clear,
    // Collapses a range to its head, which stays where it is.
    Escape: () => select(head, false),
  };
  const isTyped = event.key.length === 1 && !mod && !event.altKey && !readOnly;
  const run = isTyped ? () => grid.onEditStart(head, event.key) : keys[event.key];
  if (!run) return;
  event.preventDefault();
  run();
}
