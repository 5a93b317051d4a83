import { singleSpanChange, type TextChange } from './textChanges';

/** Inserted plus deleted lines up to which texts are compared line by line. */
const maxLineEdits = 2000;

/** The lines of a text, each with its "\n". A text that ends in "\n" has no empty last line. */
function splitLinesKeepingBreaks(text: string): string[] {
  const lines: string[] = [];
  let start = 0;
  while (start < text.length) {
    const lineBreak = text.indexOf('\n', start);
    const end = lineBreak < 0 ? text.length : lineBreak + 1;
    lines.push(text.slice(start, end));
    start = end;
  }
  return lines;
}

/**
 * The common lines of two texts as pairs of indices, by Myers' greedy search for the shortest edit. Lines are given by
 * numbers, equal for equal lines. Null when the texts differ in too many lines.
 */
function myersLineDiff(before: Int32Array, after: Int32Array): [number, number][] | null {
  const trace = searchShortestEdit(before, after);
  return trace && commonLines(before.length, after.length, trace);
}

/** Changes from one text to the other: at most one for each run of lines that differ, and as small as it can be. */
export function diffLines(before: string, after: string): TextChange[] {
  if (before === after) return [];
  const oldLines = splitLinesKeepingBreaks(before);
  const newLines = splitLinesKeepingBreaks(after);
  const numbers = new Map<string, number>();
  const common = myersLineDiff(numberLines(oldLines, numbers), numberLines(newLines, numbers));
  if (!common) return [singleSpanChange(before, after)].filter((change) => change !== null);

  const changes: TextChange[] = [];
  let oldLine = 0;
  let newLine = 0;
  let position = 0;
  for (const [nextOld, nextNew] of [...common, [oldLines.length, newLines.length] as const]) {
    if (nextOld > oldLine || nextNew > newLine) {
      const removed = oldLines.slice(oldLine, nextOld).join('');
      const change = singleSpanChange(removed, newLines.slice(newLine, nextNew).join(''));
      if (change) changes.push({ ...change, from: position + change.from, to: position + change.to });
      position += removed.length;
    }
    position += oldLines[nextOld]?.length ?? 0;
    oldLine = nextOld + 1;
    newLine = nextNew + 1;
  }
  return changes;
}

function numberLines(lines: readonly string[], numbers: Map<string, number>): Int32Array {
  return Int32Array.from(lines, (line) => {
    const number = numbers.get(line) ?? numbers.size;
    numbers.set(line, number);
    return number;
  });
}

/** How far the search came on the diagonals -edits to edits (old index minus new index) with that many edits. */
type Reach = Int32Array;

/** What was reached with 0, 1, 2 … edits, up to the number that joins the two texts. */
function searchShortestEdit(before: Int32Array, after: Int32Array): Reach[] | null {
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
