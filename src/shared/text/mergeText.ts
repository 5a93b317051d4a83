import { commonParts, splitLinesKeepingBreaks } from './lineDiff';
import { splitWords } from './splitWords';

/** A word of a text, with what stands around it. */
interface Word {
  readonly word: string;
  readonly place: number;
  /** Blanks and line breaks between the word before and this one. */
  readonly gap: string;
  /** Of the first word of a line: "- [ ] eggs" is still there once it is ticked. */
  readonly mark: string;
  /** What follows. */
  nextGap: string;
}

/** A word of the merged text, as each side has it. */
interface Merged {
  readonly base?: Word | undefined;
  readonly mine?: Word | undefined;
  readonly theirs?: Word | undefined;
}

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

const mergeWords: Merge = unlessAlike((base, mine, theirs) => {
  const words = wordsOf(base);
  const [own, others] = [changesOf(words, wordsOf(mine)), changesOf(words, wordsOf(theirs))];
  if (!own || !others) return null;
  const merged: Merged[] = [];
  let [put, putByOthers, inOrder]: [Word[], Word[], Merged[]] = [[], [], []];
  let [isReplaced, isOnePlace] = [false, false];
  for (const [at, word] of words.entries()) {
    const [ownPut = [], othersPut = []] = [own.put[at], others.put[at]];
    put.push(...ownPut);
    putByOthers.push(...othersPut);
    inOrder.push(...ownPut.map((mine) => ({ mine })), ...othersPut.map((theirs) => ({ theirs })));
    isOnePlace ||= ownPut.length > 0 && othersPut.length > 0;
    const [mineNow, theirsNow] = [own.kept[at], others.kept[at]];
    isReplaced ||= !mineNow && !theirsNow;
    if (!mineNow || !theirsNow) continue;
    const both = joined(put, putByOthers);
    const isApart = both.length === inOrder.length;
    if (isApart && isReplaced && put.length > 0 && putByOthers.length > 0) return null;
    merged.push(...(isApart && !isOnePlace ? inOrder : both), { base: word, mine: mineNow, theirs: theirsNow });
    [put, putByOthers, inOrder, isReplaced, isOnePlace] = [[], [], [], false, false];
  }
  return written(merged);
});

function unlessAlike(merge: Merge): Merge {
  return (base, mine, theirs) => {
    if (theirs === base || theirs === mine) return mine;
    return mine === base ? theirs : merge(base, mine, theirs);
  };
}

const listMark = /^[ \t>]*(?:[-*+]|\d+[.)]|#+) (?:\[.\] )?/;
const opener = /^[([{<"'“‘*_]+$/;
const closer = /^[)\]}>"'”’*_]+$/;
const letter = /[\p{L}\p{M}\p{N}]/u;

/** The last one stands for the end of the text. */
function wordsOf(text: string): Word[] {
  const words: Word[] = [];
  let [gap, word, mark] = ['', '', ''];
  const add = (nextGap: string, nextMark: string, next: string) => {
    if (word !== '') words.push({ word, place: words.length, gap, mark, nextGap });
    [gap, mark, word] = [nextGap, nextMark, next];
  };
  // As if a line went before: so all lines are alike.
  let blank = '\n';
  for (const line of splitLinesKeepingBreaks(text)) {
    let lineMark = listMark.exec(line)?.[0] ?? '';
    for (const segment of splitWords(line.slice(lineMark.length))) {
      if (/^\s+$/.test(segment)) {
        blank += segment;
        continue;
      }
      const isOne = blank === '' && lineMark === '' && (opener.test(word) || closer.test(segment));
      if (isOne && word !== '') word += segment;
      else add(blank, lineMark, segment);
      [blank, lineMark] = ['', ''];
    }
    // A mark without a word.
    blank += lineMark;
  }
  add(blank, '', '');
  words.push({ word: '', place: words.length, gap, mark, nextGap: '' });
  return words;
}

interface Changes {
  /** For each word of the base, the same in the side's text. */
  readonly kept: readonly (Word | undefined)[];
  /** What stands new before each word of the base. */
  readonly put: readonly (readonly Word[])[];
}

function changesOf(base: readonly Word[], words: readonly Word[]): Changes | null {
  const common = commonWords(base, words);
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

const commonWords = (one: readonly Word[], other: readonly Word[]) =>
  commonParts(
    one.map(({ word }) => word),
    other.map(({ word }) => word),
  );

/**
 * What both sides have put at one place. Much of it may have come through the room already: then it stands once, and of a word
 * that was just being typed the longer part.
 */
function joined(own: readonly Word[], others: readonly Word[]): Merged[] {
  const asMine = (words: readonly Word[]) => words.map((mine): Merged => ({ mine }));
  const asTheirs = (words: readonly Word[]) => words.map((theirs): Merged => ({ theirs }));
  const isLines = [...own, ...others].some(({ gap }) => gap.includes('\n'));
  const [mine, theirs] = [partsOf(own, isLines), partsOf(others, isLines)];
  const common = commonParts(mine.map(textOf), theirs.map(textOf)) ?? [];
  const merged: Merged[] = [];
  let alike = 2 * common.length;
  let [at, othersAt] = [0, 0];
  for (const [next, nextOthers] of [...common, [mine.length, theirs.length] as const]) {
    const left = theirs.slice(othersAt, nextOthers);
    for (const part of mine.slice(at, next)) {
      const same = left.findIndex((other) => goesOn(other, part) || goesOn(part, other));
      const [other = []] = same < 0 ? [] : left.splice(same, 1);
      alike += Number(same >= 0);
      merged.push(...(goesOn(other, part) ? asTheirs(other) : asMine(part)));
    }
    merged.push(...left.flatMap(asTheirs));
    merged.push(...(mine[next] ?? []).map((mine, place) => ({ mine, theirs: theirs[nextOthers]?.[place] })));
    [at, othersAt] = [next + 1, nextOthers + 1];
  }
  // Two sentences may well have a word in common.
  return alike < Math.min(mine.length, theirs.length) ? [...asMine(own), ...asTheirs(others)] : merged;
}

function partsOf(words: readonly Word[], isLines: boolean): Word[][] {
  const parts: Word[][] = [];
  for (const word of words) {
    if (isLines && !word.gap.includes('\n')) parts.at(-1)?.push(word) ?? parts.push([word]);
    else parts.push([word]);
  }
  return parts;
}

const textOf = (part: readonly Word[]) => part.map(({ word }) => word).join(' ');
const goesOn = (longer: readonly Word[], part: readonly Word[]) =>
  textOf(longer).length > textOf(part).length && textOf(longer).startsWith(textOf(part));

/** Between two words stands what did. Those of different sides stay apart as they were. */
function written(words: readonly Merged[]): string {
  let text = '';
  let last: Merged | undefined;
  for (const now of words) {
    const { base, mine, theirs } = now;
    const isNext = (word: Word | undefined, before: Word | undefined) =>
      word !== undefined && (last ? before?.place === word.place - 1 : word.place === 0);
    const own = isNext(mine, last?.mine) ? mine?.gap : undefined;
    const others = isNext(theirs, last?.theirs) ? theirs?.gap : undefined;
    const gap = own === undefined || own === base?.gap ? (others ?? own) : own;
    const changed = (part: 'gap' | 'mark') =>
      (mine?.[part] === base?.[part] ? (theirs ?? mine) : (mine ?? theirs))?.[part];
    const [before, word] = [last?.mine ?? last?.theirs, mine ?? theirs];
    const isTorn = letter.test(before?.word.slice(-1) ?? '') && letter.test(word?.word.charAt(0) ?? '');
    text += gap ?? (changed('gap') || (isTorn && before?.nextGap ? ' ' : ''));
    text += (changed('mark') ?? '') + (word?.word ?? '');
    last = now;
  }
  return text.replace(/^\s*?\n/, '');
}
