const letter = /\p{L}/u;
const letterNumberOrMark = /[\p{L}\p{N}\p{M}]/u;

/** Whether a tag may begin with the code point, right after its "#": a letter of any script or "_". */
export function isTagStartChar(code: number): boolean {
  if (code > 127) return letter.test(String.fromCodePoint(code));
  return isAsciiLetter(code) || code === 95;
}

/** Whether a tag may go on with the code point: letters, digits and marks of any script, "-", "_" and "/". */
export function isTagChar(code: number): boolean {
  if (code > 127) return letterNumberOrMark.test(String.fromCodePoint(code));
  return isBlockIdChar(code) || code === 95 || code === 47;
}

/** Whether a block id may hold the character: ASCII letters, digits and "-". */
export function isBlockIdChar(code: number): boolean {
  return isAsciiLetter(code) || (code >= 48 && code <= 57) || code === 45;
}

function isAsciiLetter(code: number): boolean {
  const lowerCase = code | 32;
  return lowerCase >= 97 && lowerCase <= 122;
}

/**
 * Text as the inline rules see it. `char` gives -1 outside the text. Positions start at `offset`, which is where the
 * text stands in its document; `end` is the position after the last character.
 */
export interface InlineText {
  readonly offset: number;
  readonly end: number;
  char(position: number): number;
}

/** The code point at the position. Half of a pair whose other half is missing is given as it is. */
export function codePointAt(text: InlineText, position: number): number {
  const high = text.char(position);
  if (high < 0xd800 || high > 0xdbff || position + 1 >= text.end) return high;
  const low = text.char(position + 1);
  if (low < 0xdc00 || low > 0xdfff) return high;
  return (high - 0xd800) * 1024 + (low - 0xdc00) + 0x10000;
}

/** Whether a tag may stand here: at the start of the text or after a blank. */
export function tagBoundaryBefore(text: InlineText, position: number): boolean {
  if (position <= text.offset) return true;
  const before = text.char(position - 1);
  return before === 32 || before === 9 || before === 10 || before === 13;
}
