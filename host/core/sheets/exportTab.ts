import { type CellObject, utils, write } from '@e965/xlsx';
import type { SheetExportFormat, SheetTab } from '../../../src/bridge/records/sheets';
import { parseNumber } from '../../../src/shared/text/writtenNumbers';
import { cellFlag, worksheetNumbers } from '../../../src/shared/worksheetNumbers';
import { failure } from '../failures';
import { DelimitedText } from './DelimitedText';

type Rows = readonly (readonly string[])[];

function markdownTable([head = [], ...body]: Rows): string {
  const escaped = (text: string) => text.replace(/[\\|]/g, '\\$&').replace(/\r\n?|\n/g, '<br>');
  return [head, head.map(() => '---'), ...body].map((row) => `| ${row.map(escaped).join(' | ')} |\n`).join('');
}

/** The format that shows a number with the decimals, thousands and currency of a text; null where a digit would be lost, as of "0012". */
function formatLike(text: string, value: number): string | null {
  const { digits = '', before = '', after = '' } = parseNumber(text) ?? {};
  const onlyDigits = (number: string) => number.replace(/\D/g, '');
  const decimals = Array.from({ length: 10 }, (_, count) => count).find(
    (count) => onlyDigits(value.toFixed(count)) === onlyDigits(digits),
  );
  if (decimals === undefined) return null;
  const whole = /\d\D\d{3}(?!\d)/.test(digits) && Math.abs(value) >= 1000 ? '#,##0' : '0';
  const quoted = (unit: string) => unit && `"${unit}"`;
  const format = `${quoted(before)}${whole}${decimals > 0 ? `.${'0'.repeat(decimals)}` : ''}${quoted(after)}`;
  return text.startsWith('(') ? `${format};(${format})` : format;
}

function workbook(tab: SheetTab): Uint8Array {
  const numberAt = worksheetNumbers(tab);
  const cells = usedRows(tab, tab.display).map((shown, row) =>
    shown.map((text, col): CellObject | null => {
      if (text === '') return null;
      const isFormula = (tab.flags[row]?.[col] ?? 0) & cellFlag.formula;
      const typed = isFormula ? text : (tab.cells[row]?.[col] ?? text);
      const v = numberAt(row, col);
      if (v !== null && String(v) === typed) return { t: 'n', v };
      const z = v === null ? null : formatLike(typed, v);
      return v === null || z === null ? { t: 's', v: text } : { t: 'n', v, z };
    }),
  );
  const allowedName = tab.name.replace(/[\\/?*[\]:']/g, ' ').slice(0, 31);
  return new Uint8Array(
    write(utils.book_new(utils.aoa_to_sheet(cells), allowedName), { type: 'array', bookType: 'xlsx' }),
  );
}

const writers: Readonly<Record<SheetExportFormat, (tab: SheetTab) => string | Uint8Array>> = {
  csv: (tab) => DelimitedText.write(usedRows(tab, tab.display), ','),
  tsv: (tab) => DelimitedText.write(usedRows(tab, tab.display), '\t'),
  md: (tab) => markdownTable(usedRows(tab, tab.display)),
  xlsx: workbook,
};

/** The used part of a table of a worksheet, every row as long as the others. */
export function usedRows({ usedRow, usedCol }: SheetTab, table: Rows): Rows {
  return table.slice(0, usedRow + 1).map((row) => Array.from({ length: usedCol + 1 }, (_, col) => row[col] ?? ''));
}

/** A file of the shown values of a worksheet. */
export function exportTab(tab: SheetTab, format: SheetExportFormat): Uint8Array {
  if (!Object.hasOwn(writers, format)) throw failure(`A sheet can't be exported as ${format}`);
  const content = writers[format](tab);
  return typeof content === 'string' ? new TextEncoder().encode(content) : content;
}
