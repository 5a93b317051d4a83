/*
 * Draws a small read-only spreadsheet from fixed data: formula bar, grid and tabs. All handlers do
 * nothing, so the selection stays where it is put. The formula bar and the grid get their cell
 * from the same selection object.
 */
import type { SheetTab } from '../../../../src/bridge/records/sheets';
import { SheetFormulaBar } from '../../../../src/viewers/sheet/SheetFormulaBar';
import { SheetGrid } from '../../../../src/viewers/sheet/SheetGrid';
import { SheetTabs } from '../../../../src/viewers/sheet/SheetTabs';
import { StillScreen } from '../samples';
import type { GallerySection } from '../section';

const display = [
  ['What', 'Spent', 'Left'],
  ['Rent', '5700', '1140'],
  ['Food', '2614', '#REF!'],
];
/**
 * One list per row of display, in the same order, with one number per column; the header row has
 * none.
 */
const flags = [[], [0, 1, 3], [0, 1, 6]];
/**
 * The used row and column are zero-based and name the last filled ones: three rows of three give 2
 * and 2. With four rows and columns, an empty one is left at each edge.
 */
const tab: SheetTab = { name: 'Budget', rows: 4, cols: 4, usedRow: 2, usedCol: 2, cells: display, display, flags };
/**
 * Drawn backwards, from the lower left to the upper right, over rows 1 to 2 and columns 0 to 1.
 * The head is the cell in the formula bar, so the value there has to match display[1][1], '5700'.
 */
const selection = { anchor: { row: 2, col: 0 }, head: { row: 1, col: 1 } };
const nothing = () => {};

function Sheet() {
  return (
    <StillScreen height={270}>
      <div class="orvu-sheet">
        <SheetFormulaBar
          cell={selection.head}
          value="5700"
          readOnly
          onInput={nothing}
          onCommit={nothing}
          onCancel={nothing}
        />
        <div class="orvu-sheet-scroll">
          <SheetGrid
            tab={tab}
            selection={selection}
            editing={null}
            widths={{ 0: 88, 1: 88, 2: 88 }}
            headerRow
            readOnly
            onSelect={nothing}
            onEditStart={nothing}
            onEditChange={nothing}
            onEditCommit={nothing}
            onEditCancel={nothing}
            onEditLeave={nothing}
            onClear={nothing}
            onWidth={nothing}
            onHeaderMenu={nothing}
            onGutterMenu={nothing}
            onCellMenu={nothing}
          />
        </div>
        <SheetTabs tabs={[tab, { ...tab, name: 'Last year' }]} current={tab} onChoose={nothing} />
      </div>
    </StillScreen>
  );
}

export const sheetSections: readonly GallerySection[] = [{ title: 'Spreadsheet', Samples: Sheet }];
