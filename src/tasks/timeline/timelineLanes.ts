import { allDayLanes } from '../../shared/dates/allDayLanes';
import { type DateRange, daysBetween, isRealDay } from '../../shared/dates/days';
import type { TaskRecord } from '../../state/tasks/taskRecord';

/** Indexes of days in the window, both included. */
interface Span {
  readonly start: number;
  readonly end: number;
}

export interface TimelineBar extends Span {
  readonly task: TaskRecord;
  readonly lane: number;
}

/** The days of the window between a task's two dates, whichever is earlier. Null when it has none there. */
export function timelineSpan({ scheduled, due }: TaskRecord, window: DateRange, lastIndex: number): Span | null {
  const offsets = [scheduled, due].flatMap((day) => (day && isRealDay(day) ? [daysBetween(window.from, day)] : []));
  const [start, end] = [Math.min(...offsets), Math.max(...offsets)];
  if (offsets.length === 0 || end < 0 || start > lastIndex) return null;
  return { start: Math.max(0, start), end: Math.min(lastIndex, end) };
}

/** The bars of the tasks that reach into the window, each in a lane where it covers no other. */
export function timelineLanes(tasks: readonly TaskRecord[], window: DateRange, lastIndex: number): TimelineBar[] {
  const bars = tasks
    .flatMap((task) => {
      const span = timelineSpan(task, window, lastIndex);
      return span ? [{ task, ...span }] : [];
    })
    .sort((a, b) => a.start - b.start || a.end - b.end);
  const lanes = allDayLanes(bars);
  return bars.map((bar, index) => ({ ...bar, lane: lanes[index] ?? 0 }));
}
