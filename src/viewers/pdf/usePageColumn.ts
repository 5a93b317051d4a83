import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { clampNumber } from '../../shared/recordRules';
import type { PdfPageBox } from './PdfPage';

/** The space around the column of pages, in pixels. */
export const pageInset = 8;
/** For the number below each page. */
const numberRoom = 24;
/** Pages drawn beyond both edges of the view. */
const pagesBeyond = 3;

/** Where each page begins in the scroller, and where the last one ends. */
function topsOf(boxes: readonly PdfPageBox[]): readonly number[] {
  let top = pageInset;
  return [top, ...boxes.map(({ h }) => (top += h + numberRoom))];
}

/** A part of the column, in pages from 0. */
interface Pages {
  readonly first: number;
  readonly end: number;
}

/**
 * Knows which pages of a column are in view, and keeps the place when the pages get another size. They needn't be of one
 * size: what is drawn follows from their heights alone, never from what is drawn already.
 */
export function usePageColumn(scroller: { readonly current: HTMLElement | null }, boxes: readonly PdfPageBox[]) {
  const tops = useMemo(() => topsOf(boxes), [boxes]);
  const [current, setCurrent] = useState(1);
  const [{ first, end }, setShown] = useState<Pages>({ first: 0, end: 0 });
  /** The page at the upper edge, and how much of it is above that. */
  const place = useRef({ page: 0, part: 0 });
  /** The last pages may fit into the view together: the one that was asked for is the current one until somebody scrolls. */
  const asked = useRef<{ readonly number: number; readonly scrollTop: number } | null>(null);
  const count = boxes.length;

  const topOf = (page: number) => tops[clampNumber(page, 0, count)] ?? 0;
  const pageAt = (y: number) =>
    clampNumber(
      tops.findLastIndex((top) => top <= y),
      0,
      count - 1,
    );

  const follow = () => {
    if (!scroller.current || count === 0) return;
    const { scrollTop, clientHeight } = scroller.current;
    const page = pageAt(scrollTop);
    const part = Math.max(0, (scrollTop - topOf(page)) / (topOf(page + 1) - topOf(page)));
    place.current = { page, part };
    if (asked.current?.scrollTop !== scrollTop) asked.current = null;
    setCurrent(asked.current?.number ?? Math.min(count, page + Math.round(part) + 1));
    const next = {
      first: Math.max(0, page - pagesBeyond),
      end: Math.min(count, pageAt(scrollTop + clientHeight) + 1 + pagesBeyond),
    };
    setShown((before) => (before.first === next.first && before.end === next.end ? before : next));
  };

  const goTo = (wanted: number) => {
    if (!scroller.current || count === 0) return;
    const number = clampNumber(wanted, 1, count);
    scroller.current.scrollTop = number <= 1 ? 0 : topOf(number - 1);
    asked.current = { number, scrollTop: scroller.current.scrollTop };
    follow();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another column needs its place again
  useLayoutEffect(() => {
    const { page, part } = place.current;
    if (asked.current) goTo(asked.current.number);
    else if (scroller.current && page + part > 0) {
      scroller.current.scrollTop = topOf(page) + part * (topOf(page + 1) - topOf(page));
    }
    follow();
    const observer = new ResizeObserver(follow);
    if (scroller.current) observer.observe(scroller.current);
    return () => observer.disconnect();
  }, [tops]);

  return {
    current,
    /** Of the pages to draw, from 1. */
    numbers: Array.from({ length: Math.max(0, Math.min(end, count) - first) }, (_, offset) => first + offset + 1),
    padTop: topOf(first) - topOf(0),
    padBottom: topOf(count) - topOf(end),
    follow,
    goTo,
  };
}
