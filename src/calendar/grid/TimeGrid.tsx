import { useLayoutEffect, useRef } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { minutesToClock } from '../../shared/dates/clockTexts';
import { weekdayShortNames } from '../../shared/dates/dayLabels';
import { daysInRange, weekdayIndex } from '../../shared/dates/days';
import { ListEnd, useGrowingCount } from '../../shared/growingList';
import { holdScrolling } from '../../shared/pointerDrag';
import { type CalendarItem, isOfOneDay, itemsByDay } from '../calendarItem';
import { DayNumber } from './DayNumber';
import { hourPx, spanIn, spanLanes } from './gridLayout';
import { dayCellProps, type GridProps, type GridState, isDropDay, useGridState } from './gridState';
import { HourColumn } from './HourColumn';
import { SpanBars } from './SpanBars';

const hourLabels = Array.from({ length: 24 }, (_, hour) => (hour === 0 ? '' : minutesToClock(hour * 60)));

/** Of the band over the hours, which scrolls. */
const lanesInSight = 6;

const isBar = (item: CalendarItem) => item.allDay || !isOfOneDay(item);

function AllDayBand({ window, items, grid }: Pick<GridProps, 'window' | 'items'> & { readonly grid: GridState }) {
  const { bars, laneCount } = spanLanes(items, window);
  const { count, grow } = useGrowingCount(lanesInSight);
  const ghost = grid.draft?.allDay ? spanIn(window, grid.draft.day, grid.draft.endDay) : null;
  return (
    <div class="orvu-cal-allday" style={{ '--rows': Math.max(1, laneCount) + (ghost ? 1 : 0) }}>
      <span class="orvu-cal-gutter">All day</span>
      {daysInRange(window).map((day, index) => (
        <div
          key={day}
          class={classNames('orvu-cal-cell', isDropDay(grid, day) && 'is-drop')}
          style={{ gridColumn: index + 2 }}
          {...dayCellProps(grid, day)}
        />
      ))}
      <SpanBars bars={bars.filter(({ lane }) => lane < count)} grid={grid} row={1} column={2} />
      {count < laneCount && <ListEnd key={count} onNear={grow} row={count} />}
      {ghost && (
        <div
          class="orvu-cal-ghost"
          style={{ gridRow: `${laneCount + 1}`, gridColumn: `${ghost.start + 2} / ${ghost.end + 3}` }}
        >
          New event
        </div>
      )}
    </div>
  );
}

/** Days side by side with their hours. What has no time, or passes midnight, lies in a band above them. */
export function TimeGridView(props: GridProps & { readonly hourStart: number }) {
  const { window, items, today, hourStart, onOpenDay } = props;
  const grid = useGridState(props);
  const hours = useRef<HTMLDivElement>(null);
  const days = daysInRange(window);
  const byDay = itemsByDay(
    items.filter((item) => !isBar(item)),
    window,
  );

  useLayoutEffect(() => {
    if (hours.current) hours.current.scrollTop = hourStart * hourPx;
  }, [hourStart]);

  return (
    <div
      class="orvu-cal-time"
      style={{ '--days': days.length, '--hour': `${hourPx}px` }}
      onTouchMove={grid.editable ? holdScrolling : undefined}
    >
      <div class="orvu-cal-head">
        <span />
        {days.map((day) => (
          <div key={day} class="orvu-cal-day">
            <span>{weekdayShortNames[weekdayIndex(day)]}</span>
            <DayNumber day={day} today={today} onOpenDay={onOpenDay} />
          </div>
        ))}
      </div>
      <AllDayBand window={window} items={items.filter(isBar)} grid={grid} />
      <div
        ref={hours}
        class={classNames('orvu-cal-hours', grid.drag && 'is-dragging')}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        tabIndex={0}
      >
        <div class="orvu-cal-gutter">
          {hourLabels.map((label) => (
            <span key={label}>{label}</span>
          ))}
        </div>
        {days.map((day) => (
          <HourColumn key={day} day={day} items={byDay.get(day) ?? []} grid={grid} />
        ))}
      </div>
    </div>
  );
}
