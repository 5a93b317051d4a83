/** A comma that can't part thousands, or a point that does. */
const decimalComma = /(?:^|\D)0,\d|,\d{1,2}(?!\d)|,\d{4}|\.\d{3}[.,]\d/;

const numberWithComma = /^\s*[+-]?(?:\d{1,3}(?:\.\d{3})+|\d+)(?:,\d+)?\s*$/;

/** Whether any of these numbers has a comma before its decimals. */
export const hasDecimalComma = (numbers: readonly string[]): boolean => numbers.some((text) => decimalComma.test(text));

/** A number as in "1,234.50". */
const numberWithGroups = /^\s*[+-]?\d{1,3}(?:,\d{3})+(?:\.\d+)?\s*$/;

/** Reads a number as people write it; null for a text that is none, or that could be another one. */
export type ReadNumber = (text: string) => number | null;

const readComma: ReadNumber = (text) =>
  numberWithComma.test(text) ? Number(text.replaceAll('.', '').replace(',', '.')) : null;
const readGroups: ReadNumber = (text) => (numberWithGroups.test(text) ? Number(text.replaceAll(',', '')) : null);
const readNone: ReadNumber = () => null;

/** How the numbers of a column are to be read, which some of them tell for all: "1,234" alone could be 1234 and 1.234. */
export function numberReader(cells: readonly (readonly string[])[], col: number): ReadNumber {
  let hasGroups = false;
  for (const { [col]: text = '' } of cells) {
    if (numberWithComma.test(text) && decimalComma.test(text)) return readComma;
    hasGroups ||= text.includes(',') && numberWithGroups.test(text) && /,.*[.,]/.test(text);
  }
  return hasGroups ? readGroups : readNone;
}
