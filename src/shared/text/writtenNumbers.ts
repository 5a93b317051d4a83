import { memoize } from '../memoize';
import { withPlainDigits } from './plainDigits';

/** A number as people and banks write it, such as "-€ 1.200,50" or "81 kg". */
export interface WrittenNumber {
  readonly isNegative: boolean;
  /** What stands before and after it, such as "€" or " kWh". */
  readonly before: string;
  readonly after: string;
  readonly digits: string;
  readonly exponent: string;
}

type DecimalMark = '.' | ',';

const money =
  '[A-Z]{0,3}\\p{Sc}|(?:AUD|BRL|CAD|CHF|CNY|CZK|DKK|EUR|GBP|HUF|INR|JPY|KRW|MXN|NOK|NZD|PLN|SEK|TRY|USD|ZAR|kr|Fr|Rs|Rp)\\.?';
const minus = '[-\u2212\u2013]';
const noCents = '[-\u2013\u2014]{1,2}';

/** Telephones and computers have numbers in groups of three, too. */
const notAnAmount = '\\+\\d+\\s[\\d\\s]*$|\\d{3}\\s\\d{3}\\s\\d{3}$|\\d+(?:\\.\\d{3}){3}$';

const writtenNumber = new RegExp(
  [
    `^(?!${notAnAmount})(?<sign>(?:${minus}|\\+)?)\\s?(?<before>${money}|[A-Z]{3}(?=\\s)|)\\s?(?<innerSign>(?:${minus}|\\+)?)`,
    '(?<digits>',
    [
      `[1-9]\\d{0,2}(?<gap>[\\s.,'’])\\d{3}(?:\\k<gap>\\d{3})*(?:(?!\\k<gap>)[.,](?:\\d+|${noCents}))?`,
      // In India only the last three digits stand together.
      '[1-9]\\d?(?:,\\d\\d)+,\\d{3}(?:\\.\\d+)?',
      `\\d+(?:[.,](?:${noCents}|\\d*))?`,
      '[.,]\\d+',
    ].join('|'),
    `)(?<exponent>[eE][-+]?\\d{1,3}|)(?<lateSign>${minus}?)(?<after>\\s?[\\p{L}\\p{Sc}%‰°][^\\d\\p{Cc}]{0,15}|)$`,
  ].join(''),
  'u',
);

/** The parts of a text that is a number with or without a unit, else null. */
export function parseNumber(text: string): WrittenNumber | null {
  const plain = withPlainDigits(text).trim();
  // Accountants put what is below zero into brackets.
  const groups = writtenNumber.exec(plain.replace(/^\((.*)\)$/, '-$1'))?.groups;
  if (!groups) return null;
  const { sign, innerSign, lateSign, before = '', after = '', digits = '', exponent = '' } = groups;
  return { isNegative: /[^+]/.test(`${sign}${innerSign}${lateSign}`), before, after, digits, exponent };
}

/** Whether it can be an amount of money, or a number alone. */
function isAmount({ before, after }: WrittenNumber): boolean {
  const unit = before + after.trim();
  return unit === '' || amountUnit.test(unit);
}

/** Whether it is a number alone or an amount of money, also where its mark could be read in two ways, as in "€ 1.200". */
export function isWrittenAmount(text: string): boolean {
  const written = parseNumber(text);
  return written !== null && isAmount(written);
}

/** Whether it is an amount of money with its currency. */
export function hasCurrency(text: string): boolean {
  const written = parseNumber(text);
  return written !== null && isAmount(written) && written.before + written.after !== '';
}

const amountUnit = new RegExp(`^(?:${money}|zł|Kč|Ft|lei|円|元|원)$`, 'u');

/** Alone, "1.234" could be 1234 as well. */
const couldPartThousands = /^[1-9]\d{0,2}[.,]\d{3}$/;

/** What a number itself tells of the mark before its decimals. */
function ownMark({ digits }: WrittenNumber): DecimalMark | null {
  const marks = digits.match(/[.,]/g) ?? [];
  const last = marks.at(-1) === ',' ? ',' : '.';
  if (marks.length === 0 || couldPartThousands.test(digits)) return null;
  return marks.length > 1 && marks.every((mark) => mark === last) ? (last === '.' ? ',' : '.') : last;
}

/** The mark that most of the numbers tell of which tell one; null where none does. */
export function decimalMark(texts: readonly string[]): DecimalMark | null {
  let [points, commas] = [0, 0];
  for (const text of texts) {
    const written = /[.,٫]/.test(text) ? parseNumber(text) : null;
    const mark = written && ownMark(written);
    if (mark === '.') points++;
    else if (mark === ',') commas++;
  }
  return commas > points ? ',' : points > 0 ? '.' : null;
}

/**
 * The mark where no number tells one: "1.200" beside "300" has thousands. Decimals would not end in a needless zero, or
 * the other number would have some, too.
 */
function markByRoundNumbers(texts: readonly string[]): DecimalMark | null {
  const numbers = texts.flatMap((text) => parseNumber(text)?.digits ?? []);
  const hasSmall = numbers.some((digits) => /^[1-9]\d{0,2}$/.test(digits));
  // But for years, which may head a column.
  const hasLarge = numbers.some((digits) => /^(?!(?:19|20)\d\d$)\d{4,}$/.test(digits));
  const round = numbers.filter((digits) => couldPartThousands.test(digits) && digits.endsWith('0'));
  const marks = new Set(round.map((digits): DecimalMark => (digits.includes(',') ? '.' : ',')));
  const [mark = null] = marks;
  return hasSmall && !hasLarge && marks.size === 1 ? mark : null;
}

/** Amounts as only those write them who put a comma before decimals. "€ 1.512" and "1,512 kr" could be meant either way. */
const withDecimalComma = /€$|^(?:kr\.?|R\$|Rp\.?)\d+\.|\.\d+\s?kr\.?$/;
const withDecimalPoint = /^[$£¥￥₩₹]|[円元원]$/;

/** The mark that a currency and its place tell: "1.512 €" is written as on the Continent, and "$1,512" as in English. */
function markByCurrency(texts: readonly string[]): DecimalMark | null {
  const numbers = texts.flatMap((text) => parseNumber(text) ?? []);
  const amounts = numbers.map(({ before, digits, after }) => before + digits + after);
  if (amounts.some((amount) => withDecimalComma.test(amount))) return ',';
  // Pesos end in a zero, and the price of fuel doesn't: "$8.490", but "$3.459".
  if (amounts.length > 0 && amounts.every((amount) => /^\$(?:0|\d+\.\d\d0)$/.test(amount))) return ',';
  return amounts.some((amount) => withDecimalPoint.test(amount)) ? '.' : null;
}

/** Money has thousands rather than three decimals, but for fuel: "€ 1.759" has no "€ 389" or "€ 12.995" beside it. */
function markByMoney(texts: readonly string[]): DecimalMark | null {
  const amounts = texts.filter(hasCurrency).flatMap((text) => parseNumber(text)?.digits ?? []);
  const parted = amounts.find((digits) => couldPartThousands.test(digits));
  if (!parted || amounts.every((digits) => /^(?:\d\D|0$)/.test(digits))) return null;
  return parted.includes(',') ? '.' : ',';
}

/** The mark in a column of money of which no number tells it by itself. */
export function likelyMark(texts: readonly string[]): DecimalMark | null {
  return markByRoundNumbers(texts) ?? markByCurrency(texts) ?? markByMoney(texts);
}

/** The value of a written number; null where its comma could also part thousands, and `otherMark` doesn't tell. */
export function amountOf(written: WrittenNumber, otherMark: () => DecimalMark | null): number | null {
  const { digits, exponent, isNegative } = written;
  const decimal = couldPartThousands.test(digits) ? otherMark() : ownMark(written);
  if (decimal === null && digits.includes(',')) return null;
  const size = Number(digits.replace(/\D/g, (sign) => (sign === (decimal ?? '.') ? '.' : '')) + exponent);
  return isNegative ? -size : size;
}

/** The value of an amount that stands alone; null where its mark could also part thousands, as in "€ 1.200". */
export function amountAlone(text: string): number | null {
  const written = parseNumber(text);
  const mark = markByCurrency([text]);
  const isClear = written && isAmount(written) && (mark !== null || !couldPartThousands.test(written.digits));
  return isClear ? amountOf(written, () => mark) : null;
}

/** Reads the text of a cell in a column as a number; null for a text that is none, or that could be another one. */
export type ReadNumber = (text: string, col: number) => number | null;

/**
 * Reads the numbers of a table. One that doesn't tell how it is written goes by its column, and that by the other
 * columns. `isNumber` says which cells count for that.
 */
export function numberReader(
  cells: readonly (readonly string[])[],
  isNumber = (_row: number, _col: number): boolean => true,
): ReadNumber {
  const textsOf = (col: number) => cells.map((texts, row) => (isNumber(row, col) ? (texts[col] ?? '') : ''));
  // There can be millions of cells.
  const columnMark = memoize((col: number) => decimalMark(textsOf(col)));
  const columnLikelyMark = memoize((col: number) => likelyMark(textsOf(col)));
  const commonMark = memoize((_: number) => {
    const width = cells.reduce((most, { length }) => Math.max(most, length), 0);
    const marks = new Set(Array.from({ length: width }, (_, col) => columnMark(col)).filter((mark) => mark !== null));
    const [mark = null] = marks;
    return marks.size === 1 ? mark : null;
  });
  return (text, col) => {
    // Most are plain.
    if (/^-?\d+(?:\.\d\d?)?$/.test(text)) return Number(text);
    const written = /\p{Nd}/u.test(text) ? parseNumber(text) : null;
    const value =
      written && isAmount(written)
        ? amountOf(written, () => columnMark(col) ?? commonMark(0) ?? columnLikelyMark(col))
        : null;
    return Number.isFinite(value) ? value : null;
  };
}

/** A computed number without what binary fractions have added or lost in its last digits. */
export function withoutNoise(number: number): number {
  const short = Number(number.toPrecision(12));
  return Math.abs(number - short) <= Math.abs(number) * 5e-14 ? short : Number(number.toPrecision(15));
}

/** Rounds a summary for reading: a sum keeps all of its digits, while an average that never ends is rounded. */
export function readableNumber(number: number): number {
  const exact = withoutNoise(number);
  if (exact === Number(number.toPrecision(12))) return exact;
  return Number(Math.abs(number) < 1 ? number.toPrecision(3) : number.toFixed(2));
}

/** The finite number that a text is as it stands, else null. */
export function numberIn(text = ''): number | null {
  return text.trim() !== '' && Number.isFinite(Number(text)) ? Number(text) : null;
}
