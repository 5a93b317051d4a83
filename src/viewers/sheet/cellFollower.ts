import type { CellPos } from './cells';
import type { TextRows } from './cellTexts';

function transposed(cells: TextRows): TextRows {
  const width = cells.reduce((most, { length }) => Math.max(most, length), 0);
  return Array.from({ length: width }, (_, col) => cells.map((row) => row[col] ?? ''));
}

/** Inserting and removing lines rewrites formulas, so they tell nothing. */
const isTelling = (text: string) => text !== '' && !text.startsWith('=');

/** Each text with the line that it stands in, or null when several have it. */
function linesByText(lines: TextRows): ReadonlyMap<string, number | null> {
  const found = new Map<string, number | null>();
  for (const [index, texts] of lines.entries()) {
    for (const text of texts.filter(isTelling)) {
      found.set(text, !found.has(text) || found.get(text) === index ? index : null);
    }
  }
  return found;
}

const usedLength = (lines: TextRows) => lines.findLastIndex((texts) => texts.some((text) => text !== '')) + 1;

interface Line {
  readonly index: number;
  /** Whether it is the one from before, and not another that stands in its place. */
  readonly isSame: boolean;
}

/**
 * Finds lines after others have inserted, removed, moved and changed some: by the texts that only they have, most of which
 * must still stand together. Where they don't tell, by the neighbours. Null for a line that is gone.
 */
function lineFollower(before: TextRows, after: TextRows): (index: number) => Line | null {
  const [old, now] = [linesByText(before), linesByText(after)];
  const [oldEnd, newEnd] = [usedLength(before), usedLength(after)];

  /** Where the texts that only this line had stand now, with the part of them that does. */
  function byText(index: number): { readonly line: number; readonly part: number } | null {
    const own = new Set(before[index]?.filter((text) => old.get(text) === index));
    const votes = new Map<number, number>();
    for (const text of own) {
      const line = now.get(text) ?? null;
      if (line !== null) votes.set(line, (votes.get(line) ?? 0) + 1);
    }
    const [line, count] = [...votes].reduce((most, vote) => (vote[1] > most[1] ? vote : most), [-1, 0]);
    return own.size === 0 ? null : { line, part: count / own.size };
  }

  /** Of the nearest line in a direction that is found by its texts, else of the edge of the data: both its places. */
  function neighbour(index: number, step: 1 | -1): readonly [before: number, after: number] {
    for (let at = index + step; at >= 0 && at < oldEnd; at += step) {
      const found = byText(at);
      if (found && found.part > 0.5) return [at, found.line];
    }
    return step < 0 ? [-1, -1] : [oldEnd, newEnd];
  }

  return (index) => {
    if (index >= oldEnd) return { index: index - oldEnd + newEnd, isSame: true };
    const found = byText(index);
    if (found && found.part > 0.5) return { index: found.line, isSame: true };
    const [[above, newAbove], [below, newBelow]] = [neighbour(index, -1), neighbour(index, 1)];
    if (below - above !== newBelow - newAbove) return null;
    const line = index - above + newAbove;
    return { index: line, isSame: !found || (found.part === 0.5 && found.line === line) };
  };
}

/** Where a cell stands, and whether its row and column are still the ones that it belongs to. */
type Place = CellPos & { readonly isSame: boolean };

/** Finds the places of cells after their sheet was changed by others, whatever they hold now. Null for one that is gone. */
export function placeFollower(before: TextRows, after: TextRows): (cell: CellPos) => Place | null {
  const followRow = lineFollower(before, after);
  const followColumn = lineFollower(transposed(before), transposed(after));
  return (cell) => {
    const [row, col] = [followRow(cell.row), followColumn(cell.col)];
    return row && col && { row: row.index, col: col.index, isSame: row.isSame && col.isSame };
  };
}

/** Finds cells that still hold their text, in the row and the column that they belong to. Null for all others. */
export function cellFollower(
  before: TextRows,
  after: TextRows,
  placeOf = placeFollower(before, after),
): (cell: CellPos) => CellPos | null {
  return (cell) => {
    const { row = -1, col = -1, isSame } = placeOf(cell) ?? {};
    return isSame && (after[row]?.[col] ?? '') === (before[cell.row]?.[cell.col] ?? '') ? { row, col } : null;
  };
}
