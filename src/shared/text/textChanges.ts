/**
 * Replaces the old text from `from` to `to` by `insert`. A list of changes is in order, its spans don't overlap, and all
 * its positions are those of the old text: it can be applied in one CodeMirror transaction.
 */
export interface TextChange {
  readonly from: number;
  readonly to: number;
  readonly insert: string;
}

/** The text after a list of changes. */
export function withChanges(text: string, changes: readonly TextChange[]): string {
  let [result, at] = ['', 0];
  for (const { from, to, insert } of changes) {
    result += text.slice(at, from) + insert;
    at = to;
  }
  return result + text.slice(at);
}

/** The smallest single change between two texts; null when they are equal. It never cuts an emoji in half. */
export function singleSpanChange(before: string, after: string): TextChange | null {
  if (before === after) return null;
  const shorter = Math.min(before.length, after.length);

  let prefix = 0;
  while (prefix < shorter && before.charCodeAt(prefix) === after.charCodeAt(prefix)) prefix += 1;
  if (cutsPair(before, prefix)) prefix -= 1;

  let suffix = 0;
  const longestSuffix = shorter - prefix;
  while (
    suffix < longestSuffix &&
    before.charCodeAt(before.length - 1 - suffix) === after.charCodeAt(after.length - 1 - suffix)
  ) {
    suffix += 1;
  }
  if (cutsPair(before, before.length - suffix)) suffix -= 1;

  return { from: prefix, to: before.length - suffix, insert: after.slice(prefix, after.length - suffix) };
}

/** Whether two code units are the halves of one character. */
export function isSurrogatePair(first: number, second: number): boolean {
  return first >= 0xd800 && first <= 0xdbff && second >= 0xdc00 && second <= 0xdfff;
}

/** Whether this place lies between the halves of one character. */
export function cutsPair(text: string, at: number): boolean {
  return at > 0 && at < text.length && isSurrogatePair(text.charCodeAt(at - 1), text.charCodeAt(at));
}
