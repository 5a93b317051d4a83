/**
 * What stands before the decimals in the language of the browser itself, which number fields go by. Where that is the
 * Arabic mark, they take it between Arabic digits only, and a point between ours.
 */
const decimalMark = new Intl.NumberFormat().format(1.5).includes(',') ? ',' : '.';

/**
 * For `beforeinput` of a number field: point and comma both begin the decimals. Chromium 156 drops the one that its own
 * language doesn't use, and "2,75" would be stored as 275.
 */
export function eitherDecimalMark(event: InputEvent): void {
  const [, whole, mark, decimals = ''] = /^([^.,]*)([.,])([^.,]*)$/.exec(event.data ?? '') ?? [];
  if (mark === undefined || mark === decimalMark) return;
  event.preventDefault();
  // Unlike a new `value`, this takes half a number, keeps the caret and can be undone.
  document.execCommand('insertText', false, whole + decimalMark + decimals);
}
