import { useEffect, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { clockRange, minuteOfDay, minutesToClock } from '../../shared/dates/clockTexts';
import { longDateLabel } from '../../shared/dates/dayLabels';
import { type IsoDate, weekdayIndex } from '../../shared/dates/days';
import { type CalendarItem, isMovable, itemKey, itemLabel, itemTimeText } from '../calendarItem';
import { nextHalfHour } from '../calendarState';
import { hourDraft } from '../eventNote';
import { EventChip } from './EventChip';
import { type Block, dayBlocks, leastDrawnMinutes, minutesToPx } from './gridLayout';
import { type GridState, isCarried } from './gridState';
import { draftAtClick, drawEvent, moveInTime, resizeBlock } from './timeDrag';

interface HourColumnProps {
  readonly day: IsoDate;
  readonly items: readonly CalendarItem[];
  readonly grid: GridState;
}

const nowRefreshMs = 60_000;

function hoursStyle(startMin: number, endMin: number) {
  return {
    top: `${minutesToPx(startMin)}px`,
    height: `${minutesToPx(Math.max(leastDrawnMinutes, endMin - startMin))}px`,
  };
}

function TimedBlock({ block, grid }: { readonly block: Block; readonly grid: GridState }) {
  const { item, startMin, drawnEndMin, col, cols } = block;
  const movable = item.kind === 'event' && isMovable(item, grid.editable);
  return (
    <EventChip
      item={item}
      today={grid.today}
      editable={grid.editable}
      class={classNames('mod-block', isCarried(grid, item) && 'is-carried')}
      time={itemTimeText(item)}
      style={{
        ...hoursStyle(startMin, drawnEndMin),
        left: `calc(${(col / cols) * 100}% + 2px)`,
        width: `calc(${100 / cols}% - 4px)`,
      }}
      onPress={movable ? (press) => moveInTime(press, block, grid.setDrag) : undefined}
      resizable={movable}
      onResize={(press) => resizeBlock(press, block, grid.setDrag)}
    />
  );
}

/** Where a dragged event would land, or else where the new one will stand. */
function Ghost({ day, grid: { drag, draft } }: Omit<HourColumnProps, 'items'>) {
  const shown = drag && drag.mode !== 'day' ? drag : draft?.allDay === false ? draft : null;
  if (shown?.day !== day) return null;
  return (
    <div class="orvu-cal-ghost mod-block" style={hoursStyle(shown.startMin, shown.endMin)}>
      <time>{clockRange(shown.startMin, shown.endMin)}</time> {'item' in shown ? itemLabel(shown.item) : 'New event'}
    </div>
  );
}

function NowLine() {
  const [minute, setMinute] = useState(() => minuteOfDay());
  useEffect(() => {
    const refresh = () => setMinute(minuteOfDay());
    const timer = setInterval(refresh, nowRefreshMs);
    // Timers stand still while the phone sleeps.
    document.addEventListener('visibilitychange', refresh);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', refresh);
    };
  }, []);
  return (
    <div class="orvu-cal-now" style={{ top: `${minutesToPx(minute)}px` }}>
      <time>{minutesToClock(minute)}</time>
    </div>
  );
}

/** The 24 hours of one day, as the clock on the wall counts them. Its empty places take new events. */
export function HourColumn({ day, items, grid }: HourColumnProps) {
  const { today, setDrag, onDraft } = grid;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard makes an event with "n"
    <div
      class={classNames('orvu-cal-col', weekdayIndex(day) > 4 && 'is-weekend')}
      data-cal-day={day}
      onPointerDown={(press) => {
        const isOnEmptySpot = press.button === 0 && press.target === press.currentTarget;
        if (onDraft && isOnEmptySpot) drawEvent(press, press.currentTarget, day, setDrag, onDraft);
      }}
      onDblClick={(click) => {
        if (click.target === click.currentTarget) onDraft?.(draftAtClick(click, click.currentTarget, day));
      }}
    >
      {dayBlocks(items).map((block) => (
        <TimedBlock key={itemKey(block.item)} block={block} grid={grid} />
      ))}
      {onDraft && (
        // A finger draws the event, and the keyboard has "n": this is for screen readers.
        <button
          type="button"
          tabIndex={-1}
          class="orvu-cal-new"
          aria-label={`New event, ${longDateLabel(day, true)}`}
          onClick={() => onDraft(hourDraft(day, nextHalfHour()))}
        />
      )}
      <Ghost day={day} grid={grid} />
      {day === today && <NowLine />}
    </div>
  );
}
