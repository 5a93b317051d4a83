import { mergeBetweenLines } from './mergeText';
import { isBlank, isWord, partsOf, samePartsOf } from './textParts';

/** An old text with the changes that two newer ones have in common: from there on these have grown apart. */
export function withSharedChanges(old: string, one: string, other: string): string {
  return mergeBetweenLines(takeSharedChanges, old, one, other) ?? old;
}

function takeSharedChanges(old: string, one: string, other: string): string | null {
  if (one === old || other === old) return old;
  const [oldParts, parts, others] = [partsOf(old), partsOf(one), partsOf(other)];
  const same = samePartsOf(oldParts, parts);
  const [before, after] = [partsIn(others, oldParts), partsIn(others, parts)];
  if (!same || !before || !after) return null;
  let text = '';
  let [from, afterFrom] = [0, 0];
  for (const [to, afterTo] of [...same, [before.length, after.length] as const]) {
    const [gone, put] = [before.slice(from, to), after.slice(afterFrom, afterTo)];
    const words = put.filter((part) => isWord(part.text));
    // Where the other one has none of the new words, the old ones stay: each may have put something else in their place.
    const isShared = words.length === 0 || words.some(isThere);
    const replaced = gone.every((part) => isBlank(part.text)) ? gone.filter(isThere) : gone;
    const both = [...gone, ...put].filter(isThere).sort((a, b) => a.place - b.place);
    // An old part and a new one may be the same one there.
    const left = isShared ? both.filter(({ place }, at) => place !== both[at - 1]?.place) : replaced;
    text += left.map((part) => part.text).join('') + (oldParts[to] ?? '');
    [from, afterFrom] = [to + 1, afterTo + 1];
  }
  return text;
}

interface Part {
  readonly text: string;
  /** In the other text; -1 where it isn't there. */
  readonly place: number;
}

const isThere = ({ place }: Part) => place >= 0;

function partsIn(others: readonly string[], parts: readonly string[]): Part[] | null {
  const same = samePartsOf(parts, others);
  const places = new Map(same);
  return same && parts.map((text, at) => ({ text, place: places.get(at) ?? -1 }));
}
