import { minutesToClock } from '../../shared/dates/clockTexts';
import { addDays, daysBetween, type IsoDate } from '../../shared/dates/days';
import { trackPointerDrag } from '../../shared/pointerDrag';
import { clampNumber } from '../../shared/recordRules';
import { sameItems } from '../../shared/sameItems';
import { ignoreSecondTap } from '../../shared/secondTap';
import { type CalendarItem, dayMinutes, lastMinute, latestStartMin } from '../calendarItem';
import { type EventDraft, hourDraft, timedDraft } from '../eventNote';
import { moveItemByDays, setItemTimes } from '../moveItems';
import { type Block, hourPx } from './gridLayout';

interface Hours {
  readonly day: IsoDate;
  readonly startMin: number;
  readonly endMin: number;
}

/** The drag that runs in a grid. Nothing is written, or asked of the host, before it ends. */
export type CalendarDrag =
  | { readonly mode: 'day'; readonly item: CalendarItem; readonly from: IsoDate; readonly over: IsoDate | null }
  | ({ readonly mode: 'time' | 'resize'; readonly item: CalendarItem } & Hours)
  | ({ readonly mode: 'create' } & Hours);

type SetDrag = (drag: CalendarDrag | null) => void;

const snapMinutes = 15;

const snappedMinutes = (pixels: number) => Math.round(((pixels / hourPx) * 60) / snapMinutes) * snapMinutes;

function dayAt({ clientX, clientY }: MouseEvent, cells = '[data-cal-day]'): IsoDate | null {
  const cell = document.elementsFromPoint(clientX, clientY).find((element) => element.matches(cells));
  return cell?.getAttribute('data-cal-day') ?? null;
}

function minuteAt({ clientY }: MouseEvent, column: Element): number {
  return clampNumber(snappedMinutes(clientY - column.getBoundingClientRect().top), 0, dayMinutes);
}

/**
 * Shows what `stateAt` makes of the pointer, and drops it where it is released. A cancel changes nothing, nor does a
 * pointer that stays where it is, unless a finger rests and `held` tells what that stands for.
 */
function follow<Drag extends CalendarDrag>(
  press: PointerEvent,
  setDrag: SetDrag,
  stateAt: (pointer: PointerEvent) => Drag,
  drop: (drag: Drag) => void,
  held?: Drag,
): void {
  let shown: readonly unknown[] = [];
  const show = (pointer: PointerEvent) => {
    const drag = stateAt(pointer);
    // Most moves stay within one day and one quarter of an hour.
    if (sameItems(Object.values(drag), shown)) return;
    shown = Object.values(drag);
    setDrag(drag);
  };
  const end = (release: PointerEvent | null, moved: boolean, isHeld: boolean) => {
    setDrag(null);
    if (release && moved) drop(stateAt(release));
    else if (release && isHeld && held) {
      ignoreSecondTap();
      drop(held);
    }
  };
  trackPointerDrag(press, show, end, held && (() => setDrag(held)));
}

/** Carries a chip or bar by as many days as lie between the press and the release. */
export function carryToDay(press: PointerEvent, item: CalendarItem, setDrag: SetDrag): void {
  const from = dayAt(press);
  if (from === null) return;
  follow(
    press,
    setDrag,
    (pointer) => ({ mode: 'day', item, from, over: dayAt(pointer) }),
    ({ over }) => over !== null && moveItemByDays(item, daysBetween(from, over)),
  );
}

function writeHours(item: CalendarItem, { day, startMin, endMin }: Hours): void {
  const end = endMin === dayMinutes ? `${addDays(day, 1)}T00:00` : `${day}T${minutesToClock(endMin)}`;
  setItemTimes(item, `${day}T${minutesToClock(startMin)}`, end, false);
}

/** An event that ended at midnight may do so again. */
const latestEnd = (endMin: number) => Math.max(lastMinute, endMin);

/** Moves a block through the hours, by quarters of one, and the days; it keeps its length and stays within one day. */
export function moveInTime(press: PointerEvent, { item, startMin, endMin }: Block, setDrag: SetDrag): void {
  const length = endMin - startMin;
  follow(
    press,
    setDrag,
    (pointer) => {
      const moved = clampNumber(snappedMinutes(pointer.clientY - press.clientY), -startMin, latestEnd(endMin) - endMin);
      const start = startMin + moved - (moved % snapMinutes);
      const day = dayAt(pointer, '.orvu-cal-col') ?? item.startDay;
      return { mode: 'time', item, day, startMin: start, endMin: start + length };
    },
    (drag) => (drag.day !== item.startDay || drag.startMin !== startMin) && writeHours(item, drag),
  );
}

/** Moves a block's end. */
export function resizeBlock(press: PointerEvent, { item, startMin, endMin }: Block, setDrag: SetDrag): void {
  follow(
    press,
    setDrag,
    (pointer) => {
      const end = Math.max(startMin + snapMinutes, endMin + snappedMinutes(pointer.clientY - press.clientY));
      return { mode: 'resize', item, day: item.startDay, startMin, endMin: Math.min(latestEnd(endMin), end) };
    },
    (drag) => drag.endMin !== endMin && writeHours(item, drag),
  );
}

/** Draws a new event in a day's column, upwards or downwards. A finger that only rests begins one of an hour. */
export function drawEvent(
  press: PointerEvent,
  column: Element,
  day: IsoDate,
  setDrag: SetDrag,
  onDraft: (draft: EventDraft) => void,
): void {
  const first = Math.min(minuteAt(press, column), dayMinutes - snapMinutes);
  follow(
    press,
    setDrag,
    (pointer) => {
      const minute = minuteAt(pointer, column);
      const endMin = clampNumber(minute, Math.min(first + snapMinutes, lastMinute), lastMinute);
      return { mode: 'create', day, startMin: Math.min(first, minute), endMin };
    },
    ({ startMin, endMin }) => onDraft(timedDraft(day, startMin, endMin)),
    { mode: 'create', ...draftAtClick(press, column, day) },
  );
}

/** Calls `begin` when a finger has rested on a day, and leaves it there. */
export function holdDay(press: PointerEvent, begin: () => void): void {
  const end = (release: PointerEvent | null, moved: boolean, isHeld: boolean) => {
    if (!release || !isHeld || moved) return;
    // Its click would open the daily note.
    ignoreSecondTap();
    begin();
  };
  trackPointerDrag(press, () => {}, end);
}

/** A new event of one hour, from the half hour that was clicked. */
export function draftAtClick(click: MouseEvent, column: Element, day: IsoDate): EventDraft {
  const startMin = Math.min(latestStartMin, Math.floor(minuteAt(click, column) / 30) * 30);
  return hourDraft(day, startMin);
}
