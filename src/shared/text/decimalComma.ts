/** A comma that can't part thousands, or a point that does. */
const decimalComma = /(?:^|\D)0,\d|,\d{1,2}(?!\d)|,\d{4}|\.\d{3}[.,]\d/;

const numberWithComma = /^\s*[+-]?(?:\d{1,3}(?:\.\d{3})+|\d+)(?:,\d+)?\s*$/;

/** Whether any of these numbers has a comma before its decimals. */
export const hasDecimalComma = (numbers: readonly string[]): boolean => numbers.some((text) => decimalComma.test(text));

/** Whether the numbers of a column are written with decimal commas. Its other texts don't count. */
export function isCommaColumn(cells: readonly (readonly string[])[], col: number): boolean {
  return cells.some(({ [col]: text = '' }) => numberWithComma.test(text) && decimalComma.test(text));
}

/** 1234.5 for "1.234,5", which is a number only in such a column. */
export function commaNumberIn(text: string): number | null {
  return numberWithComma.test(text) ? Number(text.replaceAll('.', '').replace(',', '.')) : null;
}
