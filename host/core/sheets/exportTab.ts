import { utils, write } from '@e965/xlsx';
import type { SheetExportFormat, SheetTab } from '../../../src/bridge/records/sheets';
import { failure } from '../failures';
import { DelimitedText } from './DelimitedText';
import { typedValue } from './formulaValues';

type Rows = readonly (readonly string[])[];

function markdownTable([head = [], ...body]: Rows): string {
  const escaped = (text: string) => text.replace(/[\\|]/g, '\\$&').replace(/\r\n?|\n/g, '<br>');
  return [head, head.map(() => '---'), ...body].map((row) => `| ${row.map(escaped).join(' | ')} |\n`).join('');
}

/** A text becomes a number only where no digit is lost by that: "0012" stays a text. */
function workbookValue(text: string): string | number | null {
  const value = typedValue(text);
  if (value === null) return null;
  return typeof value === 'number' && String(value) === text.replace(/\.0+$|(\.\d*[1-9])0+$/, '$1') ? value : text;
}

function workbook(rows: Rows, name: string): Uint8Array {
  const sheet = utils.aoa_to_sheet(rows.map((row) => row.map(workbookValue)));
  const allowedName = name.replace(/[\\/?*[\]:']/g, ' ').slice(0, 31);
  return new Uint8Array(write(utils.book_new(sheet, allowedName), { type: 'array', bookType: 'xlsx' }));
}

const writers: Readonly<Record<SheetExportFormat, (rows: Rows, name: string) => string | Uint8Array>> = {
  csv: (rows) => DelimitedText.write(rows, ','),
  tsv: (rows) => DelimitedText.write(rows, '\t'),
  md: markdownTable,
  xlsx: workbook,
};

/** The used part of a table of a worksheet, every row as long as the others. */
export function usedRows({ usedRow, usedCol }: SheetTab, table: Rows): Rows {
  return table.slice(0, usedRow + 1).map((row) => Array.from({ length: usedCol + 1 }, (_, col) => row[col] ?? ''));
}

/** A file of the shown values of a worksheet. */
export function exportTab(tab: SheetTab, format: SheetExportFormat): Uint8Array {
  if (!Object.hasOwn(writers, format)) throw failure(`A sheet can't be exported as ${format}`);
  const content = writers[format](usedRows(tab, tab.display), tab.name);
  return typeof content === 'string' ? new TextEncoder().encode(content) : content;
}
