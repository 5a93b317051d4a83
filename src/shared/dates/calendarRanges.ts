/*
 * One table holds, for each calendar view, the days it shows and how far a step moves, and
 * everything else here reads from it. `viewRange` and `stepDate` look a view up directly;
 * `rangeTitle` goes through `viewRange` only where the anchor day alone doesn't give the title.
 * The factories at the bottom return range functions that remember their count of days or weeks.
 * Days stay YYYY-MM-DD texts throughout, and ranges include both ends.
 */
import { longDateLabel, monthNames, monthShortNames } from './dayLabels';
import {
  addDays,
  addMonths,
  type DateRange,
  type IsoDate,
  isoDateParts,
  monthGridRange,
  startOfWeek,
  type WeekStart,
} from './days';

/** The calendar's views, in the order of every list of them. */
export const calendarViews = ['day', '3days', 'week', '2weeks', 'month', 'year', 'agenda', 'journal'] as const;

export type CalendarViewKind = (typeof calendarViews)[number];

interface CalendarMode {
  readonly label: string;
  readonly icon: string;
  /** The key that picks it. */
  readonly key: string;
  /** What the view shows around a day. */
  readonly range: (day: IsoDate, weekStart: WeekStart) => DateRange;
  /** What "next" moves by. */
  readonly step: { readonly days: number } | { readonly months: number };
}

/**
 * The factories are called while the module loads. That works because function declarations are
 * hoisted; turned into `const` arrows below this table, they would throw here. The `Record` type
 * makes a view without an entry a type error.
 */
export const calendarRangeModes: Readonly<Record<CalendarViewKind, CalendarMode>> = {
  day: { label: 'Day', icon: 'sun', key: 'D', range: daysFrom(1), step: { days: 1 } },
  '3days': { label: '3 days', icon: 'columns-3', key: '3', range: daysFrom(3), step: { days: 3 } },
  week: { label: 'Week', icon: 'calendar-range', key: 'W', range: weeks(1), step: { days: 7 } },
  '2weeks': { label: '2 weeks', icon: 'calendar-days', key: '2', range: weeks(2), step: { days: 14 } },
  month: { label: 'Month', icon: 'calendar', key: 'M', range: monthGridRange, step: { months: 1 } },
  year: { label: 'Year', icon: 'grid-3x3', key: 'Y', range: wholeYear, step: { months: 12 } },
  agenda: { label: 'Agenda', icon: 'list', key: 'A', range: daysFrom(14), step: { days: 14 } },
  journal: { label: 'Journal', icon: 'book-open', key: 'J', range: daysUpTo(14), step: { days: 14 } },
};

/** The days that a view shows around a day. */
export function viewRange(view: CalendarViewKind, day: IsoDate, weekStart: WeekStart = 'monday'): DateRange {
  return calendarRangeModes[view].range(day, weekStart);
}

/** The day some periods of the view later, or earlier. */
export function stepDate(view: CalendarViewKind, day: IsoDate, steps: number): IsoDate {
  const { step } = calendarRangeModes[view];
  // The steps are multiplied before moving, because a month step can shorten the day. Two months
  // from 2024-01-31 is 2024-03-31, while two single steps would pass through 2024-02-29 and end on
  // 2024-03-29. Negative steps go back.
  return 'days' in step ? addDays(day, step.days * steps) : addMonths(day, step.months * steps);
}

/** What the bar above a calendar calls the days around `anchor`: "March 2026", "Jun 3 – 9, 2026". */
export function rangeTitle(view: CalendarViewKind, anchor: IsoDate, weekStart: WeekStart = 'monday'): string {
  const [year, month] = isoDateParts(anchor);
  // The month's range is a six-week grid that reaches into neighbouring months, so its title has
  // to come from the anchor.
  if (view === 'month') return `${monthNames[month - 1]} ${year}`;
  if (view === 'year') return String(year);
  if (view === 'day') return longDateLabel(anchor, true);
  return spanTitle(viewRange(view, anchor, weekStart));
}

function spanTitle({ from, to }: DateRange): string {
  const [firstYear, firstMonth] = isoDateParts(from);
  const [lastYear, lastMonth, lastDay] = isoDateParts(to);
  if (firstYear !== lastYear) return `${monthAndDay(from)}, ${firstYear} – ${monthAndDay(to)}, ${lastYear}`;
  // The month is named again only when it changes: "Jun 1 – 7, 2026", but "Sep 28 – Oct 4, 2026".
  return `${monthAndDay(from)} – ${firstMonth === lastMonth ? lastDay : monthAndDay(to)}, ${lastYear}`;
}

function monthAndDay(day: IsoDate): string {
  const [, month, dayOfMonth] = isoDateParts(day);
  return `${monthShortNames[month - 1]} ${dayOfMonth}`;
}

function daysFrom(count: number) {
  return (day: IsoDate): DateRange => ({ from: day, to: addDays(day, count - 1) });
}

function daysUpTo(count: number) {
  // Both ends count, so 14 days up to 2024-02-28 begin 13 days earlier, on 2024-02-15.
  return (day: IsoDate): DateRange => ({ from: addDays(day, 1 - count), to: day });
}

function weeks(count: number) {
  // The day is first moved back to the start of its week: two weeks around 2024-02-28, with weeks
  // from Monday, run from 2024-02-26 to 2024-03-10.
  return (day: IsoDate, weekStart: WeekStart): DateRange => daysFrom(count * 7)(startOfWeek(day, weekStart));
}

function wholeYear(day: IsoDate): DateRange {
  const year = day.slice(0, 4);
  return { from: `${year}-01-01`, to: `${year}-12-31` };
}
