import { cutsPair, type TextChange } from './textChanges';

const wordLetter = /[\p{L}\p{M}\p{N}]/u;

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

/** The higher, the likelier it is that somebody began or stopped typing here. */
function boundaryScore(text: string, at: number): number {
  if (cutsPair(text, at)) return -Infinity;
  const sides = [text.charAt(at - 1), text.charAt(at)];
  if (sides.some((side) => side === '' || side === '\n')) return 4;
  if (sides.includes(' ')) return 3;
  return sides.filter((side) => !wordLetter.test(side)).length;
}
