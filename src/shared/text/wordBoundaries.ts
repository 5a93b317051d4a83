import { cutsPair, type TextChange } from './textChanges';

const wordLetter = /[\p{L}\p{M}\p{N}]/u;

/** Whether there is a letter or a digit on both sides of this place. */
export function isInsideWord(text: string, at: number): boolean {
  return wordLetter.test(text.charAt(at - 1)) && wordLetter.test(text.charAt(at));
}

/** Whether this place is inside a word, or between a word and the bracket or quotation mark that belongs to it. */
export function isInsideToken(text: string, at: number): boolean {
  const [before, after] = [text.charAt(at - 1), text.charAt(at)];
  return (
    isInsideWord(text, at) ||
    (/[([{"'“‘]/.test(before) && /\S/.test(after)) ||
    (/\S/.test(before) && /[)\]}"'”’]/.test(after))
  );
}

/**
 * A comparison of two texts finds an insertion as late as it can: "n the" behind "the", where "then " was typed before it.
 * Undoing "the" would then tear both words apart. This is the same insertion where it cuts the text least, not before
 * `earliest`. Other changes stay as they are.
 */
function shiftInsertionToWordBoundary(text: string, change: TextChange, earliest = 0): TextChange {
  const { from, to, insert } = change;
  if (from !== to || from <= earliest) return change;
  const start = Math.max(earliest, from - insert.length);
  const lead = Math.min(start, 1);
  const around = text.slice(start - lead, from) + insert + text.charAt(from);
  let best = change;
  let bestScore = -Infinity;
  for (let at = from; at >= start; at--) {
    const offset = at - start + lead;
    const score = boundaryScore(around, offset) + boundaryScore(around, offset + insert.length);
    if (score > bestScore) {
      bestScore = score;
      best = { from: at, to: at, insert: around.slice(offset, offset + insert.length) };
    }
    if (around[offset - 1] !== around[offset - 1 + insert.length]) break;
  }
  return best;
}

/** Moves each insertion of a list of changes to where it cuts words least. The text after them stays the same. */
export function shiftToWordBoundaries(text: string, changes: readonly TextChange[]): TextChange[] {
  return changes.map((change, index) => shiftInsertionToWordBoundary(text, change, (changes[index - 1]?.to ?? -1) + 1));
}

/** Moves a deletion to where it cuts words least: "n the" less of "then the" is "then " less. */
export function shiftDeletionToWordBoundary(text: string, change: TextChange, earliest = 0): TextChange {
  const { from, to, insert } = change;
  if (insert !== '' || from === to) return change;
  const start = Math.max(0, from - (to - from) - 1);
  const without = text.slice(start, from) + text.charAt(to);
  const removed = { from: from - start, to: from - start, insert: text.slice(from, to) };
  const back = removed.from - shiftInsertionToWordBoundary(without, removed, Math.max(0, earliest - start)).from;
  return { from: from - back, to: to - back, insert };
}

/** The higher, the likelier it is that somebody began or stopped typing here. */
function boundaryScore(text: string, at: number): number {
  if (cutsPair(text, at)) return -Infinity;
  const sides = [text.charAt(at - 1), text.charAt(at)];
  if (sides.some((side) => side === '' || side === '\n')) return 4;
  if (sides.includes(' ')) return 3;
  return sides.filter((side) => !wordLetter.test(side)).length;
}
