import { classNames } from '../../shared/classNames';
import { longDateLabel, weekdayNames } from '../../shared/dates/dayLabels';
import { addDays, daysInRange, type IsoDate, type WeekStart, weekdayIndex } from '../../shared/dates/days';
import { holdScrolling } from '../../shared/pointerDrag';
import { type CalendarItem, isOfOneDay, itemKey, itemsByDay } from '../calendarItem';
import { DayNumber } from './DayNumber';
import { EventChip } from './EventChip';
import { spanLanes } from './gridLayout';
import {
  dayCellProps,
  dayChipProps,
  type GridProps,
  type GridState,
  isCarried,
  isDropDay,
  useGridState,
} from './gridState';
import { SpanBars } from './SpanBars';

interface MonthGridProps extends GridProps {
  readonly weekStart: WeekStart;
  /** YYYY-MM: days of other months step back. */
  readonly month: string | null;
  /** Asked for the items of a day that has no room for all. */
  readonly onMore: (day: IsoDate) => void;
}

interface DayListProps extends Pick<MonthGridProps, 'onMore'> {
  readonly day: IsoDate;
  readonly column: number;
  readonly items: readonly CalendarItem[];
  readonly grid: GridState;
}

const listedChips = 4;

function DayList({ day, column, items, grid, onMore }: DayListProps) {
  const { draft } = grid;
  return (
    <div class="orvu-cal-list" style={{ gridColumn: column }} {...dayCellProps(grid, day)}>
      {items.slice(0, listedChips).map((item) => (
        <EventChip key={itemKey(item)} {...dayChipProps(grid, item)} class={isCarried(grid, item) && 'is-carried'} />
      ))}
      {items.length > listedChips && (
        <button
          type="button"
          class="orvu-cal-more"
          aria-label={`${items.length - listedChips} more, ${longDateLabel(day)}`}
          onClick={() => onMore(day)}
        >
          {`${items.length - listedChips} more`}
        </button>
      )}
      {draft && draft.day <= day && day <= draft.endDay && <div class="orvu-cal-ghost">New event</div>}
    </div>
  );
}

/** Whole weeks, a row each: items of several days as bars, the others listed in their day. */
export function MonthGridView(props: MonthGridProps) {
  const { window, items, today, weekStart, month, onOpenDay, onMore } = props;
  const grid = useGridState(props);
  const longItems = items.filter((item) => !isOfOneDay(item));
  const byDay = itemsByDay(items.filter(isOfOneDay), window);

  function week(from: IsoDate) {
    const run = { from, to: addDays(from, 6) };
    const days = daysInRange(run);
    const { bars, laneCount } = spanLanes(longItems, run);
    return (
      <div class="orvu-cal-week" style={{ '--lanes': ' var(--orvu-cal-bar)'.repeat(laneCount) || undefined }}>
        {days.map((day, index) => (
          <div
            key={weekdayIndex(day)}
            class={classNames(
              'orvu-cal-cell',
              month && !day.startsWith(month) && 'is-outside',
              isDropDay(grid, day) && 'is-drop',
            )}
            style={{ gridColumn: index + 1 }}
            {...dayCellProps(grid, day)}
          >
            <DayNumber day={day} today={today} onOpenDay={onOpenDay} />
          </div>
        ))}
        <SpanBars bars={bars} grid={grid} row={2} column={1} />
        {days.map((day, index) => (
          <DayList
            key={`list ${weekdayIndex(day)}`}
            day={day}
            column={index + 1}
            items={byDay.get(day) ?? []}
            grid={grid}
            onMore={onMore}
          />
        ))}
      </div>
    );
  }

  // Nothing is keyed by its date: a step to another month fills the same cells.
  return (
    <>
      <div class="orvu-cal-weekdays">
        {weekdayNames(weekStart).map((name) => (
          <span key={name}>{name}</span>
        ))}
      </div>
      <div class="orvu-cal-weeks" onTouchMove={grid.editable ? holdScrolling : undefined}>
        {daysInRange(window)
          .filter((_, index) => index % 7 === 0)
          .map(week)}
      </div>
    </>
  );
}
