/*
 * Draws the anchor's year as twelve small month grids in one scrolling list. The items are grouped
 * by day once per render; `month` lays out each grid, and `dayButton` looks up its day in that
 * grouping to choose the dots and the count in the label. After layout, an effect scrolls the
 * anchor's month to the middle.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { viewRange } from '../../shared/dates/calendarRanges';
import { longDateLabel, monthNames, weekdayNames } from '../../shared/dates/dayLabels';
import {
  daysInRange,
  formatIsoDate,
  type IsoDate,
  isoDateParts,
  monthGridRange,
  type WeekStart,
} from '../../shared/dates/days';
import { pluralize } from '../../shared/text/countTexts';
import { type CalendarItem, itemsByDay } from '../calendarItem';
import { ItemDot } from '../ItemDot';

interface YearViewProps {
  readonly anchor: IsoDate;
  readonly today: IsoDate;
  /** Of the whole year. */
  readonly items: readonly CalendarItem[];
  readonly weekStart: WeekStart;
  readonly onDay: (day: IsoDate) => void;
  readonly onMonth: (firstDay: IsoDate) => void;
}

/** How many dots stand for so many items. */
function yearDotCount(items: number): number {
  // 0 items give no dot, 1 gives one, 2 to 4 give two, and 5 or more give three.
  return items >= 5 ? 3 : Math.min(items, 2);
}

/** The kind that most of the items have; of equals, the one met first. */
function dominantKind(items: readonly CalendarItem[]): CalendarItem['kind'] {
  const counts = new Map<CalendarItem['kind'], number>();
  for (const { kind } of items) counts.set(kind, (counts.get(kind) ?? 0) + 1);
  // A map keeps the order of insertion and the sort is stable, which settles ties: note, task,
  // task, note counts 2 each, and `note` wins. An empty list falls back to `note`.
  return [...counts].sort(([, a], [, b]) => b - a)[0]?.[0] ?? 'note';
}

/** Twelve small months, with dots under the days that hold something. */
export function YearView({ anchor, today, items, weekStart, onDay, onMonth }: YearViewProps) {
  const [year, shownMonth] = isoDateParts(anchor);
  const months = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const list = months.current;
    // Months count from 1 and children from 0; this relies on the sections being the list's direct
    // children, in calendar order.
    const shown = list?.children[shownMonth - 1];
    if (!list || !shown) return;
    const [outer, inner] = [list.getBoundingClientRect(), shown.getBoundingClientRect()];
    // With the list at top 100 and 600 high, and the month at top 900 and 200 high, this adds 800
    // - 200 = 600, which leaves 200 above and below the month. The browser limits the value at
    // both ends of the list.
    list.scrollTop += inner.top - outer.top - (outer.height - inner.height) / 2;
  }, [shownMonth]);
  const byDay = itemsByDay(items, viewRange('year', anchor));

  function dayButton(day: IsoDate) {
    const own = byDay.get(day) ?? [];
    // All dots of a day share this kind, so they tell how much there is, not which kinds are
    // mixed.
    const kind = dominantKind(own);
    const contents = own.length > 0 ? ` · ${pluralize(own.length, 'item')}` : '';
    return (
      <button
        key={day}
        type="button"
        class={classNames('orvu-cal-mini-day', day === today && 'is-today')}
        title={day + contents}
        aria-label={longDateLabel(day, true) + contents}
        aria-current={day === today ? 'date' : undefined}
        onClick={() => onDay(day)}
      >
        <span>{isoDateParts(day)[2]}</span>
        {['first', 'second', 'third'].slice(0, yearDotCount(own.length)).map((dot) => (
          <ItemDot key={dot} kind={kind} />
        ))}
      </button>
    );
  }

  function month(name: string, index: number) {
    const first = formatIsoDate(year, index + 1, 1);
    // The range can reach into the neighbouring months. Those days become empty cells, which keep
    // the dates under their weekdays; the test compares the year and month, such as 2025-03.
    const days = daysInRange(monthGridRange(first, weekStart));
    return (
      <section key={name} class="orvu-cal-mini">
        <button type="button" class="orvu-cal-mini-title" onClick={() => onMonth(first)}>
          {name}
        </button>
        {weekdayNames(weekStart).map((weekday) => (
          <span key={weekday} aria-hidden="true">
            {weekday[0]}
          </span>
        ))}
        {days.map((day) => (day.startsWith(first.slice(0, 7)) ? dayButton(day) : <span key={day} />))}
      </section>
    );
  }

  return (
    <div ref={months} class="orvu-cal-year">
      {monthNames.map(month)}
    </div>
  );
}
