import type { CellPos } from './cells';

type Cells = readonly (readonly string[])[];

/** The texts of a line without the blank ones at its end, which mean nothing. */
const lineKey = (texts: readonly string[]) => JSON.stringify(texts).replace(/(?:,?"")+\]$/, ']');

const blankLine = lineKey([]);

const transposed = (cells: Cells): string[][] =>
  Array.from({ length: Math.max(0, ...cells.map((row) => row.length)) }, (_, col) =>
    cells.map((row) => row[col] ?? ''),
  );

/** Whether two lines are the same one, in which others have written beside the cell at `at`. */
function isSameLine(before: readonly string[], after: readonly string[], at: number): boolean {
  const others = before.filter((text, index) => index !== at && text !== '');
  const kept = others.filter((text) => after.includes(text)).length;
  return (before[at] ?? '') === (after[at] ?? '') && kept > 0 && kept * 2 >= others.length;
}

/** Finds lines after others have inserted, removed and changed some. Null for one that can't be told. */
function lineFollower(before: Cells, after: Cells): (index: number, at: number) => number | null {
  const [old, now] = [before.map(lineKey), after.map(lineKey)];
  const shift = now.length - old.length;
  let start = 0;
  while (start < Math.min(old.length, now.length) && old[start] === now[start]) start++;
  let end = old.length;
  while (end > start && end + shift > start && old[end - 1] === now[end + shift - 1]) end--;
  return (index, at) => {
    if (index < start) return index;
    if (index >= end) return index + shift;
    const found = now.slice(start, end + shift).flatMap((key, line) => (key === old[index] ? [start + line] : []));
    if (found.length === 1 && old[index] !== blankLine) return found[0] ?? null;
    return shift === 0 && isSameLine(before[index] ?? [], after[index] ?? [], at) ? index : null;
  };
}

/**
 * Finds cells after their sheet was changed by others, with the row and the column that they belong to. Null for one that
 * is gone, holds another text, or can't be told from its neighbours.
 */
export function cellFollower(before: Cells, after: Cells): (cell: CellPos) => CellPos | null {
  const followRow = lineFollower(before, after);
  let followColumn: typeof followRow | undefined;
  return ({ row, col }) => {
    const newRow = followRow(row, col);
    if (newRow !== null && (after[newRow]?.[col] ?? '') === (before[row]?.[col] ?? '')) return { row: newRow, col };
    followColumn ??= lineFollower(transposed(before), transposed(after));
    const newCol = followColumn(col, row);
    // Where the columns stand as before, it is the row that can't be told.
    return newCol === null || newCol === col ? null : { row, col: newCol };
  };
}
