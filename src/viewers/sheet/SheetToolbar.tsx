/*
 * Draws the bar over a sheet, whose buttons act on the sheet as a whole or at the edge of the
 * selection. A press reaches `onPress` through the bar's pointerdown, which comes before the click
 * that runs a button. Changes to cells go through `ops`, while the header choice is stored in the
 * settings for the path and comes back as a prop. The component keeps no state of its own.
 */
import type { SheetBook } from '../../bridge/records/sheets';
import { IconButton } from '../../shared/controls/IconButton';
import { openMenu } from '../../shared/menu/menuState';
import { baseName } from '../../shared/pathParts';
import { setSheetSettings } from '../../state/explorer/layoutEntries';
import type { GridRect } from './cells';
import { convertWorkbook, exportSheet, sheetExportFormats } from './exportSheet';
import { applySheetStructural, type SheetOps } from './sheetEdits';
import { structuralIcons } from './sheetMenus';

interface SheetToolbarProps {
  readonly book: SheetBook;
  readonly ops: SheetOps;
  /**
   * Only its top and left count here: with rows 3 to 5 selected, a row is inserted at 3.
   */
  readonly rect: GridRect;
  readonly headerRow: boolean;
  /** Before any of its buttons acts. */
  readonly onPress: () => void;
}

const size = 18;

/** The file's name, and what can be done to the sheet as a whole. */
export function SheetToolbar({ book, ops, rect, headerRow, onPress }: SheetToolbarProps) {
  // `locked` turns off the two insert buttons only, since the header choice, export and conversion
  // don't edit the cells of this sheet.
  const { path, locked } = ops;
  // Rebuilt with each render, so an opened menu exports with the `ops` of the render that it was
  // opened from.
  const exports = sheetExportFormats.map(({ label, format }) => ({ label, run: () => exportSheet(ops, format) }));
  return (
    <div class="orvu-sheet-bar" onPointerDown={onPress}>
      <span class="orvu-sheet-name" dir="auto">
        {baseName(path)}
      </span>
      {book.readOnly !== null && (
        <span class="orvu-badge mod-warning" title={book.readOnly}>
          Read-only
        </span>
      )}
      <span class="orvu-spacer" />
      <IconButton
        icon={structuralIcons['insert-row']}
        label="Insert row above the selection"
        size={size}
        disabled={locked}
        onClick={() => applySheetStructural(ops, 'insert-row', rect.top)}
      />
      <IconButton
        icon={structuralIcons['insert-col']}
        label="Insert column before the selection"
        size={size}
        disabled={locked}
        onClick={() => applySheetStructural(ops, 'insert-col', rect.left)}
      />
      <IconButton
        icon="rows-3"
        label={headerRow ? 'Treat the first row as data' : 'Treat the first row as a header'}
        size={size}
        pressed={headerRow}
        onClick={() => setSheetSettings(path, { headerRow: !headerRow })}
      />
      <IconButton
        icon="file-down"
        label="Export…"
        size={size}
        onClick={({ currentTarget }) => openMenu(currentTarget, exports, { align: 'end' })}
      />
      {book.kind === 'workbook' && (
        <IconButton
          icon="sheet"
          label="Convert this workbook into editable .csv sheets"
          size={size}
          onClick={() => convertWorkbook(path)}
        />
      )}
    </div>
  );
}
