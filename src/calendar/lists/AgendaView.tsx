/*
 * Lists the dated items of a window day by day and leaves out days that hold nothing. Items are
 * grouped by day, then the days are walked in order while a budget of lines runs down. Once it is
 * spent, a marker at the end of the list asks for a larger count, and the next render walks the
 * days again with it.
 */
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { weekdayShortNames } from '../../shared/dates/dayLabels';
import { daysInRange, type IsoDate, weekdayIndex } from '../../shared/dates/days';
import { ListEnd, useGrowingCount } from '../../shared/growingList';
import { type CalendarItem, itemKey, itemsByDay, itemTimeText } from '../calendarItem';
import { DayNumber } from '../grid/DayNumber';
import { EventChip } from '../grid/EventChip';
import type { GridProps } from '../grid/gridState';

/** A line is half as high as a card. */
const linesOfCard = 2;

/**
 * An event or all-day item takes the shared text; a timed note or task shows just its start.
 */
function timeOf(item: CalendarItem): string | undefined {
  return item.kind === 'event' || item.allDay ? itemTimeText(item) : item.startAt;
}

/** The days of a window that hold something, each with its items. */
export function AgendaView({ window, items, today, editable, onOpenDay }: Omit<GridProps, 'draft' | 'onDraft'>) {
  const byDay = itemsByDay(items, window);
  // Stands before the early return, since hooks must run in the same order on each render.
  const { count, grow } = useGrowingCount();
  if (byDay.size === 0) {
    const body = 'No note in this window carries a date, in its properties or in its text.';
    return <NoticeBlock icon="calendar" title="Nothing dated" body={body} />;
  }
  const days: (readonly [IsoDate, readonly CalendarItem[]])[] = [];
  // The budget counts items, not days. A count of 10 gives 20 lines, so days of 12 and 15 items
  // show 12 and 8, and later days none.
  let left = count * linesOfCard;
  for (const day of daysInRange(window)) {
    const drawn = byDay.get(day)?.slice(0, left) ?? [];
    if (drawn.length > 0) days.push([day, drawn]);
    // A slice holds at most `left` items, so this stops at exactly 0, which the test for the end
    // marker relies on.
    left -= drawn.length;
  }
  return (
    <div class="orvu-cal-agenda">
      {days.map(([day, drawn]) => (
        <section key={day} class="orvu-cal-agenda-day">
          <header>
            <DayNumber day={day} today={today} onOpenDay={onOpenDay} />
            <span>{`${weekdayShortNames[weekdayIndex(day)]} · ${day}`}</span>
          </header>
          {drawn.map((item) => (
            <EventChip
              key={itemKey(item)}
              class="mod-row"
              item={item}
              today={today}
              editable={editable}
              time={timeOf(item)}
            />
          ))}
        </section>
      ))}
      {left === 0 && <ListEnd key={count} onNear={grow} />}
    </div>
  );
}
