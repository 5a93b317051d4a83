import { splitWords } from './splitWords';
import { singleSpanChange, type TextChange } from './textChanges';

/** Inserted plus deleted lines up to which texts are compared line by line. */
const maxLineEdits = 2000;

/** The lines of a text, each with its "\n". A text that ends in "\n" has no empty last line. */
function splitLinesKeepingBreaks(text: string): string[] {
  return text.match(/[^\n]+\n?|\n/g) ?? [];
}

/**
 * The common lines, or words, of two texts as pairs of indices, by Myers' greedy search for the shortest edit. Null when the
 * texts differ in too many.
 */
export function commonParts(before: readonly string[], after: readonly string[]): [number, number][] | null {
  const shorter = Math.min(before.length, after.length);
  let head = 0;
  while (head < shorter && before[head] === after[head]) head++;
  let tail = 0;
  while (tail < shorter - head && before[before.length - 1 - tail] === after[after.length - 1 - tail]) tail++;
  const numbers = new Map<string, number>();
  const middleOf = (parts: readonly string[]) => numberParts(parts.slice(head, parts.length - tail), numbers);
  const [old, now] = [middleOf(before), middleOf(after)];
  const trace = searchShortestEdit(old, now);
  if (!trace) return null;
  const pairs = Array.from({ length: head }, (_, at): [number, number] => [at, at]);
  for (const [at, nowAt] of commonLines(old.length, now.length, trace)) pairs.push([head + at, head + nowAt]);
  for (let left = tail; left > 0; left--) pairs.push([before.length - left, after.length - left]);
  return pairs;
}

/** Changes from one text to the other: at most one for each run of lines that differ, and as small as it can be. */
export function diffLines(before: string, after: string): TextChange[] {
  return diffParts(before, after, splitLinesKeepingBreaks, spanChange);
}

/** Changes from one text to the other in whole words. Where two people change one line, each touches only their own. */
export function diffWords(before: string, after: string): TextChange[] {
  return diffParts(before, after, splitLinesKeepingBreaks, (removed, added) =>
    diffParts(removed, added, splitForDiff, replaceWords),
  );
}

type Diff = (before: string, after: string) => TextChange[];

const spanChange: Diff = (before, after) => [singleSpanChange(before, after)].filter((change) => change !== null);

/** Words that go on, or end earlier, keep their beginning: two who go on with one line don't replace its last word. */
const replaceWords: Diff = (before, after) => {
  const [shorter, longer] = before.length < after.length ? [before, after] : [after, before];
  const kept = longer.startsWith(shorter) && /^\s/.test(longer.slice(shorter.length)) ? shorter.length : 0;
  return [{ from: kept, to: before.length, insert: after.slice(kept) }];
};

const taskBox = /^([ \t>]*(?:[-*+]|\d+[.)]) \[)(.)(\] )/;

/** Words, each with the blanks behind it. The tick of a task stands for itself. */
function splitForDiff(text: string): string[] {
  return splitLinesKeepingBreaks(text).flatMap((line) => {
    const [box = '', ...words] = taskBox.exec(line) ?? [];
    for (const word of splitWords(line.slice(box.length))) {
      if (words.length > 0 && /^[^\S\n]/.test(word)) words.push(words.pop() + word);
      else words.push(word);
    }
    return words;
  });
}

function diffParts(before: string, after: string, split: (text: string) => string[], finer: Diff): TextChange[] {
  if (before === after) return [];
  const [oldParts, newParts] = [split(before), split(after)];
  const common = commonParts(oldParts, newParts);
  if (!common) return spanChange(before, after);
  const changes: TextChange[] = [];
  let [oldPart, newPart, position] = [0, 0, 0];
  for (const [nextOld, nextNew] of [...common, [oldParts.length, newParts.length] as const]) {
    if (nextOld > oldPart || nextNew > newPart) {
      const start = position;
      const removed = oldParts.slice(oldPart, nextOld).join('');
      const found = finer(removed, newParts.slice(newPart, nextNew).join(''));
      changes.push(...found.map(({ from, to, insert }) => ({ from: start + from, to: start + to, insert })));
      position += removed.length;
    }
    position += oldParts[nextOld]?.length ?? 0;
    [oldPart, newPart] = [nextOld + 1, nextNew + 1];
  }
  return changes;
}

function numberParts(parts: readonly string[], numbers: Map<string, number>): Int32Array {
  return Int32Array.from(parts, (part) => {
    const number = numbers.get(part) ?? numbers.size;
    numbers.set(part, number);
    return number;
  });
}

/** How far the search came on the diagonals -edits to edits (old index minus new index) with that many edits. */
type Reach = Int32Array;

/** What was reached with 0, 1, 2 … edits, up to the number that joins the two texts. */
function searchShortestEdit(before: Int32Array, after: Int32Array): Reach[] | null {
  // What is only new, or gone, needs no search, however long it is.
  if (before.length === 0 || after.length === 0) return [];
  const total = before.length + after.length;
  const middle = total + 1;
  const reach = new Int32Array(2 * middle + 1);
  const trace: Reach[] = [];
  for (let edits = 0; edits <= Math.min(total, maxLineEdits); edits += 1) {
    let finished = false;
    for (let diagonal = -edits; diagonal <= edits && !finished; diagonal += 2) {
      const above = reach[middle + diagonal + 1] ?? 0;
      const left = reach[middle + diagonal - 1] ?? 0;
      let x = comesFromAbove(diagonal, edits, left, above) ? above : left + 1;
      let y = x - diagonal;
      while (x < before.length && y < after.length && before[x] === after[y]) {
        x += 1;
        y += 1;
      }
      reach[middle + diagonal] = x;
      finished = x >= before.length && y >= after.length;
    }
    trace.push(reach.slice(middle - edits, middle + edits + 1));
    if (finished) return trace;
  }
  return null;
}

/** Whether the edit is an inserted line (a step down) rather than a deleted one. */
function comesFromAbove(diagonal: number, edits: number, left: number, above: number): boolean {
  return diagonal === -edits || (diagonal !== edits && left < above);
}

function commonLines(oldLength: number, newLength: number, trace: readonly Reach[]): [number, number][] {
  const pairs: [number, number][] = [];
  let x = oldLength;
  let y = newLength;
  const stepBack = (toX: number, toY: number) => {
    while (x > toX && y > toY) pairs.push([--x, --y]);
  };
  for (let edits = trace.length - 1; edits > 0; edits -= 1) {
    const reachedBefore = (diagonal: number) => trace[edits - 1]?.[diagonal + edits - 1] ?? 0;
    const diagonal = x - y;
    const left = reachedBefore(diagonal - 1);
    const above = reachedBefore(diagonal + 1);
    const previous = comesFromAbove(diagonal, edits, left, above) ? diagonal + 1 : diagonal - 1;
    const previousX = reachedBefore(previous);
    stepBack(previousX, previousX - previous);
    x = previousX;
    y = previousX - previous;
  }
  stepBack(0, 0);
  return pairs.reverse();
}
