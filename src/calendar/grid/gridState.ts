import { useState } from 'preact/hooks';
import type { DateRange, IsoDate } from '../../shared/dates/days';
import { type CalendarItem, isMovable, itemKey } from '../calendarItem';
import { allDayDraft, type EventDraft } from '../eventNote';
import { type CalendarDrag, carryToDay, holdDay } from './timeDrag';

/** Opens the daily note of a day. */
export type OpenDay = (day: IsoDate, newTab: boolean) => void;

/** What both grids are given. */
export interface GridProps {
  readonly window: DateRange;
  readonly items: readonly CalendarItem[];
  readonly today: IsoDate;
  readonly editable: boolean;
  readonly onOpenDay?: OpenDay | undefined;
  readonly draft?: EventDraft | null | undefined;
  readonly onDraft?: ((draft: EventDraft) => void) | undefined;
}

/** What a grid shares with its cells. */
export interface GridState {
  readonly today: IsoDate;
  readonly editable: boolean;
  readonly drag: CalendarDrag | null;
  readonly setDrag: (drag: CalendarDrag | null) => void;
  readonly draft: EventDraft | null;
  /** Only in a grid that can be edited. */
  readonly onDraft: ((draft: EventDraft) => void) | undefined;
}

/** The drag is the grid's own and goes with it; the draft is its caller's. */
export function useGridState({ today, editable, draft = null, onDraft }: GridProps): GridState {
  const [drag, setDrag] = useState<CalendarDrag | null>(null);
  return { today, editable, drag, setDrag, draft, onDraft: editable ? onDraft : undefined };
}

export function isCarried({ drag }: GridState, item: CalendarItem): boolean {
  return drag !== null && drag.mode !== 'create' && itemKey(drag.item) === itemKey(item);
}

export function isDropDay({ drag }: GridState, day: IsoDate): boolean {
  return drag?.mode === 'day' && drag.over === day;
}

/** Props of a chip or bar, which can be carried to another day if its item can. */
export function dayChipProps(grid: GridState, item: CalendarItem) {
  const { today, editable, setDrag } = grid;
  const onPress = isMovable(item, editable) ? (press: PointerEvent) => carryToDay(press, item, setDrag) : undefined;
  return { item, today, editable, onPress, time: item.allDay ? undefined : item.startAt };
}

/** A finger beside the day's number hits that. It means the day, unless it taps. */
const isNumber = (target: EventTarget | null) => target instanceof Element && target.matches('.orvu-cal-num');

/** Props of a day's cell: things are dropped on it, and a double click or a long press beside its chips begins an all-day event. */
export function dayCellProps({ onDraft }: GridState, day: IsoDate) {
  return {
    'data-cal-day': day,
    onPointerDown(press: PointerEvent): void {
      const isOnDay = press.target === press.currentTarget || isNumber(press.target);
      if (onDraft && isOnDay) holdDay(press, () => onDraft(allDayDraft(day)));
    },
    // Chromium moves a tap to what can be clicked nearby: a double tap between two weeks would open a daily note.
    onClick() {},
    onDblClick({ target, currentTarget }: MouseEvent): void {
      if (target === currentTarget) onDraft?.(allDayDraft(day));
    },
  };
}
