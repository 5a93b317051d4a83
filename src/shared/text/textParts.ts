import { commonParts } from './lineDiff';
import { splitWords } from './splitWords';

/** The lines of a text, each with the break before it. */
export const linesAfterBreaks = (text: string): string[] => text.match(/\r?\n(?:(?!\r?\n).)*/gs) ?? [];

/** The break before a line, with its indentation and the mark of its item. */
const lineStart = /^\r?\n[ \t>]*(?:(?:[-*+]|\d+[.)]|#+)[ \t]+)?/;
/** The box of a task. While a tick that was taken back still counts, it holds more than one: "[x ]". */
const box = /^\[[ xX/!?-]*\][ \t]+/;
const opener = /^[([{<"'“‘*_]+$/;
const closer = /^[)\]}>"'”’*_]+$/;

/** The beginnings of lines, boxes, blanks, words with their brackets and quotation marks, and other signs of a text. */
export function partsOf(text: string): string[] {
  return linesAfterBreaks(text).flatMap((line) => {
    const [start = ''] = lineStart.exec(line) ?? [];
    const [tick = ''] = box.exec(line.slice(start.length)) ?? [];
    const words: string[] = [];
    for (const word of splitWords(line.slice(start.length + tick.length))) {
      const last = words.at(-1) ?? ' ';
      const isOneWord = !/^\s|\s$/.test(last + word) && (opener.test(last) || closer.test(word));
      if (isOneWord) words.push(words.pop() + word);
      else words.push(word);
    }
    return [start, tick, ...words].filter(Boolean);
  });
}

/** What a part is that only leads to the next word; null for words and signs. */
export function leadKind(part = ''): 'line' | 'box' | 'blank' | null {
  if (lineStart.test(part)) return 'line';
  if (box.test(part)) return 'box';
  return /^\s+$/.test(part) ? 'blank' : null;
}

export const startsLine = (part?: string): boolean => leadKind(part) === 'line';
export const isBlank = (part?: string): boolean => leadKind(part) === 'blank';
export const isWord = (part = ''): boolean => leadKind(part) === null && /[\p{L}\p{N}]/u.test(part);

/** The parts that two texts have in common, as pairs of indices. Null when the texts differ in too many. */
export function samePartsOf(before: readonly string[], after: readonly string[]): [number, number][] | null {
  const common = commonParts(inContext(before), inContext(after));
  if (!common) return null;
  const pairs: [number, number][] = [];
  let from: readonly [number, number] = [0, 0];
  const addAlike = (to: readonly [number, number]) => {
    for (const [at, other] of alikeParts(before.slice(from[0], to[0]), after.slice(from[1], to[1])))
      pairs.push([from[0] + at, from[1] + other]);
    from = to;
  };
  for (const [next, nextAfter] of [...common, [before.length, after.length] as const]) {
    // What goes on in a line is compared with that only.
    addAlike([endOfLine(before, from[0], next), endOfLine(after, from[1], nextAfter)]);
    addAlike([next, nextAfter]);
    if (next < before.length) pairs.push([next, nextAfter]);
    from = [next + 1, nextAfter + 1];
  }
  return pairs;
}

function endOfLine(parts: readonly string[], from: number, to: number): number {
  let end = from;
  while (end < to && !startsLine(parts[end])) end++;
  return end;
}

/** Between common words: the signs at the end, and from there back all beginnings of lines and boxes. */
function alikeParts(before: readonly string[], after: readonly string[]): [number, number][] {
  const pairs: [number, number][] = [];
  let [end, other] = [before.length, after.length];
  while (end > 0 && other > 0 && before[end - 1] === after[other - 1]) pairs.push([--end, --other]);
  while (end > 0 && other-- > 0) {
    const kind = leadKind(after[other]);
    if (kind === null || kind === 'blank') continue;
    const at = before.slice(0, end).findLastIndex((part) => leadKind(part) === kind);
    if (at < 0) continue;
    pairs.push([at, other]);
    end = at;
  }
  return pairs.reverse();
}

/**
 * Blanks, line starts and signs are found everywhere: the same are only those before the same word, signs behind the same part,
 * and bars of the same column.
 */
function inContext(parts: readonly string[]): string[] {
  let column = 0;
  const places = parts.map((part, at) => {
    column = startsLine(part) ? 0 : column + Number(part === '|');
    return part === '|' ? column : parts[at - 1];
  });
  let [word, below] = ['', ''];
  return parts.reduceRight<string[]>((labels, part, at) => {
    if (isWord(part)) word = part;
    // Also that of a blank line is the first word below.
    if (startsLine(part) && !startsLine(parts[at + 1] ?? '\n')) below = word;
    labels[at] = isWord(part) ? part : `${startsLine(part) ? below : leadKind(part) ? word : places[at]} ${part}`;
    if (startsLine(part)) word = '';
    return labels;
  }, []);
}
