/** What to render of one group, and the spacers that stand for the rest of it. */
export interface RowSlice {
  readonly first: number;
  readonly count: number;
  readonly padTop: number;
  readonly padBottom: number;
  /** Items side by side in a grid; 1 in a list. */
  readonly perRow: number;
}

/** The shape of a list's rows. */
export interface RowMetrics {
  /** From the top of one row to the top of the next. */
  readonly pitch: number;
  readonly gap: number;
  readonly perRow: number;
}

/** What the scroller shows: how far it is scrolled, how much of it is in sight, and which way it was scrolled last. */
export interface RowView {
  readonly scrollTop: number;
  readonly height: number;
  readonly isGoingUp: boolean;
}

/** Rows rendered beyond the edge that the view is scrolled to, so that a fast scroll finds them drawn. */
const rowsAhead = 6;
/** Rows kept beyond the other edge. Every row that is there makes each frame of a scroll dearer. */
const rowsBehind = 2;
/** Items rendered before anything is measured, however long the list. */
const firstPaintItems = 32;

/** Height of a spacer for so many rows. The gap after the last of them is the list's own. */
function rowPad(rows: number, { pitch, gap }: RowMetrics): number {
  return rows <= 0 ? 0 : Math.max(0, rows * pitch - gap);
}

/** What is rendered in order to be measured: the start of the first group that has anything. */
export function firstPaintSlices(counts: readonly number[]): readonly RowSlice[] {
  const firstGroup = counts.findIndex((count) => count > 0);
  return counts.map((count, group) => ({
    first: 0,
    count: group === firstGroup ? Math.min(count, firstPaintItems) : 0,
    padTop: 0,
    padBottom: 0,
    perRow: 1,
  }));
}

/** All rows of a short list: they cost less than their coming and going. Null for a longer one. */
export function wholeSlices(counts: readonly number[], perRow = 1): readonly RowSlice[] | null {
  if (counts.reduce((sum, count) => sum + count, 0) > firstPaintItems) return null;
  return counts.map((count) => ({ first: 0, count, padTop: 0, padBottom: 0, perRow }));
}

/** The part of a group that lies in view. `top` is where its first row begins in the scroller's content. */
export function rowSlice(count: number, top: number, metrics: RowMetrics, view: RowView): RowSlice {
  const { pitch, perRow } = metrics;
  const rows = Math.ceil(count / perRow);
  const scrolled = view.scrollTop - top;
  const [above, below] = view.isGoingUp ? [rowsAhead, rowsBehind] : [rowsBehind, rowsAhead];
  const firstRow = clampRow(Math.floor(scrolled / pitch) - above, rows);
  const endRow = clampRow(Math.ceil((scrolled + view.height) / pitch) + below, rows);
  const first = firstRow * perRow;
  const shown = Math.max(0, Math.min(count - first, (endRow - firstRow) * perRow));
  return {
    first,
    count: shown,
    padTop: rowPad(firstRow, metrics),
    padBottom: rowPad(rows - firstRow - Math.ceil(shown / perRow), metrics),
    perRow,
  };
}

/** Where groups begin as long as their places aren't measured: one after the other, without their headings. */
export function estimatedTops(counts: readonly number[], metrics: RowMetrics): readonly number[] {
  let next = 0;
  return counts.map((count) => {
    const top = next;
    next += rowPad(Math.ceil(count / metrics.perRow), metrics);
    return top;
  });
}

function clampRow(row: number, rows: number): number {
  return Math.min(rows, Math.max(0, row));
}

export function sameSlice(a: RowSlice, b: RowSlice): boolean {
  return (
    a.first === b.first &&
    a.count === b.count &&
    a.padTop === b.padTop &&
    a.padBottom === b.padBottom &&
    a.perRow === b.perRow
  );
}
