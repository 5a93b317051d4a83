import { withPlainDigits } from '../text/plainDigits';

/** What stands before the decimals in the language of the browser itself, which number fields go by between our digits. */
const decimalMark = new Intl.NumberFormat(undefined, { numberingSystem: 'latn' }).format(1.5).charAt(1);

/**
 * For `beforeinput` of a number field: digits of every script count, and point and comma both begin the decimals. Chromium
 * 156 drops what its own language doesn't use, and "2,75" would be stored as 275.
 */
export function numbersOfEveryKeyboard(event: InputEvent): void {
  const typed = event.data ?? '';
  const plain = withPlainDigits(typed).replace(/^([^.,]*)[.,]([^.,]*)$/, `$1${decimalMark}$2`);
  if (plain === typed) return;
  event.preventDefault();
  // Unlike a new `value`, this takes half a number, keeps the caret and can be undone.
  document.execCommand('insertText', false, plain);
}
