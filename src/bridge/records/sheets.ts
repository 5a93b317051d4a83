/** What page and host tell each other about spreadsheets. Types only: both sides import them. */

import type { Base64 } from './bytes';

export interface SheetBook {
  /** A "workbook" can be converted into plain sheets. */
  readonly kind: 'workbook' | 'sheet';
  /** Why it can't be edited, or null. */
  readonly readOnly: string | null;
  readonly tabs: readonly SheetTab[];
}

/** Rows and columns count from 0. Rows of the three tables may be short or missing. */
export interface SheetTab {
  readonly name: string;
  readonly rows: number;
  readonly cols: number;
  /** The last row and column with data. */
  readonly usedRow: number;
  readonly usedCol: number;
  /** As typed, formulas as text. */
  readonly cells: readonly (readonly string[])[];
  /** As shown. */
  readonly display: readonly (readonly string[])[];
  /** Bits: 1 a number, 2 a formula, 4 or 8 an error. */
  readonly flags: readonly (readonly number[])[];
}

export interface CellEdit {
  readonly row: number;
  readonly col: number;
  /** "" clears the cell. */
  readonly text: string;
}

export type SheetStructuralEdit = 'insert-row' | 'insert-col' | 'remove-row' | 'remove-col';

export type SheetExportFormat = 'csv' | 'tsv' | 'xlsx' | 'md';

export interface SheetCalls {
  sheet(path: string): SheetBook;
  sheetSetMany(path: string, tab: string, edits: readonly CellEdit[], hash: string | null): void;
  sheetStructural(path: string, tab: string, edit: SheetStructuralEdit, index: number, hash: string | null): void;
  sheetShiftRefs(formula: string, rows: number, columns: number): string;
  sheetExport(path: string, tab: string, format: SheetExportFormat): Base64;
  /** Answers the paths of the new sheets. */
  sheetConvert(path: string, extra: false): readonly string[];
}
