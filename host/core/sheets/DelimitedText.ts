import type { CellEdit, SheetStructuralEdit } from '../../../src/bridge/records/sheets';
import { closingQuote } from '../../../src/shared/text/csv';

interface Line {
  /** As they stand in the file, with their quotes. */
  readonly fields: string[];
  end: string;
}

const separators = [',', ';', '\t'];

/** How many lines tell the separator together: the first may be a title with a comma in it. */
const tellingLines = 20;

/** The separator that a line without quoted fields has most of. */
function lineSeparator(line: string): string | null {
  // As in "1,5;2,5", where the commas are those of decimal numbers.
  if (line.includes(';') && !/[,\t]/.test(line.replace(/(^|;) *-?[\d.]+,\d+[^,;]*(?=;|$)/g, ''))) return ';';
  const count = (separator: string) => line.split(separator).length;
  const most = separators.reduce((best, separator) => (count(separator) > count(best) ? separator : best));
  return line.includes(most) ? most : null;
}

/** The separator of most lines of a CSV file. */
function separatorOf(text: string): string {
  const lines = text
    .slice(0, 100_000)
    .replace(/"[^"]*"/g, '_')
    .trimStart()
    .split(/[\r\n]+/, tellingLines)
    .flatMap((line) => lineSeparator(line) ?? []);
  const count = (separator: string) => lines.filter((found) => found === separator).length;
  // Of two that are as frequent, the one that comes first.
  return [...new Set(lines)].reduce(
    (best, separator) => (count(separator) > count(best) ? separator : best),
    lines[0] ?? ',',
  );
}

function unquoted(field: string): string {
  const close = field[0] === '"' ? closingQuote(field, 0) : -1;
  return close < 0 ? field : field.slice(1, close).replaceAll('""', '"') + field.slice(close + 1);
}

/** A CSV or TSV file that is written back exactly as it was read, but for the cells that were changed. */
export class DelimitedText {
  /** A quote that is never closed would swallow all cells up to the next quote that somebody types. */
  hasOpenQuote = false;
  private readonly lines: Line[] = [];
  private readonly byteOrderMark: string;
  private readonly separator: string;
  private readonly isFixed: boolean;

  /** Without a `given` separator, the text tells it. */
  constructor(text: string, given?: string) {
    this.separator = given ?? separatorOf(text);
    this.isFixed = given !== undefined;
    this.byteOrderMark = text.startsWith('\uFEFF') ? '\uFEFF' : '';
    for (let at = this.byteOrderMark.length; at < text.length; ) at = this.readLine(text, at);
  }

  /** A new file of these cells. */
  static write(rows: readonly (readonly string[])[], separator: string): string {
    const file = new DelimitedText('', separator);
    return rows.map((cells, row) => `${cells.map((cell) => file.field(cell, row)).join(separator)}\n`).join('');
  }

  cells(): string[][] {
    return this.lines.map(({ fields }) => fields.map(unquoted));
  }

  text(lines: readonly Line[] = this.lines): string {
    return this.byteOrderMark + lines.map(({ fields, end }) => fields.join(this.separator) + end).join('');
  }

  set({ row, col, text }: CellEdit): void {
    const old = this.lines[row]?.fields[col] ?? '';
    if (unquoted(old) === text) return;
    while (this.lines.length <= row) this.insertLine(this.lines.length);
    const fields = this.lines[row]?.fields ?? [];
    while (fields.length < col) fields.push('');
    fields[col] = this.field(text, row, old.startsWith('"'));
  }

  /** Takes away the last lines when the last of them was just emptied: taken back, what was typed below the data leaves none. */
  dropEmptied(edits: readonly CellEdit[]): void {
    const last = this.lines.length - 1;
    if (!edits.some(({ row, text }) => row === last && text === '')) return;
    const isBlank = (line: Line | undefined) => line?.fields.every((field) => unquoted(field) === '');
    const end = this.lines.at(-1)?.end ?? '';
    while (this.lines.length > 1 && isBlank(this.lines.at(-1))) this.lines.pop();
    const present = this.lines.at(-1);
    if (present && end === '') present.end = end;
  }

  /** What lies beyond the data is empty already, so nothing is inserted or removed there. */
  restructure(edit: SheetStructuralEdit, index: number): void {
    if (edit === 'insert-row' && index < this.lines.length) this.insertLine(index);
    if (edit === 'remove-row') this.lines.splice(index, 1);
    for (const { fields } of this.lines) {
      const isBlank = fields.length === 1 && fields[0] === '';
      if (edit === 'insert-col' && index < fields.length && !isBlank) fields.splice(index, 0, '');
      if (edit === 'remove-col') fields.splice(index, 1);
    }
  }

  /**
   * With another first line, or one column left, the file could be read by another separator. Quotes prevent that, and
   * an empty cell behind a first line that has only one.
   */
  keepSeparator(): void {
    if (this.isFixed) return;
    const first = this.lines.find(({ fields }) => fields.join(this.separator).trim() !== '')?.fields ?? [];
    const isMisread = () => separatorOf(this.text(this.lines.slice(0, 1000))) !== this.separator;
    const quote = (fields: string[]) => {
      for (const [col, field] of fields.entries()) {
        if (field[0] !== '"' && /[,;\t]/.test(field)) fields[col] = this.field(field, 0, true);
      }
    };
    if (isMisread()) quote(first);
    if (isMisread()) for (const { fields } of this.lines.slice(0, tellingLines)) quote(fields);
    if (!isMisread()) return;
    if (this.lines.some(({ fields }) => fields.length > 1)) first.push('');
    else for (const { fields } of this.lines) quote(fields);
  }

  private readLine(text: string, start: number): number {
    const fields: string[] = [];
    let at = start - 1;
    do {
      const from = ++at;
      if (text[at] === '"') {
        const close = closingQuote(text, at);
        if (close < 0) this.hasOpenQuote = true;
        else at = close;
      }
      while (at < text.length && text[at] !== this.separator && text[at] !== '\n' && text[at] !== '\r') at++;
      fields.push(text.slice(from, at));
    } while (text[at] === this.separator);
    const end = text.startsWith('\r\n', at) ? '\r\n' : text.charAt(at);
    this.lines.push({ fields, end });
    return at + end.length;
  }

  /** A new line is as wide as the first and ends like it. A file without a last line end stays so. */
  private insertLine(index: number): void {
    const [first] = this.lines;
    const line = { fields: Array<string>(first?.fields.length ?? 1).fill(''), end: first?.end || '\n' };
    const before = this.lines[index - 1];
    if (before?.end === '') [before.end, line.end] = [line.end, ''];
    this.lines.splice(index, 0, line);
  }

  private field(text: string, row: number, wasQuoted = false): string {
    // In the first line, any bare separator could be taken for the file's own.
    const special = row === 0 && this.separator !== '\t' ? separators : [this.separator];
    const needsQuotes = wasQuoted || /["\r\n]/.test(text) || special.some((mark) => text.includes(mark));
    return needsQuotes ? `"${text.replaceAll('"', '""')}"` : text;
  }
}
