import { withPlainDigits } from '../text/plainDigits';

/** A number in the language of the browser itself, which number fields go by between our digits. */
const sample = new Intl.NumberFormat(undefined, { numberingSystem: 'latn' }).format(-1.5);
const decimalMark = sample.slice(-2, -1);

/** Swedish, for one, has "−149,50": there Chromium 156 and WebKit take "-149,50" for no number. */
const minusSign = sample.startsWith('\u2212') ? '\u2212' : '-';

/** Marks that part thousands: those before another one, and all of a kind that comes twice. */
const thousandsMarks = /[.,](?=.*[.,])|(?<=\..*)\.|(?<=,.*),/g;

/** What was typed last, with its own marks: a field tells each of them as a point. */
let lastTyped = '';

/**
 * For `beforeinput` of a number field: digits of every script count, and point and comma both begin the decimals, until a
 * second one shows that the first has parted thousands. Chromium 156 drops what its own language doesn't use, and "2,75"
 * would be stored as 275.
 */
export function numbersOfEveryKeyboard(event: InputEvent): void {
  const field = event.target as HTMLInputElement;
  const typed = event.data ?? '';
  const sign = withPlainDigits(typed);
  const before = lastTyped;
  // A stored 1.234 is left as it is: only who has just typed its point may have meant thousands.
  const isSecondMark =
    /^[.,]$/.test(sign) &&
    // Number fields tell nothing of their own selection.
    !String(document.getSelection()) &&
    /^-?[1-9]\d{0,2}\.\d{3}$/.test(field.value) &&
    field.value.slice(-4) === before.slice(-4).replace(',', '.');
  const text = isSecondMark ? field.value.slice(0, -4) + before.slice(-4) + sign : sign;
  const plain = text
    .replace(thousandsMarks, '')
    .replace(/[.,]/, decimalMark)
    // After "1e", which is no number yet, it is plain in every language.
    .replace(/^[-\u2212\u2013]/, field.validity.badInput ? '-' : minusSign);
  // What an input method is composing can't be replaced, only doubled.
  if (plain !== typed && event.cancelable) {
    event.preventDefault();
    if (isSecondMark) field.select();
    // Unlike a new `value`, this takes half a number, keeps the caret and can be undone.
    document.execCommand('insertText', false, plain);
  }
  // Last, since WebKit tells of the inserted text as if it had been typed, too.
  lastTyped = event.data === null ? before.slice(0, -1) : (before + sign).slice(-20);
}
