// biome-ignore-all lint/a11y/useSemanticElements: a table can't be drawn in part and moved
// biome-ignore-all lint/a11y/useFocusableInteractive: the grid has the focus, and names its active cell
import { useMemo } from 'preact/hooks';
import { type CellPos, cellFlag, indexesBetween, isCellInRange, isSameCell, selectionRect } from './cells';
import type { SheetGridProps } from './gridProps';
import { SheetCellInput } from './SheetCellInput';
import type { GridView } from './useGridView';

interface SheetRowProps {
  readonly grid: SheetGridProps;
  readonly view: GridView;
  readonly row: number;
}

export const cellId = ({ row, col }: CellPos): string => `orvu-cell-${row}-${col}`;

/** For attributes that are "true" or absent. */
export const trueIf = (condition: unknown): 'true' | undefined => (condition ? 'true' : undefined);

/** Indexes from first to last, and in its place one that has to stay although it lies outside. */
export function indexesWith(first: number, last: number, kept: number | undefined): readonly number[] {
  const indexes = indexesBetween(first, last);
  if (kept === undefined || indexes.includes(kept)) return indexes;
  return kept < first ? [kept, ...indexes] : [...indexes, kept];
}

function cellsOf({ grid, view, row }: SheetRowProps) {
  const { tab, selection, editing } = grid;
  const { drawn, edge, rowHeight } = view;
  const rect = selectionRect(selection);
  const edit = editing?.ref.row === row ? editing : null;
  const isRowDrawn = drawn.top <= row && row <= drawn.bottom;
  return indexesWith(drawn.left, isRowDrawn ? drawn.right : -1, edit?.ref.col).map((col) => {
    const bits = tab.flags[row]?.[col] ?? 0;
    const isSelected = isCellInRange(rect, row, col);
    const isHead = isSameCell(selection.head, { row, col });
    // The edited cell stays while it is scrolled away: its field would lose the focus, and the keyboard would close.
    const placeOutside = isCellInRange(drawn, row, col)
      ? undefined
      : `position:absolute;top:${(row - drawn.top) * rowHeight}px;left:${edge(col) - edge(drawn.left)}px;width:${view.colWidth}px`;
    return (
      <div
        key={col}
        id={cellId({ row, col })}
        class="orvu-sheet-cell"
        style={placeOutside}
        role="gridcell"
        aria-rowindex={row + 1}
        aria-colindex={col + 1}
        aria-selected={trueIf(isSelected)}
        data-orvu-numeric={bits & cellFlag.numeric ? '' : undefined}
        data-formula={trueIf(bits & cellFlag.formula)}
        data-error={trueIf(bits & cellFlag.error)}
        data-active={trueIf(isHead)}
        data-range={trueIf(isSelected && !isHead)}
        data-header={trueIf(grid.headerRow && row === 0)}
      >
        {edit?.ref.col === col ? (
          <SheetCellInput
            value={edit.text}
            onChange={grid.onEditChange}
            onCommit={grid.onEditCommit}
            onCancel={grid.onEditCancel}
            onLeave={() => grid.onEditLeave({ row, col })}
          />
        ) : (
          tab.display[row]?.[col]
        )}
      </div>
    );
  });
}

/** The drawn cells of one row. While the sheet only scrolls up or down, Preact finds them unchanged and skips them. */
export function SheetRow(props: SheetRowProps) {
  const { grid, view, row } = props;
  const whileEdited = grid.editing?.ref.row === row ? view : null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: of the view, only the columns matter to a row without a field
  return useMemo(() => cellsOf(props), [grid, row, view.drawn.left, view.drawn.right, whileEdited]);
}
