import type { CellEdit, SheetTab } from '../../bridge/records/sheets';
import { type GridRect, mapRect } from './cells';

export type TextRows = readonly (readonly string[])[];

/** The cells of clipboard text. Rows may differ in length, and a last line feed adds none. */
export function parseTsv(text: string): TextRows {
  const rows: string[][] = [];
  let row: string[] = [];
  let cell = '';
  let isQuoted = false;
  for (let at = 0; at < text.length; at++) {
    const character = text.charAt(at);
    if (isQuoted) {
      if (character !== '"') cell += character;
      else if (text[at + 1] === '"') cell += text.charAt(++at);
      else isQuoted = false;
    } else if (character === '"' && cell === '') isQuoted = true;
    else if (character === '\t' || character === '\n') {
      row.push(cell);
      cell = '';
      if (character === '\t') continue;
      rows.push(row);
      row = [];
    } else if (character !== '\r') cell += character;
  }
  if (cell !== '' || row.length > 0) rows.push([...row, cell]);
  return rows;
}

const quoteTsvCell = (text: string): string => (/[\t\n\r"]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text);

export const cellsToTsv = (rows: TextRows): string => rows.map((row) => row.map(quoteTsvCell).join('\t')).join('\n');

export function cellsToHtmlTable(rows: TextRows): string {
  const cell = (text: string) =>
    `<td>${text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')}</td>`;
  return `<table>${rows.map((row) => `<tr>${row.map(cell).join('')}</tr>`).join('')}</table>`;
}

/** The cells in a rectangle as they were typed, formulas as text. */
export function selectedCellTexts({ cells }: Pick<SheetTab, 'cells'>, rect: GridRect): TextRows {
  return mapRect(rect, (row, col) => cells[row]?.[col] ?? '');
}

/** The cells in a rectangle as they are shown. */
export function selectedDisplayTexts({ display }: Pick<SheetTab, 'display'>, rect: GridRect): TextRows {
  return selectedCellTexts({ cells: display }, rect);
}

/** A cell's text for a field of one line, which would drop line breaks: they stand there as their symbols. */
export const toFieldText = (text: string): string => text.replaceAll('\n', '␊').replaceAll('\r', '␍');

export const fromFieldText = (text: string): string => text.replaceAll('␊', '\n').replaceAll('␍', '\r');

export function withTexts(rows: TextRows, edits: readonly CellEdit[]): TextRows {
  const edited = [...rows];
  for (const { row, col, text } of edits) {
    while (edited.length <= row) edited.push([]);
    const texts = edited[row] ?? [];
    edited[row] = Array.from({ length: Math.max(texts.length, col + 1) }, (_, at) =>
      at === col ? text : (texts[at] ?? ''),
    );
  }
  return edited;
}

/** However many empty cells they end in. */
export function hasSameTexts(a: TextRows, b: TextRows): boolean {
  const isSameRow = (one: readonly string[] = [], two: readonly string[] = []) =>
    (one.length < two.length ? two : one).every((_, col) => (one[col] ?? '') === (two[col] ?? ''));
  return (a.length < b.length ? b : a).every((_, row) => isSameRow(a[row], b[row]));
}
