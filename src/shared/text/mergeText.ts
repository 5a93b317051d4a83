import { commonParts } from './lineDiff';
import {
  endOfLine,
  isBlank,
  isWord,
  leadKind,
  linesAfterBreaks,
  partsOf,
  samePartsOf,
  startsLine,
  withNextLines,
} from './textParts';

type Merge = (base: string, mine: string, theirs: string) => string | null;

/**
 * Joins two texts that have grown from one: what either side has put or deleted counts, and what both have put at one place
 * stands once. Null when they have put something else in the place of the same words.
 */
export const mergeText: Merge = whereBothChanged((...texts) => mergeBetweenLines(mergeWords, ...texts));

/** Merges what stands between the lines that are the same in all three texts. */
export function mergeBetweenLines(merge: Merge, base: string, mine: string, theirs: string): string | null {
  // With a break before the first one, too, all lines are alike.
  const lineBreak = (base + mine).includes('\r\n') ? '\r\n' : '\n';
  // Who writes in the empty last line uses up the break before it.
  const isUsedUp = (text: string) => base.endsWith('\n') && !/^$|\n$/.test(text);
  const [lines = [], own = [], others = []] = [base, mine, theirs].map((text) =>
    linesAfterBreaks(lineBreak + text + (isUsedUp(text) ? lineBreak : '')),
  );
  const inPlace = withNextLines(lines);
  const [kept, keptByOthers] = [own, others].map((side) => commonParts(inPlace, withNextLines(side)));
  if (!kept || !keptByOthers) return null;
  const othersPlaces = new Map(keptByOthers);
  let merged = '';
  let from: readonly [number, number, number] = [0, 0, 0];
  for (const [at, ownAt] of [...kept, [lines.length, own.length] as const]) {
    const othersAt = at === lines.length ? others.length : othersPlaces.get(at);
    if (othersAt === undefined) continue;
    const between = merge(
      lines.slice(from[0], at).join(''),
      own.slice(from[1], ownAt).join(''),
      others.slice(from[2], othersAt).join(''),
    );
    if (between === null) return null;
    merged += between + (lines[at] ?? '');
    from = [at + 1, ownAt + 1, othersAt + 1];
  }
  const text = merged.replace(/^\r?\n/, '');
  return [mine, theirs].some(isUsedUp) ? text.replace(/\r?\n$/, '') : text;
}

function whereBothChanged(merge: Merge): Merge {
  return (base, mine, theirs) => {
    if (theirs === base || theirs === mine) return mine;
    return mine === base ? theirs : merge(base, mine, theirs);
  };
}

/** What one side has made of the old text's parts. */
interface Version {
  /** Each part as it stands now. For those of a run that has gone: what stands in its place, the same array as in `put`. */
  readonly now: (string | readonly string[])[];
  /** What is new before each part, and behind the last one. */
  readonly put: (readonly string[])[];
}

/**
 * A text that has all changes of the other one stays as it is. Only a blank may be missing, behind which the other one's writer
 * is about to go on.
 */
const mergeWords: Merge = whereBothChanged((base, mine, theirs) => {
  const parts = partsOf(base);
  const [own, others] = [versionOf(parts, mine), versionOf(parts, theirs)];
  if (!own || !others) return null;
  let whole: string | null = null;
  if (areAmong(own, others, parts)) whole = theirs;
  if (areAmong(others, own, parts)) whole = mine;
  const merged = mergeVersions(parts, own, others);
  return whole === null || (merged !== null && hasMoreBlanks(merged, whole)) ? merged : whole;
});

/** Whether a text is another one with more blanks. */
function hasMoreBlanks(text: string, other: string): boolean {
  const [letters, otherLetters] = [text, other].map((one) => one.replace(/[^\S\n]/g, ''));
  return text.length > other.length && letters === otherLetters;
}

/** Both sides' changes are applied to the same parts, so whatever lies apart comes out exactly as either side wrote it. */
function mergeVersions(parts: readonly string[], own: Version, others: Version): string | null {
  keepWhereOthersWrote(parts, own, others);
  keepWhereOthersWrote(parts, others, own);
  const merged: string[] = [];
  for (let at = 0; at <= parts.length; at++) {
    const put = joined(parts, own, others, at);
    if (!put) return null;
    merged.push(...put);
    const [now, othersNow] = [own.now[at], others.now[at]];
    if (typeof now === 'string' && typeof othersNow === 'string') merged.push(now === parts[at] ? othersNow : now);
  }
  return written(merged);
}

function versionOf(parts: readonly string[], text: string): Version | null {
  const changed = partsOf(text);
  const same = samePartsOf(parts, changed);
  if (!same) return null;
  const version: Version = { now: [], put: Array.from({ length: parts.length + 1 }, () => []) };
  let changedAt = 0;
  for (const [next, changedNext] of [...same, [parts.length, changed.length] as const]) {
    const at = version.now.length;
    const fresh = changed.slice(changedAt, changedNext);
    // What takes the place of words stays in their line. New lines stand below it, in the place of those that have gone.
    const below = endOfLine(parts, at, next);
    const isInLine = !parts.slice(at, below).every(isBlank);
    const words = isInLine ? fresh.slice(0, firstOf(fresh, startsLine)) : fresh;
    version.put[below] = fresh.slice(words.length);
    version.put[at] = words;
    while (version.now.length < next) version.now.push(version.put[version.now.length < below ? at : below] ?? []);
    if (next < parts.length) version.now.push(changed[changedNext] ?? '');
    changedAt = changedNext + 1;
  }
  return version;
}

const isGone = (now: Version['now'][number] = '') => typeof now !== 'string';
/** Whether something was put there that does more than lead to the next word. */
const hasWords = (now: Version['now'][number] = '') => typeof now !== 'string' && now.some((part) => !leadKind(part));

/** Whether one side's changes are all among those of the other one, which they have reached already. */
function areAmong(changes: Version, others: Version, parts: readonly string[]): boolean {
  const wanted = newParts(changes, parts);
  let found = 0;
  for (const part of newParts(others, parts)) found += Number(part === wanted[found]);
  const isSame = (at: number) => changes.now[at] === others.now[at] || isGone(others.now[at]);
  return found === wanted.length && parts.every((part, at) => changes.now[at] === part || isSame(at));
}

/** All but blanks, each behind the number of old words before it. */
function newParts({ put }: Version, parts: readonly string[]): string[] {
  let count = 0;
  return put.flatMap((words, at) => {
    count += Number(isWord(parts[at - 1]));
    return words.filter((part) => !isBlank(part)).map((part) => `${count} ${part}`);
  });
}

/** Brings back what one side has removed around new words of the other one. */
function keepWhereOthersWrote(parts: readonly string[], { now, put }: Version, others: Version): void {
  const wasGone = now.map(isGone);
  const keep = (from: number, to: number) => now.splice(from, to - from, ...parts.slice(from, to));
  // A whole line where they have written in it, with the blank lines above.
  for (let [start, end] = [0, 0]; start < parts.length; start = end) {
    do end++;
    while (end < parts.length && !startsLine(parts[end]));
    const putInLine = others.put.slice(start + 1, end + 1).filter((words) => !startsLine(words[0]));
    if (!putInLine.some(hasWords) || !wasGone.slice(start, end).every(Boolean)) continue;
    let from = start;
    while (wasGone[from - 1] && startsLine(parts[from - 1])) from--;
    keep(from, end);
  }
  // What leads to the next word, where they have written before it.
  let isWritten = false;
  for (const at of parts.keys()) {
    if (wasGone[at]) {
      isWritten ||= hasWords(others.put[at]) || !isGone(now[at]);
      continue;
    }
    let from = at;
    while (isWritten && wasGone[from - 1] && leadKind(parts[from - 1]) && !isGone(others.now[from - 1])) from--;
    keep(from, at);
    if (from < at && put[from]?.every(isBlank)) put[from] = [];
    isWritten = false;
  }
}

/** What both have put at one place: once where it is the same, else side by side. Null for words replaced in two ways. */
function joined(parts: readonly string[], own: Version, others: Version, at: number): readonly string[] | null {
  const [now, othersNow] = [own.now[at], others.now[at]];
  const [put = [], othersPut = []] = [own.put[at], others.put[at]];
  const isReplaced = hasWords(now) && hasWords(othersNow);
  // Two runs that overlap but begin at different words.
  if (isReplaced && (now === put) !== (othersNow === othersPut)) return null;
  if (put.length === 0 || othersPut.length === 0) return [...put, ...othersPut];
  if (isGone(now) && isGone(othersNow) && !startsLine(parts[at])) {
    // Where one has only pressed Enter, the other one's words follow in the new line.
    const [leads, words] = hasWords(put) ? [othersPut, put] : [put, othersPut];
    if (!hasWords(leads) && leadKind(words[0]))
      return [...leads, ...words.slice(firstOf(words, (part) => !leadKind(part)))];
  }
  // What is new stands before what takes the place of an old word.
  const [first, second] = isGone(now) ? [othersPut, put] : [put, othersPut];
  const [[words, lines], [moreWords, moreLines]] = [inLineAndBelow(first), inLineAndBelow(second)];
  const once = onceOf(words, moreWords);
  if (isReplaced && !once) return null;
  return [
    ...(once ?? [...words, ...lineIfEmpty(parts, at), ...moreWords]),
    ...joinedLines(tickedLike(moreLines, lines), tickedLike(lines, moreLines)),
  ];
}

/** A new task that one of them has ticked already is still the same. */
function tickedLike(others: readonly string[], lines: readonly string[]): readonly string[] {
  const open = (line: string) => line.replace(/^([\s>]*(?:[-*+]|\d+[.)]) \[)[^\]](?=\] )/, '$1 ');
  const same = new Map(commonParts(lines.map(open), others.map(open)));
  return lines.map((line, at) => (line === open(line) && others[same.get(at) ?? -1]) || line);
}

/** The beginning of the line that stands empty before a place: what two write there goes into lines of their own. */
function lineIfEmpty(parts: readonly string[], at: number): readonly string[] {
  const start = parts.findLastIndex((part, place) => place < at && leadKind(part) !== 'box');
  return startsLine(parts[start]) && (at === parts.length || startsLine(parts[at])) ? parts.slice(start, at) : [];
}

/** What goes on in the line, and the new lines below it. */
function inLineAndBelow(put: readonly string[]): [string[], string[]] {
  const end = firstOf(put, startsLine);
  return [put.slice(0, end), linesAfterBreaks(put.slice(end).join(''))];
}

function firstOf(put: readonly string[], isIt: (part: string) => boolean): number {
  const first = put.findIndex(isIt);
  return first < 0 ? put.length : first;
}

/** One text for two of which one has all words of the other, each as far as either side has typed it. */
function onceOf(one: readonly string[], other: readonly string[]): string[] | null {
  const [long, short] = one.length >= other.length ? [one, other] : [other, one];
  const left = short.filter((part) => part.trim() !== '');
  const merged = long.map((part) => {
    const [wanted] = left;
    if (!wanted || part.trim() === '' || !(part.startsWith(wanted) || wanted.startsWith(part))) return part;
    left.shift();
    return wanted.length > part.length ? wanted : part;
  });
  return left.length === 0 ? merged : null;
}

/** New lines of each side stay together. Those with which both begin, or end, stand once. */
function joinedLines(lines: readonly string[], others: readonly string[]): readonly string[] {
  // What goes right on with the text above comes before a new paragraph, and blank lines alone come last.
  const [blanks = 0, othersBlanks = 0] = [lines, others].map(blankLinesBefore);
  if (othersBlanks < blanks) return joinedLines(others, lines);
  const isBesideBlanks = Number.isFinite(blanks) && !Number.isFinite(othersBlanks);
  const once = isBesideBlanks ? null : onceOf(lines, others);
  if (once) return once;
  const shorter = Math.min(lines.length, others.length);
  let [start, end] = [0, 0];
  while (start < shorter && lines[start] === others[start]) start++;
  while (end < shorter - start && lines.at(-end - 1) === others.at(-end - 1)) end++;
  // A blank line alone, or the end of a code block, tells nothing.
  while (start > 0 && lines[start - 1]?.trim() === '') start--;
  while (end > 0 && start === 0 && !hasLetters(lines.at(-end))) end--;
  return [...lines.slice(0, lines.length - end), ...others.slice(start)];
}

function blankLinesBefore(lines: readonly string[]): number {
  const first = lines.findIndex((line) => line.trim() !== '');
  return first < 0 ? Number.POSITIVE_INFINITY : first;
}

const hasLetters = (line = '') => /[\p{L}\p{N}]/u.test(line);

/** Where something has gone in between, blanks may meet, and words that would read as one. */
function written(parts: readonly string[]): string {
  let [text, last] = ['', ''];
  for (const part of parts) {
    if (isBlank(part) && /\s$/.test(last)) continue;
    if (twoLetters.test(last.slice(-1) + part.slice(0, 1))) text += ' ';
    text += part;
    last = part;
  }
  return text;
}

/** Scripts without blanks have no upper and lower case. */
const twoLetters = /[\p{Lu}\p{Ll}\p{Nd}]{2}/u;
