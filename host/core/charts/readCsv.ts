import { closingQuote } from '../../../src/shared/text/csv';

/** Hands over the cells of a file, row by row, without its blank lines. The first line tells what parts the cells. */
export function readCsv(text: string, take: (cells: readonly string[]) => void): void {
  let at = text.startsWith('\uFEFF') ? 1 : 0;
  const separator = separatorOf(text.slice(at, at + 10_000));
  let cells: string[] = [];
  while (at < text.length) {
    let cell = '';
    if (text[at] === '"') {
      const quote = closingQuote(text, at);
      // A cell that is never closed goes on to the end.
      const close = quote < 0 ? text.length : quote;
      cell = text.slice(at + 1, close).replaceAll('""', '"');
      at = close + 1;
    }
    let end = at;
    while (end < text.length && text[end] !== separator && text[end] !== '\n' && text[end] !== '\r') end += 1;
    cells.push(cell + text.slice(at, end));
    at = end + 1;
    if (text[end] === separator && at < text.length) continue;
    if (text[end] === '\r' && text[at] === '\n') at += 1;
    if (cells.length > 1 || cells[0] !== '') take(cells);
    cells = [];
  }
}

function separatorOf(text: string): string {
  const [firstLine = ''] = text.split(/[\r\n]/, 1);
  const count = (separator: string) => firstLine.split(separator).length;
  return [',', ';', '\t'].reduce((best, separator) => (count(separator) > count(best) ? separator : best));
}
