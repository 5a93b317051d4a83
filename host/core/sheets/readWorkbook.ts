import { type CellObject, read, SSF, utils, type WorkSheet } from '@e965/xlsx';
import type { SheetTab } from '../../../src/bridge/records/sheets';
import { errorText } from '../../../src/shared/errorText';
import { sheetCellLimit, unpackedBytesLimit } from '../../../src/shared/fileLimits';
import { baseName } from '../../../src/shared/pathParts';
import { failure } from '../failures';
import { cellFlags, sheetTab } from './sheetTab';

export interface Worksheet {
  readonly tab: SheetTab;
  /** Formulas as their results, numbers with all their digits. */
  readonly values: readonly (readonly string[])[];
}

/** A date is a number only inside the file. */
const isDate = ({ t, z }: CellObject): boolean => t === 'n' && Boolean(z && SSF.is_date(z));
const isNumber = (cell: CellObject): boolean => cell.t === 'n' && !isDate(cell);

const hasValue = ({ t, v }: CellObject): boolean => t !== 'z' && v !== undefined;

/** SheetJS gives no text for dates in formats that it can't read, and programs that don't compute save no results. */
function shown(cell: CellObject): string {
  if (cell.w !== undefined) return cell.w;
  if (!hasValue(cell)) return cell.f ? `=${cell.f}` : '';
  return isDate(cell) ? plainDate(cell) : String(cell.v);
}

function plainDate({ v }: CellObject): string {
  const seconds = Math.round(Number(v) * 86_400);
  const time = seconds % 86_400 === 0 ? '' : seconds % 60 === 0 ? ' hh:mm' : ' hh:mm:ss';
  return SSF.format(`yyyy-mm-dd${time}`, v);
}

/** Whether a format names a day or a year. Times of day and durations are no dates. */
const namesDay = ({ z }: CellObject): boolean => /[yd]/i.test(`${z}`.replace(/\[[^\]]*\]|"[^"]*"|\\./g, ''));

/** A number with all its digits, and a date with its time, in whatever format they are shown. */
function plain(cell: CellObject): string {
  if (isNumber(cell)) return String(cell.v ?? '');
  return isDate(cell) && hasValue(cell) && namesDay(cell) ? plainDate(cell) : shown(cell);
}

/**
 * The page sums a formula by what it shows, having nothing else. So its result loses a format that is no plain number:
 * only the separators of thousands, where that is enough.
 */
function displayed(cell: CellObject): string {
  if (!cell.f || !isNumber(cell) || cell.v === undefined) return shown(cell);
  const ungrouped = shown(cell).replaceAll(',', '');
  return /^-?[\d.]+(E[+-]\d+)? *$/.test(ungrouped) ? ungrouped : SSF.format('General', cell.v);
}

function worksheetOf(name: string, sheet: WorkSheet): Worksheet {
  const grid: (CellObject | undefined)[][] = [];
  for (const [address, cell] of Object.entries(sheet)) {
    // Without a formula, a stub is only the style of a blank cell.
    if (address.startsWith('!') || (cell.t === 'z' && !cell.f)) continue;
    const { r, c } = utils.decode_cell(address);
    grid[r] ??= [];
    grid[r][c] = cell;
  }
  if (grid.reduce((count, row) => count + row.length, grid.length) > sheetCellLimit) throw new Error('it is too large');
  const table = <T>(make: (cell: CellObject) => T, empty: T) =>
    Array.from(grid, (row = []) => Array.from(row, (cell) => (cell ? make(cell) : empty)));
  const tab = sheetTab(name, {
    cells: table((cell) => (cell.f ? `=${cell.f}` : plain(cell)), ''),
    display: table(displayed, ''),
    flags: table((cell) => cellFlags(isNumber(cell), Boolean(cell.f), cell.t === 'e' && hasValue(cell)), 0),
  });
  return { tab, values: table(plain, '') };
}

/** SheetJS reads whatever it doesn't know as CSV. A workbook is a ZIP archive, a compound file, old BIFF or markup. */
function looksLikeWorkbook(bytes: Uint8Array): boolean {
  const start = String.fromCharCode(...bytes.subarray(0, 64));
  return bytes[0] === 9 || /^(PK[^ -~]{2}|\xD0\xCF|(\xEF\xBB\xBF)?\s*<)/.test(start);
}

/** The bytes that the files of a ZIP archive take when they are unpacked, as its directory and their own heads say. */
function unpackedSize(archive: Uint8Array): number {
  const view = new DataView(archive.buffer, archive.byteOffset, archive.byteLength);
  let end = archive.length - 22;
  while (end >= 0 && view.getUint32(end, true) !== 0x06054b50) end--;
  if (end < 0) return 0;
  let entry = view.getUint32(end + 16, true);
  let size = 0;
  for (let left = view.getUint16(end + 8, true); left > 0; left--) {
    const file = view.getUint32(entry + 42, true);
    size += Math.max(view.getUint32(entry + 24, true), view.getUint32(file + 22, true));
    entry += 46 + [28, 30, 32].reduce((length, field) => length + view.getUint16(entry + field, true), 0);
  }
  return size;
}

/** The worksheets of a workbook, with the values that were saved in it. Nothing is computed, and no macro is read. */
export function readWorkbook(path: string, bytes: Uint8Array): readonly Worksheet[] {
  try {
    if (!looksLikeWorkbook(bytes)) throw new Error('it is not a workbook');
    if (bytes[0] === 0x50 && unpackedSize(bytes) > unpackedBytesLimit) throw new Error('it is too large');
    const book = read(bytes, { type: 'array', cellNF: true, cellHTML: false, sheetStubs: true, dateNF: 'yyyy-mm-dd' });
    return book.SheetNames.map((name) => worksheetOf(name, book.Sheets[name] ?? {}));
  } catch (error) {
    throw failure(`${baseName(path)} could not be read: ${errorText(error)}`);
  }
}
