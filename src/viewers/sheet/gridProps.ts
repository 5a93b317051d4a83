import type { SheetTab } from '../../bridge/records/sheets';
import type { CellPos, GridSelection } from './cells';
import type { Direction } from './cursor';
import type { PendingEdit } from './SheetSession';

type MenuOpener<Target> = (target: Target, point: { readonly x: number; readonly y: number }) => void;

/** The grid keeps none of this itself: every change goes back through a callback. */
export interface SheetGridProps {
  readonly tab: SheetTab;
  readonly selection: GridSelection;
  readonly editing: PendingEdit | null;
  /** In pixels, by the column's index. */
  readonly widths: Readonly<Record<string, number>>;
  readonly headerRow: boolean;
  readonly readOnly: boolean;
  readonly onSelect: (selection: GridSelection) => void;
  /** Null starts from what the cell holds. */
  readonly onEditStart: (cell: CellPos, text: string | null, byFinger?: boolean) => void;
  readonly onEditChange: (text: string) => void;
  readonly onEditCommit: (direction: Direction | 'none') => void;
  readonly onEditCancel: () => void;
  /** The field of this cell has lost the focus. */
  readonly onEditLeave: (cell: CellPos) => void;
  readonly onClear: () => void;
  readonly onWidth: (col: number, width: number) => void;
  readonly onHeaderMenu: MenuOpener<number>;
  readonly onGutterMenu: MenuOpener<number>;
  readonly onCellMenu: MenuOpener<CellPos>;
}
