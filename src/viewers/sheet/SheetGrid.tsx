// biome-ignore-all lint/a11y/useSemanticElements: a table can't be drawn in part and moved
// biome-ignore-all lint/a11y/useFocusableInteractive: the grid has the focus, and names its active cell
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { holdScrolling, trackPointerDrag } from '../../shared/pointerDrag';
import { columnLetters, indexesBetween, isSameCell, selectionRect } from './cells';
import type { SheetGridProps } from './gridProps';
import { cellId, SheetCells, trueIf } from './SheetCells';
import { isPastEditableLimit, sheetMaxEditableCols, sheetMaxEditableRows } from './sheetBook';
import { runGridKey } from './sheetKeys';
import { useGridPointer } from './useGridPointer';
import { type GridView, useGridView } from './useGridView';

const leastWidth = 40;

/** The strip at the end of a column's head that is dragged to change its width. */
function ColumnResize({ width, onWidth }: { readonly width: number; readonly onWidth: (width: number) => void }) {
  const startDrag = (press: PointerEvent) => {
    press.stopPropagation();
    if (press.button !== 0) return;
    press.preventDefault();
    const widthAt = ({ clientX }: PointerEvent) => Math.max(leastWidth, width + clientX - press.clientX);
    trackPointerDrag(
      press,
      (pointer) => onWidth(Math.round(widthAt(pointer))),
      () => {},
    );
  };
  return <div class="orvu-sheet-resize" onPointerDown={startDrag} onTouchMove={holdScrolling} />;
}

/** The cells of a worksheet, of which only those in view exist as elements. It lies in something that scrolls. */
export function SheetGrid(props: SheetGridProps) {
  const { tab, selection, editing } = props;
  const root = useRef<HTMLDivElement>(null);
  const view = useGridView(root, props);
  const pointer = useGridPointer(props, view);
  const { edge } = view;

  const gutter = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const cells = useRef<SheetCells | null>(null);
  useLayoutEffect(() => {
    if (!body.current || !gutter.current) return;
    cells.current ??= new SheetCells(body.current, gutter.current);
    cells.current.draw(props, view);
  });
  useLayoutEffect(() => () => cells.current?.end(), []);

  const edited = editing?.ref;
  const lastEdited = useRef(edited);
  /** What was pressed while a cell was edited. It gets the focus only after the field is gone. */
  const pressedField = useRef<EventTarget | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height changes as the on-screen keyboard comes up
  useLayoutEffect(() => {
    if (edited) view.reveal(edited);
    else if (lastEdited.current && !pressedField.current && document.activeElement === document.body) {
      root.current?.focus({ preventScroll: true });
      // A tap elsewhere closes the field before it clicks, and must find its cell where it was.
      if (!isSameCell(selection.head, lastEdited.current)) view.reveal(selection.head);
    }
    lastEdited.current = edited;
    pressedField.current = null;
  }, [edited, view.height]);

  const { first, last } = view.cols;
  // biome-ignore lint/correctness/useExhaustiveDependencies: of the view, only the columns and their widths matter
  const heads = useMemo(() => drawHeads(props, view), [props, first, last, view.colWidth]);
  return (
    <div
      ref={root}
      class="orvu-sheet-grid"
      role="grid"
      tabIndex={0}
      aria-readonly={trueIf(props.readOnly)}
      aria-rowcount={tab.rows}
      aria-colcount={tab.cols}
      aria-activedescendant={cellId(selection.head)}
      data-scrolled-x={trueIf(view.isScrolledLeft)}
      data-scrolled-y={trueIf(view.isScrolledDown)}
      style={{ gridTemplateColumns: `${view.gutterWidth}px ${edge(tab.cols)}px` }}
      onBlurCapture={({ relatedTarget }) => {
        pressedField.current = relatedTarget;
      }}
      onKeyDown={(event) => runGridKey(event, props, view)}
      {...pointer}
    >
      {isPastEditableLimit(tab) && (
        <div class="orvu-sheet-oversized" style={{ width: `${view.width}px` }}>
          {`${tab.rows} rows × ${tab.cols} columns is past the editable limit of ${sheetMaxEditableRows} × ${sheetMaxEditableCols}; this sheet is read-only.`}
        </div>
      )}
      <div class="orvu-sheet-corner" />
      <div class="orvu-sheet-colhead" role="row">
        <div class="orvu-sheet-headrow">{heads}</div>
      </div>
      <div class="orvu-sheet-gutter">
        <div ref={gutter} class="orvu-sheet-gutterrows" />
      </div>
      <div class="orvu-sheet-canvas" style={{ height: `${tab.rows * view.rowHeight}px` }}>
        <div ref={body} class="orvu-sheet-body" />
      </div>
    </div>
  );
}

function drawHeads({ tab, selection, headerRow, onWidth }: SheetGridProps, { cols, edge }: GridView) {
  const rect = selectionRect(selection);
  const widthOf = (col: number) => edge(col + 1) - edge(col);
  return (tab.rows > 0 ? indexesBetween(cols.first, cols.last) : []).map((col) => (
    <div
      key={col}
      class="orvu-sheet-colcell"
      role="columnheader"
      aria-colindex={col + 1}
      title={columnLetters(col)}
      style={`left:${edge(col)}px;width:${widthOf(col)}px`}
      data-selected={trueIf(rect.left <= col && col <= rect.right)}
    >
      <span class="orvu-sheet-collabel">{(headerRow && tab.display[0]?.[col]) || columnLetters(col)}</span>
      <ColumnResize width={widthOf(col)} onWidth={(width) => onWidth(col, width)} />
    </div>
  ));
}
