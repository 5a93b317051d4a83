import { cutsPair } from './textChanges';
import { isInsideToken } from './wordBoundaries';

/** A text with the places where another piece of typing begins. One more entry than letters: the end is a place, too. */
export interface Typing {
  readonly text: string;
  readonly starts: readonly boolean[];
}

/** States of the alignment: letters match, or some of one side or of both have no counterpart. */
const [match, skipPieces, skipRest, insertOnly, insertAfterSkip] = [0, 1, 2, 3, 4];
const stateCount = 5;

/** What a letter counts that may or may not be there. */
export const letterGain = 4;
const cheapCut = 2;
const cutWord = 30;
const sureCut = 12;
const newPiece = 6;
const insidePiece = 4;
const insideWord = 40;
/** Both sides go on in their own way from the same words, or lead to them: many sentences begin alike. */
const divergence = 100;
const impossible = -1e9;

/**
 * Finds the letters of one text in another that holds the same typing, and more: answers the place of each, or -1. It prefers
 * few long stretches that begin where somebody began to type, so that equal letters by chance don't count. Takes time and
 * memory by the product of both lengths.
 */
export function alignTyping(found: Typing, within: Typing, gainOf: (at: number) => number): Int32Array {
  const [rows, columns] = [found.text.length, within.text.length];
  const width = columns + 1;
  const cutInFound = cutCosts(found, cheapCut, cutWord);
  const cutWithin = cutCosts(within, insidePiece, insideWord);
  const from = new Uint8Array((rows + 1) * width * stateCount);
  let above = new Int32Array(width * stateCount).fill(impossible);
  let row = new Int32Array(width * stateCount);
  for (let i = 0; i <= rows; i++) {
    row.fill(impossible);
    const gain = i > 0 ? gainOf(i - 1) : 0;
    const sure = gain > letterGain;
    for (let j = 0; j <= columns; j++) {
      const cell = j * stateCount;
      const trace = (i * width + j) * stateCount;
      const reach = (state: number, previous: number, value: number) => {
        if (value <= (row[cell + state] ?? 0)) return;
        row[cell + state] = value;
        from[trace + state] = previous;
      };
      if (i === 0 && j === 0) row[match] = 0;
      if (i > 0 && j > 0 && found.text.charCodeAt(i - 1) === within.text.charCodeAt(j - 1)) {
        const diagonal = cell - stateCount;
        const cut = within.starts[j - 1] ? 0 : Math.min(cutInFound[i - 1] ?? 0, sure ? sureCut : cutWord);
        const jump = sure
          ? (within.starts[j - 1] ? 0 : cheapCut) + Math.min(cutInFound[i - 1] ?? 0, sureCut)
          : newPiece + (cutWithin[j - 1] ?? 0);
        const jumpAfterInsert = sure ? jump : within.starts[j - 1] ? jump + cut : divergence;
        reach(match, match, gain + (above[diagonal + match] ?? 0));
        reach(match, skipPieces, gain - jump + (above[diagonal + skipPieces] ?? 0));
        reach(
          match,
          skipRest,
          gain - (sure || within.starts[j - 1] ? jump : divergence) + (above[diagonal + skipRest] ?? 0),
        );
        reach(match, insertOnly, gain - cut + (above[diagonal + insertOnly] ?? 0));
        reach(match, insertAfterSkip, gain - jumpAfterInsert + (above[diagonal + insertAfterSkip] ?? 0));
      }
      if (j > 0) {
        const left = cell - stateCount;
        if (within.starts[j - 1] || sure) reach(skipPieces, match, row[left + match] ?? 0);
        else reach(skipRest, match, (row[left + match] ?? 0) - letterGain);
        reach(skipPieces, skipPieces, row[left + skipPieces] ?? 0);
        reach(skipRest, skipRest, row[left + skipRest] ?? 0);
      }
      if (i > 0) {
        const cut = within.starts[j] ? 0 : (cutInFound[i - 1] ?? 0);
        reach(insertOnly, match, (above[cell + match] ?? 0) - cut);
        reach(insertOnly, insertOnly, above[cell + insertOnly] ?? 0);
        reach(insertAfterSkip, skipPieces, (above[cell + skipPieces] ?? 0) - cheapCut);
        reach(insertAfterSkip, skipRest, (above[cell + skipRest] ?? 0) - divergence);
        reach(insertAfterSkip, insertAfterSkip, above[cell + insertAfterSkip] ?? 0);
      }
    }
    [above, row] = [row, above];
  }
  const places = new Int32Array(rows).fill(-1);
  const last = above.subarray(columns * stateCount);
  let state = last.indexOf(Math.max(...last));
  for (let i = rows, j = columns; i > 0 || j > 0; ) {
    const previous = from[(i * width + j) * stateCount + state] ?? 0;
    if (state === match) places[--i] = --j;
    else if (state === skipPieces || state === skipRest) j--;
    else i--;
    state = previous;
  }
  keepPairsWhole(found.text, places);
  return places;
}

/** Two emoji often have the first half in common. */
function keepPairsWhole(text: string, places: Int32Array): void {
  for (let at = 1; at < text.length; at++) {
    const first = places[at - 1] ?? -1;
    if (cutsPair(text, at) && (first < 0 || places[at] !== first + 1)) places.fill(-1, at - 1, at + 1);
  }
}

function cutCosts({ text, starts }: Typing, insidePieceCost: number, insideWordCost: number): Int32Array {
  return Int32Array.from({ length: text.length + 1 }, (_, at) => {
    if (starts[at]) return 0;
    return isInsideToken(text, at) ? insideWordCost : insidePieceCost;
  });
}
