import { useEffect, useRef } from 'preact/hooks';
import { type CellPos, isCellInRange, isSameCell, selectionRect } from './cells';
import type { SheetGridProps } from './gridProps';
import type { GridView } from './useGridView';

/** A cell; the head of a column has row -1, that of a row column -1. Null for anything else, the open field too. */
function placeOf({ target }: Event): CellPos | null {
  if (!(target instanceof Element) || target.matches('input, .orvu-sheet-resize')) return null;
  const element = target.closest('[aria-rowindex], [aria-colindex]');
  const index = (name: string) => Number(element?.getAttribute(name)) - 1;
  return element && { row: index('aria-rowindex'), col: index('aria-colindex') };
}

const isCell = ({ row, col }: CellPos) => row >= 0 && col >= 0;

/**
 * The pointer handlers of a grid. A mouse selects as it is pressed. A finger may be about to scroll, so it selects by
 * a tap, extends by a drag from the head cell, and edits by a tap on the one selected cell.
 */
export function useGridPointer(grid: SheetGridProps, view: GridView) {
  const press = useRef({ isDrag: false, isTouch: false, mayTap: false }).current;
  useEffect(() => {
    const ended = new AbortController();
    const release = () => {
      press.isDrag = false;
    };
    for (const type of ['pointerup', 'pointercancel']) addEventListener(type, release, { signal: ended.signal });
    return () => ended.abort();
  }, [press]);

  const { tab, selection, onSelect } = grid;
  const { anchor, head } = selection;
  const select = (place: CellPos, extend: boolean) => {
    const { row, col } = place;
    if (row < 0) onSelect({ anchor: { row: 0, col }, head: { row: tab.rows - 1, col } });
    else if (col < 0) onSelect({ anchor: { row, col: 0 }, head: { row, col: tab.cols - 1 } });
    else {
      onSelect({ anchor: extend ? anchor : place, head: place });
      view.reveal(place);
    }
  };

  return {
    onPointerDown(event: PointerEvent & { readonly currentTarget: HTMLElement }): void {
      const place = placeOf(event);
      press.isTouch = event.pointerType === 'touch';
      press.mayTap = press.isTouch && place !== null;
      if (!place || (isCell(place) ? event.button !== 0 : event.button === 2)) return;
      press.isDrag = press.isTouch ? isSameCell(place, head) : isCell(place);
      if (!press.isTouch) {
        event.currentTarget.focus({ preventScroll: true });
        select(place, event.shiftKey);
      } else if (event.target instanceof Element && event.target.hasPointerCapture(event.pointerId)) {
        // A touch is captured by the cell where it starts, and would enter no other.
        event.target.releasePointerCapture(event.pointerId);
      }
    },
    onPointerOver(event: PointerEvent): void {
      const place = press.isDrag ? placeOf(event) : null;
      if (!place || !isCell(place) || isSameCell(place, head)) return;
      press.mayTap = false;
      onSelect({ anchor, head: place });
    },
    /** Of a tap. It closes an open field, after which the click may hit a cell that others have moved there. */
    onMouseDown(event: MouseEvent): void {
      const place = press.mayTap && grid.editing ? placeOf(event) : null;
      if (!place) return;
      press.mayTap = false;
      select(place, false);
    },
    onClick(event: MouseEvent): void {
      const place = press.mayTap ? placeOf(event) : null;
      if (!place) return;
      if (!grid.readOnly && isSameCell(place, head) && isSameCell(place, anchor)) grid.onEditStart(place, null, true);
      else select(place, false);
    },
    onDblClick(event: MouseEvent): void {
      const place = placeOf(event);
      if (place && isCell(place) && !grid.readOnly && !grid.editing) grid.onEditStart(place, null);
    },
    onContextMenu(event: MouseEvent): void {
      const place = placeOf(event);
      if (!place) return;
      event.preventDefault();
      const { row, col } = place;
      const point = { x: event.clientX, y: event.clientY };
      if (press.mayTap && (!isCell(place) || !isCellInRange(selectionRect(selection), row, col))) select(place, false);
      press.mayTap = press.isDrag = false;
      if (row < 0) grid.onHeaderMenu(col, point);
      else if (col < 0) grid.onGutterMenu(row, point);
      else grid.onCellMenu(place, point);
    },
  };
}
