import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { weekdayShortNames } from '../../shared/dates/dayLabels';
import { daysInRange, weekdayIndex } from '../../shared/dates/days';
import { type CalendarItem, itemKey, itemsByDay, itemTimeText } from '../calendarItem';
import { DayNumber } from '../grid/DayNumber';
import { EventChip } from '../grid/EventChip';
import type { GridProps } from '../grid/gridState';

function timeOf(item: CalendarItem): string | undefined {
  return item.kind === 'event' || item.allDay ? itemTimeText(item) : item.startAt;
}

/** The days of a window that hold something, each with its items. */
export function AgendaView({ window, items, today, editable, onOpenDay }: Omit<GridProps, 'draft' | 'onDraft'>) {
  const byDay = itemsByDay(items, window);
  if (byDay.size === 0) {
    const body = 'No note in this window carries a date, in its properties or in its text.';
    return <NoticeBlock icon="calendar" title="Nothing dated" body={body} />;
  }
  return (
    <div class="orvu-cal-agenda">
      {daysInRange(window)
        .filter((day) => byDay.has(day))
        .map((day) => (
          <section key={day} class="orvu-cal-agenda-day">
            <header>
              <DayNumber day={day} today={today} onOpenDay={onOpenDay} />
              <span>{`${weekdayShortNames[weekdayIndex(day)]} · ${day}`}</span>
            </header>
            {byDay.get(day)?.map((item) => (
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
    </div>
  );
}
