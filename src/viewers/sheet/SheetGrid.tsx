// biome-ignore-all lint/a11y/useSemanticElements: a table can't be drawn in part and moved
// biome-ignore-all lint/a11y/useFocusableInteractive: the grid has the focus, and names its active cell
import { useLayoutEffect, useRef } from 'preact/hooks';
import { ColumnResize } from './ColumnResize';
import { columnLetters, indexesBetween, selectionRect } from './cells';
import type { SheetGridProps } from './gridProps';
import { cellId, indexesWith, SheetRow, trueIf } from './SheetRow';
import { isPastEditableLimit, sheetMaxEditableCols, sheetMaxEditableRows } from './sheetBook';
import { runGridKey } from './sheetKeys';
import { useGridPointer } from './useGridPointer';
import { useGridView } from './useGridView';

/** The cells of a worksheet, of which only those in view exist as elements. It lies in something that scrolls. */
export function SheetGrid(props: SheetGridProps) {
  const { tab, selection, editing, headerRow } = props;
  const root = useRef<HTMLDivElement>(null);
  const view = useGridView(root, props);
  const pointer = useGridPointer(props, view);
  const { drawn, edge, rowHeight } = view;

  const edited = editing?.ref;
  const lastEdited = useRef(edited);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height changes as the on-screen keyboard comes up
  useLayoutEffect(() => {
    if (edited) view.reveal(edited);
    else if (lastEdited.current && document.activeElement === document.body) {
      root.current?.focus({ preventScroll: true });
      view.reveal(selection.head);
    }
    lastEdited.current = edited;
  }, [edited, view.height]);

  const rect = selectionRect(selection);
  const cols = tab.rows > 0 ? indexesBetween(drawn.left, drawn.right) : [];
  const widthOf = (col: number) => edge(col + 1) - edge(col);
  const gridTemplateColumns = cols.map((col) => `${widthOf(col)}px`).join(' ');
  const [x, y] = [edge(drawn.left), drawn.top * rowHeight];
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
      data-scrolled-x={trueIf(view.left > 0)}
      data-scrolled-y={trueIf(view.top > 0)}
      style={{ gridTemplateColumns: `${view.gutterWidth}px ${edge(tab.cols)}px` }}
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
        <div class="orvu-sheet-headrow" style={{ gridTemplateColumns, transform: `translateX(${x}px)` }}>
          {cols.map((col) => (
            <div
              key={col}
              class="orvu-sheet-colcell"
              role="columnheader"
              aria-colindex={col + 1}
              title={columnLetters(col)}
              data-selected={trueIf(rect.left <= col && col <= rect.right)}
            >
              <span class="orvu-sheet-collabel">{(headerRow && tab.display[0]?.[col]) || columnLetters(col)}</span>
              <ColumnResize width={widthOf(col)} onWidth={(width) => props.onWidth(col, width)} />
            </div>
          ))}
        </div>
      </div>
      <div class="orvu-sheet-gutter">
        <div class="orvu-sheet-gutterrows" style={{ transform: `translateY(${y}px)` }}>
          {indexesBetween(drawn.top, drawn.bottom).map((row) => (
            <div
              key={row}
              class="orvu-sheet-rowcell"
              role="rowheader"
              aria-rowindex={row + 1}
              data-selected={trueIf(rect.top <= row && row <= rect.bottom)}
            >
              {row + 1}
            </div>
          ))}
        </div>
      </div>
      <div class="orvu-sheet-canvas" style={{ height: `${tab.rows * rowHeight}px` }}>
        <div class="orvu-sheet-body" style={{ gridTemplateColumns, transform: `translate(${x}px, ${y}px)` }}>
          {indexesWith(drawn.top, drawn.bottom, edited?.row).map((row) => (
            <SheetRow key={row} grid={props} view={view} row={row} />
          ))}
        </div>
      </div>
    </div>
  );
}
