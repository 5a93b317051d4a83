import type { RefObject } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { scrollParent } from '../../shared/windowedList/scrollParent';
import { type CellPos, indexesBetween } from './cells';
import type { SheetGridProps } from './gridProps';

const sheetOverscanRows = 6;
const sheetOverscanCols = 2;

const unmeasured = {
  rowHeight: 34,
  gutterWidth: 52,
  colWidth: 128,
  width: 0,
  height: 0,
  left: 0,
  top: 0,
  font: '',
  textScale: 1,
};

type Measures = typeof unmeasured;

/** How many pixels a grid is scrolled before it looks for other cells. */
const scrollStep = 16;

/** The first and the last of some rows or columns. */
export interface Span {
  readonly first: number;
  readonly last: number;
}

export interface GridView extends Readonly<Omit<Measures, 'left' | 'top'>> {
  readonly isScrolledLeft: boolean;
  readonly isScrolledDown: boolean;
  /** The rows that exist as elements. */
  readonly rows: Span;
  /** The columns that do so in the heads. */
  readonly cols: Span;
  /**
   * The columns that do so in one row. They come into neighbouring rows one after the other: all at once would take
   * longer than a frame.
   */
  readonly colsIn: (row: number) => Span;
  /** Where a column starts; for the one after the last, the width of all. */
  readonly edge: (col: number) => number;
  /** True when a text is surely no wider than its column, so that the browser needn't clip it. */
  readonly fits: (text: string, col: number) => boolean;
  /** Scrolls just so far that a cell is in view, and not under the heads or the gutter. */
  readonly reveal: (cell: CellPos) => void;
}

function readSizes(grid: Element, scroller: Element): Partial<Measures> {
  const style = getComputedStyle(grid);
  const token = (name: string, otherwise: number) => {
    const value = Number.parseFloat(style.getPropertyValue(name));
    return Number.isFinite(value) && value > 0 ? value : otherwise;
  };
  return {
    rowHeight: token('--orvu-row-table', unmeasured.rowHeight),
    gutterWidth: token('--orvu-sheet-gutter-w', unmeasured.gutterWidth),
    colWidth: token('--orvu-sheet-col-w', unmeasured.colWidth),
    textScale: token('--orvu-text-scale', 1),
    width: scroller.clientWidth,
    height: scroller.clientHeight,
    font: `${style.fontWeight} ${style.fontSize} ${style.fontFamily}`,
  };
}

/** On both sides together. */
const cellPadding = 17;
const pen = document.createElement('canvas').getContext('2d');

/** How wide a text may be at most. Digits of one width and a font that is still loading may differ from the measured ones. */
function greatestWidth(text: string, font: string): number {
  if (!pen) return Infinity;
  if (pen.font !== font) pen.font = font;
  return 1.1 * pen.measureText(text).width;
}

function columnAt(edges: Float64Array, x: number): number {
  let [low, high] = [0, edges.length - 2];
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    if ((edges[middle] ?? 0) <= x) low = middle;
    else high = middle - 1;
  }
  return low;
}

/** Measures a grid, follows its scrolling, and works out which cells are to be drawn. */
export function useGridView(
  grid: RefObject<HTMLElement | null>,
  { tab: { rows, cols }, widths }: SheetGridProps,
): GridView {
  const [measures, setMeasures] = useState(unmeasured);
  const scrollerRef = useRef<HTMLElement | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another extent may have moved the scroller
  useLayoutEffect(() => {
    const element = grid.current;
    if (!element) return;
    const scroller = scrollParent(element);
    scrollerRef.current = scroller;
    const update = (sizes: Partial<Measures>) => {
      const change = {
        ...sizes,
        left: Math.ceil(scroller.scrollLeft / scrollStep) * scrollStep,
        top: Math.ceil(scroller.scrollTop / scrollStep) * scrollStep,
      };
      setMeasures((old) =>
        Object.entries(change).every(([name, value]) => Reflect.get(old, name) === value) ? old : { ...old, ...change },
      );
    };
    const onScroll = () => update({});
    const measure = () => update(readSizes(element, scroller));
    const observer = new ResizeObserver(measure);
    observer.observe(scroller);
    scroller.addEventListener('scroll', onScroll, { passive: true });
    measure();
    return () => {
      observer.disconnect();
      scroller.removeEventListener('scroll', onScroll);
    };
  }, [grid, rows, cols]);

  const { rowHeight, gutterWidth, colWidth, width, height, left, top, font, textScale } = measures;
  const edges = useMemo(() => {
    let sum = 0;
    return Float64Array.from(indexesBetween(0, cols), (col) => {
      if (col > 0) sum += widths[col - 1] ?? colWidth;
      return sum;
    });
  }, [widths, colWidth, cols]);
  const edge = (col: number) => edges[Math.min(col, cols)] ?? 0;

  const firstRow = Math.max(0, Math.floor(top / rowHeight) - sheetOverscanRows);
  const lastRow = Math.min(rows, firstRow + Math.ceil(height / rowHeight) + 2 * sheetOverscanRows) - 1;
  const colsWith = (beyond: number): Span => ({
    first: columnAt(edges, left - beyond),
    last: Math.min(cols - 1, columnAt(edges, left + width - gutterWidth + beyond)),
  });
  const colsIn = (row: number) => colsWith(colWidth * (1 + (row % 8) / 8));

  const fits = (text: string, col: number) =>
    text === '' || greatestWidth(text, font) * textScale <= edge(col + 1) - edge(col) - cellPadding;

  const reveal = ({ row, col }: CellPos) => {
    const scroller = scrollerRef.current;
    if (!scroller) return;
    const banner = grid.current?.querySelector('.orvu-sheet-oversized')?.clientHeight ?? 0;
    const y = banner + row * rowHeight;
    scroller.scrollTo(
      Math.min(edge(col), Math.max(scroller.scrollLeft, gutterWidth + edge(col + 1) - scroller.clientWidth)),
      Math.min(y, Math.max(scroller.scrollTop, y + 2 * rowHeight - scroller.clientHeight)),
    );
  };
  return {
    ...measures,
    isScrolledLeft: left > 0,
    isScrolledDown: top > 0,
    rows: { first: firstRow, last: lastRow },
    cols: colsWith(colWidth * sheetOverscanCols),
    colsIn,
    edge,
    fits,
    reveal,
  };
}
