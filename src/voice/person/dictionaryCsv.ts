import { csvField } from '../../shared/text/csv';
import { toast, toastError } from '../../shared/toast/toast';
import { type DictionaryEntry, dictionaryLimit, dictionaryWordMax } from './personLimits';
import { saveDictionary } from './savePerson';

type DictionaryRow = Pick<DictionaryEntry, 'word' | 'replace'>;

/** The dictionary as CSV, with a header, and no line end after the last row. */
export function dictionaryCsv(entries: readonly DictionaryRow[]): string {
  const rows = entries.map(({ word, replace }) => `${csvField(word)},${csvField(replace ?? '')}`);
  return ['word,replace', ...rows].join('\r\n');
}

/** A quoted stretch may begin in the middle of a cell; one that is never closed runs to the end. */
function csvRows(text: string): string[][] {
  const rows: string[][] = [];
  let row: string[] = [];
  let cell = '';
  for (const [token, quoted] of text.matchAll(/"((?:[^"]+|"")*)"?|\r\n?|[\n,]|[^",\r\n]+/g)) {
    if (quoted !== undefined) cell += quoted.replaceAll('""', '"');
    else if (!/^[,\r\n]/.test(token)) cell += token;
    else {
      row.push(cell);
      cell = '';
      if (token === ',') continue;
      rows.push(row);
      row = [];
    }
  }
  return cell !== '' || row.length > 0 ? [...rows, [...row, cell]] : rows;
}

/** Never ends in half of a surrogate pair. */
const cutCell = (cell = '') =>
  cell
    .trim()
    .slice(0, dictionaryWordMax)
    .replace(/[\uD800-\uDBFF]$/, '');

/** Reads a dictionary; null when the first row isn't the header. Rows without a word are left out, long cells cut. */
export function parseDictionaryCsv(text: string): DictionaryRow[] | null {
  const [header = [], ...rows] = csvRows(text.replace(/^\uFEFF/, ''));
  const [first, second] = header.map((cell) => cell.trim().toLowerCase());
  if (first !== 'word' || second !== 'replace') return null;
  return rows
    .map(([word, replace]) => ({ word: cutCell(word), replace: cutCell(replace) || null }))
    .filter(({ word }) => word !== '');
}

/** Appends the file's new words, as far as there is room, and says how it went. */
export async function mergeDictionaryCsv(file: Blob): Promise<void> {
  const text = await file.text().catch(() => null);
  const rows = text === null ? null : parseDictionaryCsv(text);
  if (!rows) {
    toastError(text === null ? "Couldn't read the file" : 'The first row must be: word,replace');
    return;
  }
  const added = new Map<string, DictionaryEntry>();
  const isSaved = await saveDictionary((entries) => {
    const known = new Set(entries.map(({ word }) => word.toLowerCase()));
    for (const row of rows) {
      if (entries.length + added.size >= dictionaryLimit) break;
      const key = row.word.toLowerCase();
      if (!known.has(key) && !added.has(key)) added.set(key, { ...row, by: 'you' });
    }
    return [...entries, ...added.values()];
  });
  if (isSaved) toast(`Added ${added.size} words`);
}

/** Lets the person pick a file, and merges it. */
export function importDictionaryCsv(): void {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: '.csv,text/csv' });
  input.addEventListener('change', () => {
    const file = input.files?.[0];
    if (file) void mergeDictionaryCsv(file);
  });
  input.click();
}

/** Offers the dictionary as a download. */
export function exportDictionaryCsv(entries: readonly DictionaryRow[]): void {
  const href = URL.createObjectURL(new Blob([dictionaryCsv(entries)], { type: 'text/csv;charset=utf-8' }));
  // Outside the document, the link is not seen by the navigation guard.
  Object.assign(document.createElement('a'), { href, download: 'orvu-dictionary.csv' }).click();
  URL.revokeObjectURL(href);
}
