/*
 * Answers the page's calls on spreadsheets. `sheet` turns a workbook or a delimited text file into
 * tabs, while the two editing calls check their arguments and hand a callback to `change`, which
 * compares hashes, parses the text, runs the callback and writes the whole file back. No parsed
 * file is kept between calls, so the hash is what ties an edit to the content the page has seen.
 * Export and conversion leave their source as it is.
 */
import type {
  CellEdit,
  SheetBook,
  SheetCalls,
  SheetExportFormat,
  SheetStructuralEdit,
} from '../../../src/bridge/records/sheets';
import { dirName, fileStem } from '../../../src/shared/pathParts';
import { toBase64 } from '../base64';
import { conflict, failure } from '../failures';
import { freePath, nameWithinLimit } from '../files/freeName';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { DelimitedText } from './DelimitedText';
import { exportTab, usedRows } from './exportTab';
import { readWorkbook } from './readWorkbook';
import { followRestructuring, isFormula, shiftReferences } from './references';
import { editableLimit, typedTab } from './sheetTab';

const refusals = {
  workbook: "Workbooks can't be edited here. Convert this one into .csv sheets.",
  encoding: 'This file is not UTF-8 text. Export it as .csv to get a copy that can be edited.',
  openQuote: 'A quote in this file is never closed. Export it as .csv to get a copy that can be edited.',
} as const;

const isWorkbook = (path: string) => /\.(xlsx|xlsm|xlsb|xls|ods)$/i.test(path);
/**
 * Zero-based, so `limit` itself is already outside. Fractions and NaN fail the integer check.
 */
const isWithin = (index: number, limit: number) => Number.isInteger(index) && index >= 0 && index < limit;
/**
 * A path such as "a: b.csv" becomes "a b.csv", which leaves the ": " before the reason as the
 * first one in the message.
 */
const refusal = (path: string, reason: string) =>
  failure(`cannot safely edit ${path.replaceAll(': ', ' ')}: ${reason}`);

/** Spreadsheets: CSV and TSV files are read and edited, workbooks are read and converted. */
export function sheetMethods({ vault }: HostContext): MethodTable {
  function openText(path: string): { readonly file: DelimitedText; readonly readOnly: string | null } {
    if (!/\.[ct]sv$/i.test(path)) throw failure(`${path} is not a sheet`);
    const separator = /\.tsv$/i.test(path) ? '\t' : undefined;
    const bytes = vault.bytes(path);
    try {
      const file = new DelimitedText(vault.decode(path, bytes), separator);
      return { file, readOnly: file.hasOpenQuote ? refusals.openQuote : null };
    } catch {
      // A first byte of 0xff is taken for the start of a UTF-16 byte-order mark. Neither decoder
      // is fatal, so the text can still be shown, but writing it back would turn it into UTF-8,
      // hence the read-only reason.
      const text = new TextDecoder(bytes[0] === 0xff ? 'utf-16le' : 'windows-1252').decode(bytes);
      return { file: new DelimitedText(text, separator), readOnly: refusals.encoding };
    }
  }

  function sheet(path: string): SheetBook {
    if (isWorkbook(path)) {
      const tabs = readWorkbook(path, vault.bytes(path)).map(({ tab }) => tab);
      return { kind: 'workbook', readOnly: refusals.workbook, tabs };
    }
    const { file, readOnly } = openText(path);
    return { kind: 'sheet', readOnly, tabs: [typedTab(fileStem(path), file.cells())] };
  }

  function change(path: string, hash: string | null | undefined, edit: (file: DelimitedText) => void): void {
    if (isWorkbook(path)) throw refusal(path, refusals.workbook);
    const present = vault.hash(path);
    // Without a hash the page's version isn't compared, and the edit applies to whatever is on
    // disk.
    if (hash && hash !== present) throw conflict(`${path} changed on disk`);
    const { file, readOnly } = openText(path);
    if (readOnly) throw refusal(path, readOnly);
    edit(file);
    file.keepSeparator();
    // `present` was taken before the file was read, so a change from outside since then ends in a
    // conflict instead of being overwritten.
    vault.write(path, file.text(), present);
  }

  return {
    sheet,
    sheetSetMany(path: string, _tab: string, edits: readonly CellEdit[], hash?: string | null): void {
      const { rows, cols } = editableLimit;
      // All edits are checked before the first is applied, so one cell out of range refuses the
      // whole batch.
      if (!edits.every(({ row, col }) => isWithin(row, rows) && isWithin(col, cols))) {
        throw refusal(path, `A sheet can be edited up to ${rows} rows and ${cols} columns.`);
      }
      change(path, hash, (file) => {
        for (const edit of edits) file.set(edit);
        file.dropEmptied(edits);
      });
    },
    sheetStructural(path: string, _tab: string, edit: SheetStructuralEdit, index: number, hash?: string | null): void {
      // Infinity sets no upper limit: only negative and fractional indices are turned away here.
      if (!isWithin(index, Infinity) || !/^(insert|remove)-(row|col)$/.test(edit)) {
        throw failure(`There is no ${edit} at ${index}`);
      }
      change(path, hash, (file) => {
        file.restructure(edit, index);
        // Formulas are rewritten after the rows or columns have moved, so `row` and `col` are
        // positions in the new layout.
        for (const [row, texts] of file.cells().entries()) {
          for (const [col, text] of texts.entries()) {
            if (isFormula(text)) file.set({ row, col, text: followRestructuring(text, edit, index) });
          }
        }
      });
    },
    sheetShiftRefs: shiftReferences,
    sheetExport(path: string, name: string, format: SheetExportFormat): string {
      // A text file has a single tab named after its stem: "budget.csv" answers to "budget".
      const tab = sheet(path).tabs.find((tab) => tab.name === name);
      if (!tab) throw failure(`${path} has no worksheet ${name}`);
      return toBase64(exportTab(tab, format));
    },
    sheetConvert(path: string): readonly string[] {
      return readWorkbook(path, vault.bytes(path)).map(({ tab, values }) => {
        const name = `${fileStem(path)} - ${tab.name.replace(/[\\/:*?"<>|\p{Cc}]/gu, '-')}`;
        // Asked anew for each tab, after the one before has been written, so two tabs whose
        // cleaned names are equal get different paths.
        const target = freePath(dirName(path), nameWithinLimit(name, '.csv'), (taken) => vault.stat(taken) !== null);
        // The empty hash demands that no file is there, so one that appears after `freePath`
        // looked is not replaced.
        vault.write(target, DelimitedText.write(usedRows(tab, values), ','), '');
        return target;
      });
    },
  } satisfies Answers<SheetCalls, Record<never, never>>;
}
