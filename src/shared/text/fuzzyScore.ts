import { searchKey } from './searchKey';

/** A part of a text. Its end doesn't count in. */
export type MatchedRange = readonly [from: number, to: number];

/** How well a text answers to what was typed, and where. */
export interface FuzzyMatch {
  /** Larger is better. */
  readonly score: number;
  /** What matched, in text order. */
  readonly ranges: readonly MatchedRange[];
}

/** How well a text fits a query; null when it lacks its letters in their order. Capitals and accents don't matter. */
export function fuzzyScore(query: string, text: string): FuzzyMatch | null {
  const ranges: MatchedRange[] = [];
  const score = match(lettersOf(query), fuzzyText(text), ranges);
  return score === null ? null : { score, ranges: text === text.normalize('NFC') ? ranges : rangesIn(text, ranges) };
}

/** What was found in the composed spelling of a text, as places in the text itself. */
function rangesIn(text: string, ranges: readonly MatchedRange[]): MatchedRange[] {
  const places = [0];
  let place = 0;
  for (const [letter] of text.matchAll(/\P{M}?\p{M}*/gsu)) {
    place += letter.length;
    places.push(...Array.from({ length: letter.normalize('NFC').length }, () => place));
  }
  return ranges.map(([from, to]) => [places[from] ?? 0, places[to] ?? place]);
}

/** A text made ready to be searched at every letter that someone types. */
export interface FuzzyText {
  readonly lower: string;
  /** Where the last segment of the path begins: what is found there counts most. */
  readonly nameFrom: number;
  readonly length: number;
}

/** `length` decides between equally good texts: the shorter comes first. */
export function fuzzyText(text: string, length: number = text.length): FuzzyText {
  const lower = lettersOf(text);
  return { lower, nameFrom: lower.lastIndexOf('/') + 1, length };
}

/**
 * The places of the best texts, best first, `limit` at most. `bonus` may prefer a text, or leave it out by giving null.
 * A whole vault is searched in a few milliseconds on a phone: nothing is built for a text, and only the best are sorted.
 */
export function fuzzyBest(
  query: string,
  texts: readonly FuzzyText[],
  limit: number,
  bonus: (index: number) => number | null = () => 0,
): readonly number[] {
  const lower = lettersOf(query);
  const best: number[] = [];
  const scores: number[] = [];
  texts.forEach((text, index) => {
    const points = match(lower, text, null);
    const extra = points === null ? null : bonus(index);
    if (points === null || extra === null) return;
    const score = points + extra;
    let place = best.length;
    while (place > 0) {
      const before = scores[place - 1] ?? 0;
      if (before > score || (before === score && (texts[best[place - 1] ?? 0]?.length ?? 0) <= text.length)) break;
      place -= 1;
    }
    if (place >= limit) return;
    best.splice(place, 0, index);
    scores.splice(place, 0, score);
    if (best.length > limit) best.length = scores.length = limit;
  });
  return best;
}

/** Whether a word of the text begins with the query. */
export function hasWordStartMatch(text: string, query: string): boolean {
  return text.startsWith(query) || text.includes(` ${query}`);
}

/** As `searchKey`, but every letter keeps its length, so that places in both texts are the same. */
function lettersOf(text: string): string {
  const composed = text.normalize('NFC');
  const key = searchKey(composed);
  if (key.length === composed.length) return key;
  return composed.replace(/./gsu, (letter) => (searchKey(letter) || letter).slice(0, letter.length));
}

/** The score, or null. Matched ranges are added to `ranges` where someone wants them. */
function match(query: string, { lower, nameFrom }: FuzzyText, ranges: MatchedRange[] | null): number | null {
  if (query === '') return 0;
  const { length } = query;
  const inName = lower.indexOf(query, nameFrom);
  if (inName >= 0) {
    ranges?.push([inName, inName + length]);
    const place = inName - nameFrom;
    const fit = lower.length - nameFrom === length ? 10_000 : place === 0 ? 6000 : 3000;
    return fit + 10 * length - place;
  }
  const place = lower.indexOf(query);
  if (place >= 0) {
    ranges?.push([place, place + length]);
    return (startsPart(lower, place, '/-') ? 2000 : 1200) + 10 * length - place / 4;
  }
  return matchLetters(query, lower, nameFrom, ranges);
}

function matchLetters(query: string, lower: string, nameFrom: number, ranges: MatchedRange[] | null): number | null {
  let score = 0;
  let end = 0;
  let rangeFrom = 0;
  for (const letter of query) {
    const place = lower.indexOf(letter, end);
    if (place < 0) return null;
    const gap = end === 0 ? 0 : place - end;
    score += gap === 0 ? 16 : Math.max(1, 8 - gap);
    if (place >= nameFrom) score += 6;
    if (startsPart(lower, place, '/- ')) score += 8;
    if (place > end || end === 0) {
      if (end > 0) ranges?.push([rangeFrom, end]);
      rangeFrom = place;
    }
    end = place + letter.length;
  }
  ranges?.push([rangeFrom, end]);
  return score;
}

function startsPart(text: string, place: number, separators: string): boolean {
  return place === 0 || separators.includes(text.charAt(place - 1));
}
