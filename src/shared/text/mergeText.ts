import { commonParts, splitLinesKeepingBreaks } from './lineDiff';
import { splitWords } from './splitWords';

type Merge = (base: string, mine: string, theirs: string) => string | null;

/**
 * Joins two texts that have grown from one: what either side has put or deleted counts, and what both have put at one place
 * stands once. Null when they have put something else in the place of the same words.
 */
export const mergeText: Merge = unlessAlike((base, mine, theirs) => {
  const [lines, own, others] = [base, mine, theirs].map(splitLinesKeepingBreaks) as [string[], string[], string[]];
  const [kept, keptByOthers] = [commonParts(lines, own), commonParts(lines, others)];
  if (!kept || !keptByOthers) return null;
  const places = new Map(keptByOthers);
  let merged = '';
  let from: readonly [number, number, number] = [0, 0, 0];
  for (const [at, ownAt] of [...kept, [lines.length, own.length] as const]) {
    const othersAt = at === lines.length ? others.length : places.get(at);
    if (othersAt === undefined) continue;
    const part = mergeWords(
      lines.slice(from[0], at).join(''),
      own.slice(from[1], ownAt).join(''),
      others.slice(from[2], othersAt).join(''),
    );
    if (part === null) return null;
    merged += part + (lines[at] ?? '');
    from = [at + 1, ownAt + 1, othersAt + 1];
  }
  return merged;
});

function unlessAlike(merge: Merge): Merge {
  return (base, mine, theirs) => {
    if (theirs === base || theirs === mine) return mine;
    return mine === base ? theirs : merge(base, mine, theirs);
  };
}

interface Word {
  word: string;
  /** Which word of its text it is. */
  readonly place: number;
  /** Blanks and line breaks before it. A line break goes before each text, and behind it, so that all lines are alike. */
  readonly gap: string;
  /** Of a heading, list item or task, before its first word: "- [ ] eggs" is still there once it is ticked. */
  readonly mark: string;
  /** What stands before the next word. */
  nextGap: string;
}

/** A word of the merged text, as each side has it. */
interface Merged {
  readonly base?: Word | undefined;
  readonly mine?: Word | undefined;
  readonly theirs?: Word | undefined;
}

const mergeWords: Merge = unlessAlike((base, mine, theirs) => {
  const words = wordsOf(base);
  const [own, others] = [changesOf(words, wordsOf(mine)), changesOf(words, wordsOf(theirs))];
  if (!own || !others) return null;
  const merged: Merged[] = [];
  // What has been put since the last word that both have kept.
  let [put, putByOthers]: [Merged[], Merged[]] = [[], []];
  let inOrder: Merged[] = [];
  let [isOnePlace, isReplaced] = [false, false];
  for (const [at, word] of words.entries()) {
    const here = (own.put[at] ?? []).map((mine): Merged => ({ mine }));
    const othersHere = (others.put[at] ?? []).map((theirs): Merged => ({ theirs }));
    put.push(...here);
    putByOthers.push(...othersHere);
    inOrder.push(
      ...(startsLine(here) && !startsLine(othersHere) ? [...othersHere, ...here] : [...here, ...othersHere]),
    );
    isOnePlace ||= here.length > 0 && othersHere.length > 0;
    const [mine, theirs] = [own.kept[at], others.kept[at]];
    isReplaced ||= !mine && !theirs;
    if (!mine || !theirs) continue;
    const once = isOnePlace ? joined(put, putByOthers) : inOrder;
    const isApart = once.length === inOrder.length;
    if (isApart && isReplaced && put.length > 0 && putByOthers.length > 0) return null;
    merged.push(...(isApart ? inOrder : once), { base: word, mine, theirs });
    [put, putByOthers, inOrder, isOnePlace, isReplaced] = [[], [], [], false, false];
  }
  return written(merged);
});

const opener = /^[([{<"'“‘*_]+$/;
const closer = /^[)\]}>"'”’*_]+$/;
const listMark = /^[ \t>]*(?:[-*+]|\d+[.)]|#+) (?:\[.\] )?/;

/** The last one is empty, and stands for the end of the text. */
function wordsOf(text: string): Word[] {
  const words: Word[] = [];
  let gap = '\n';
  const add = (word: string, mark: string) => {
    const last = words.at(-1);
    // Brackets and quotation marks belong to their words.
    if (last && gap === '' && mark === '' && (opener.test(last.word) || closer.test(word))) {
      last.word += word;
      return;
    }
    if (last) last.nextGap = gap;
    words.push({ word, place: words.length, gap, mark, nextGap: '\n' });
    gap = '';
  };
  for (const line of splitLinesKeepingBreaks(text)) {
    let mark = listMark.exec(line)?.[0] ?? '';
    for (const word of splitWords(line.slice(mark.length))) {
      if (/^\s+$/.test(word)) {
        gap += word;
        continue;
      }
      add(word, mark);
      mark = '';
    }
    // One without a word.
    gap += mark;
  }
  const last = words.at(-1);
  add('', '');
  if (last?.nextGap === '') last.nextGap = '\n';
  return words;
}

interface Changes {
  /** For each word of the base, the same in the side's text. */
  readonly kept: readonly (Word | undefined)[];
  /** What stands new before each word of the base. */
  readonly put: readonly (readonly Word[])[];
}

function changesOf(base: readonly Word[], words: readonly Word[]): Changes | null {
  const common = commonParts(
    base.map(({ word }) => word),
    words.map(({ word }) => word),
  );
  const kept = base.map((): Word | undefined => undefined);
  const put = base.map((): readonly Word[] => []);
  let [at, ownAt] = [0, 0];
  for (const [next, nextOwn] of common ?? []) {
    kept[next] = words[nextOwn];
    put[at] = words.slice(ownAt, nextOwn);
    [at, ownAt] = [next + 1, nextOwn + 1];
  }
  return common && { kept, put };
}

const sideOf = ({ mine, theirs }: Merged) => mine ?? theirs;
const startsLine = ([first]: readonly Merged[]) => first !== undefined && sideOf(first)?.gap.includes('\n') === true;

/**
 * What both sides have put at one place. Much of it may have come through the room already: then it stands once, and of a word
 * that was just being typed the longer part. Two sentences may well have some words in common, and stand side by side.
 */
function joined(put: readonly Merged[], putByOthers: readonly Merged[]): Merged[] {
  const isLines = [...put, ...putByOthers].some((word) => startsLine([word]));
  const [mine, theirs] = [partsOf(put, isLines), partsOf(putByOthers, isLines)];
  const common = commonParts(mine.map(textOf), theirs.map(textOf)) ?? [];
  const once: Merged[] = [];
  let alike = 2 * common.length;
  let [at, othersAt] = [0, 0];
  for (const [next, nextOthers] of [...common, [mine.length, theirs.length] as const]) {
    const left = theirs.slice(othersAt, nextOthers);
    for (const part of mine.slice(at, next)) {
      const same = left.findIndex((other) => goesOn(other, part) || goesOn(part, other));
      const [other = []] = same < 0 ? [] : left.splice(same, 1);
      alike += Number(same >= 0);
      once.push(...(goesOn(other, part) ? other : part));
    }
    once.push(...left.flat(), ...(mine[next] ?? []));
    [at, othersAt] = [next + 1, nextOthers + 1];
  }
  return alike < Math.min(mine.length, theirs.length) ? [...put, ...putByOthers] : once;
}

/** Whole lines, or words where nobody has begun a line. */
function partsOf(words: readonly Merged[], isLines: boolean): Merged[][] {
  const parts: Merged[][] = [];
  for (const word of words) {
    if (!isLines || startsLine([word]) || parts.length === 0) parts.push([]);
    parts.at(-1)?.push(word);
  }
  return parts;
}

const textOf = (part: readonly Merged[]) => part.map((word) => sideOf(word)?.word).join(' ');
const goesOn = (longer: readonly Merged[], part: readonly Merged[]) =>
  textOf(longer).length > textOf(part).length && textOf(longer).startsWith(textOf(part));

function written(words: readonly Merged[]): string {
  let text = '';
  let last: Merged | undefined;
  for (const now of words) {
    text += gapBetween(last, now) + changed('mark', now) + (sideOf(now)?.word ?? '');
    last = now;
  }
  return text.slice(1);
}

/** What one side has changed, or else what all have. */
function changed(part: 'gap' | 'mark', { base, mine, theirs }: Merged): string {
  const side = mine && mine[part] !== base?.[part] ? mine : (theirs ?? mine);
  return side?.[part] ?? '';
}

/** Between two words stands what did. Two that were never neighbours go into one line where either side has it so. */
function gapBetween(last: Merged | undefined, now: Merged): string {
  const isNext = (word?: Word, before?: Word) => (last ? before && before.place + 1 : 0) === word?.place;
  const mine = isNext(now.mine, last?.mine) ? now.mine : undefined;
  const theirs = isNext(now.theirs, last?.theirs) ? now.theirs : undefined;
  if (mine || theirs) return changed('gap', { base: now.base, mine, theirs });
  if (!last) return '\n';
  const gaps = [sideOf(last)?.nextGap ?? '', sideOf(now)?.gap ?? ''] as const;
  const inLine = gaps.filter((gap) => !gap.includes('\n'));
  return inLine.find((gap) => gap !== '') ?? inLine[0] ?? gaps[1];
}
