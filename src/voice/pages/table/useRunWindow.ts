import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { clampNumber } from '../../../shared/recordRules';
import { scrollParent } from '../../../shared/windowedList/scrollParent';
import type { DayRun } from '../../meetingIndex/meetingDays';

/** The stretch of the table to draw, from the top of its first day, and the heights of its two kinds of rows. */
interface View {
  readonly from: number;
  readonly to: number;
  readonly day: number;
  readonly row: number;
}

/** What is drawn of a run: its day row if `hasDay`, and the records from `first` up to `end`. */
interface RunSlice {
  readonly run: DayRun;
  readonly index: number;
  readonly hasDay: boolean;
  readonly first: number;
  readonly end: number;
}

/** The stretch moves in steps of about a row, so that no frame has to draw many. */
const step = 60;
/** How far it reaches beyond the screen at least, so that a fast scroll finds the rows drawn. */
const beyond = 240;

function sliceRuns(runs: readonly DayRun[], { from: wantedFrom, to: wantedTo, day, row }: View) {
  const height = runs.reduce((sum, { items }) => sum + day + items.length * row, 0);
  // A list that has just become shorter may end above the stretch.
  const from = Math.min(wantedFrom, height - (wantedTo - wantedFrom));
  const to = Math.max(wantedTo, beyond);
  const slices: RunSlice[] = [];
  let [top, padTop, drawn] = [0, 0, 0];
  for (const [index, run] of runs.entries()) {
    if (top >= to) break;
    const count = run.items.length;
    const hasDay = top + day > from;
    const first = clampNumber(Math.floor((from - top - day) / row), 0, count);
    const end = clampNumber(Math.ceil((to - top - day) / row), first, count);
    padTop += hasDay ? 0 : day + first * row;
    drawn += (hasDay ? day : 0) + (end - first) * row;
    if (hasDay || end > first) slices.push({ run, index, hasDay, first, end });
    top += day + count * row;
  }
  return { slices, padTop, padBottom: height - padTop - drawn };
}

/**
 * Which rows of the table are near the screen. Unlike `useRowWindow`, which keeps every group's heading on the page,
 * it leaves those out too: there may be as many days as meetings.
 */
export function useRunWindow(runs: readonly DayRun[]) {
  const table = useRef<HTMLTableElement>(null);
  const [view, setView] = useState<View>({ from: 0, to: innerHeight + beyond, day: 32, row: 60 });
  useLayoutEffect(() => {
    const element = table.current;
    if (!element) return;
    const scroller = scrollParent(element);
    const heightOf = (selector: string) => element.querySelector(selector)?.getBoundingClientRect().height;
    const follow = () => {
      const origin = (element.tHead ?? element).getBoundingClientRect().bottom;
      const top = Math.max(0, scroller.getBoundingClientRect().top) - origin;
      const from = Math.floor(top / step) * step - beyond;
      const to = from + innerHeight + step + 2 * beyond;
      const [day, row] = [heightOf('.orvu-voice-dayrow'), heightOf('.orvu-voice-row')];
      setView((old) => {
        const next = { from, to, day: day || old.day, row: row || old.row };
        // Heights read far from the top differ by rounding.
        const isSameShape = Math.abs(next.day - old.day) + Math.abs(next.row - old.row) < 0.1;
        if (!isSameShape) return next;
        return from === old.from && to === old.to ? old : { ...old, from, to };
      });
    };
    const sizes = new ResizeObserver(() => requestAnimationFrame(follow));
    sizes.observe(element);
    sizes.observe(scroller);
    follow();
    const listening = new AbortController();
    document.addEventListener('scroll', follow, { capture: true, passive: true, signal: listening.signal });
    return () => {
      sizes.disconnect();
      listening.abort();
    };
  }, []);
  return { table, ...sliceRuns(runs, view) };
}
