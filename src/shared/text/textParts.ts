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
/** As in "10:30", "2026-01-04" and "1/2". A long row of numbers is no single word. */
const signedNumber = /^.{0,20}\d[-–:/]\w*$/;

/** The beginnings of lines, boxes, blanks, words with their brackets and quotation marks, and other signs of a text. */
export function partsOf(text: string): string[] {
  return linesAfterBreaks(text).flatMap((line) => {
    const [start = ''] = lineStart.exec(line) ?? [];
    const [tick = ''] = box.exec(line.slice(start.length)) ?? [];
    const words: string[] = [];
    for (const word of splitWords(line.slice(start.length + tick.length))) {
      const last = words.at(-1) ?? ' ';
      const isOneWord =
        !/^\s|\s$/.test(last + word) && (opener.test(last) || closer.test(word) || signedNumber.test(last + word));
      if (isOneWord) words.push(words.pop() + word);
      else words.push(word);
    }
    return [start, tick, ...words].filter(Boolean);
  });
}

/**
 * Whether two texts have the same lines, of the same words, signs and boxes. Of what two have put at one place, either may come
 * first.
 */
export function haveSameParts(text: string, other: string): boolean {
  const inAnyOrder = (parts: readonly string[]) => parts.filter(Boolean).sort().join(' ');
  const wordsOf = (line: string) => inAnyOrder(partsOf(line).map((part) => part.trim()));
  const linesOf = (some: string) => inAnyOrder(linesAfterBreaks(`\n${some}`).map(wordsOf));
  return text === other || linesOf(text) === linesOf(other);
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
  const [starts, startsAfter] = [lineStartsOf(before), lineStartsOf(after)];
  const lines = commonParts(linesFrom(starts, before), linesFrom(startsAfter, after));
  if (!lines) return null;
  const pairs: [number, number][] = [];
  let [from, fromAfter] = [0, 0];
  // Neighbours may begin alike, so words are compared only between lines that have stayed as they were.
  for (const [line, lineAfter] of [...lines, [starts.length, startsAfter.length] as const]) {
    const [to, toAfter] = [starts[line] ?? before.length, startsAfter[lineAfter] ?? after.length];
    const same = samePartsBetween(before.slice(from, to), after.slice(fromAfter, toAfter));
    if (!same) return null;
    for (const [at, other] of same) pairs.push([from + at, fromAfter + other]);
    [from, fromAfter] = [to, toAfter];
  }
  return pairs;
}

const lineStartsOf = (parts: readonly string[]) => [...parts.keys()].filter((at) => startsLine(parts[at]));

const linesFrom = (starts: readonly number[], parts: readonly string[]) =>
  withNextLines(starts.map((start, line) => parts.slice(start, starts[line + 1]).join('')));

/** Whether a line has no more than the marks of an item or quote. */
const isEmptyLine = (line: string) => line.replace(lineStart, '').replace(box, '').trim() === '';

/** Labels by which lines are compared: a blank line or an empty item is the same only above the same line. */
export function withNextLines(lines: readonly string[]): string[] {
  let next = '';
  return lines.reduceRight<string[]>((labels, line, at) => {
    next = isEmptyLine(line) ? line + next : line;
    labels[at] = next;
    return labels;
  }, []);
}

type Place = readonly [at: number, other: number];

function samePartsBetween(before: readonly string[], after: readonly string[]): [number, number][] | null {
  const common = commonParts(inContext(before), inContext(after));
  if (!common) return null;
  const pairs: [number, number][] = [];
  let from: Place = [0, 0];
  const addAlike = (to: Place) => {
    for (const pair of alikeParts(before, after, from, to)) pairs.push(pair);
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

/** The place of the next beginning of a line from one on, or the end. */
export function endOfLine(parts: readonly string[], from: number, to = parts.length): number {
  let end = from;
  while (end < to && !startsLine(parts[end])) end++;
  return end;
}

/** Between common words: the signs at the end, and from there back the beginnings and boxes of the same lines. */
function alikeParts(before: readonly string[], after: readonly string[], from: Place, to: Place): [number, number][] {
  const pairs: [number, number][] = [];
  let [end, other] = to;
  while (end > from[0] && other > from[1] && before[end - 1] === after[other - 1]) pairs.push([--end, --other]);
  while (end > from[0] && other-- > from[1]) {
    const kind = leadKind(after[other]);
    if (kind === null || kind === 'blank') continue;
    const at = from[0] + before.slice(from[0], end).findLastIndex((part) => leadKind(part) === kind);
    const words = wordsFrom(before, at);
    // Below a blank line, a new item is no change of that one.
    const isOtherLine = kind === 'line' && words.length === 0 && before[at] !== after[other];
    if (at < from[0] || isOtherLine || !isSameLine(words, wordsFrom(after, other))) continue;
    pairs.push([at, other]);
    end = at;
  }
  return pairs.reverse();
}

const wordsFrom = (parts: readonly string[], lead: number) =>
  parts.slice(lead, endOfLine(parts, lead + 1)).filter(isWord);

/** Whether a line still has one of its words, or most of its letters. Else another stands there, which gets no tick. */
function isSameLine(words: readonly string[], wordsNow: readonly string[]): boolean {
  const kept = (parts: readonly string[], partsNow: readonly string[]) => commonParts(parts, partsNow)?.length ?? 0;
  if (words.length === 0 || kept(words, wordsNow) > 0) return true;
  const [letters, lettersNow] = [[...words.join('')], [...wordsNow.join('')]];
  return 3 * kept(letters, lettersNow) >= letters.length + lettersNow.length;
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
    const isLast = startsLine(parts[at + 1] ?? '\n');
    if (startsLine(part) && !isLast) below = word;
    let place = places[at];
    if (leadKind(part) && !isLast) place = word;
    // The line of the first word below a blank one begins with a break, too.
    if (isLast && startsLine(part) && part.trim() === '') place = `above ${below}`;
    labels[at] = isWord(part) ? part : `${place} ${part}`;
    if (startsLine(part)) word = '';
    return labels;
  }, []);
}
