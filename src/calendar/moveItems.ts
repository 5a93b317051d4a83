import { batch } from '@preact/signals';
import { errorText } from '../bridge/hostErrors';
import { noteMeta } from '../bridge/indexLookups';
import { noteWritten } from '../bridge/vaultChanges';
import { vaultStore } from '../bridge/vaultStore';
import { clockToMinutes, minutesToClock } from '../shared/dates/clockTexts';
import { addDays, type IsoDate } from '../shared/dates/days';
import { toast, toastError, toastIfFails } from '../shared/toast/toast';
import { bumpTaskRevision } from '../state/tasks/taskMap';
import { type CalendarItem, itemLabel, lastMinute, openEndMinutes } from './calendarItem';

/** False, after a toast, when the host refuses. The calendar reads again either way. */
function writeDates(item: CalendarItem, write: () => void): boolean {
  const isWritten = toastIfFails(write, (error) =>
    toastError(`Could not move ${itemLabel(item)}: ${errorText(error)}`),
  );
  batch(() => {
    noteWritten(item.path);
    bumpTaskRevision([item.path]);
  });
  return isWritten;
}

function moveWithUndo(item: CalendarItem, move: () => void, undo: () => void): void {
  if (writeDates(item, move)) toast(`Moved ${itemLabel(item)}`, { label: 'Undo', run: () => writeDates(item, undo) });
}

/** An event's times as they are written, some days later. One without an end gets the length that it is drawn with. */
function timesOf(item: CalendarItem, days: number): [start: string, end: string, allDay: boolean] {
  const { allDay, startAt, endAt } = item;
  const [first, last] = [addDays(item.startDay, days), addDays(item.endDay, days)];
  if (allDay || !startAt) return [first, last, true];
  const startMin = clockToMinutes(startAt);
  const drawnEnd = startMin === null ? startAt : minutesToClock(Math.min(lastMinute, startMin + openEndMinutes));
  return [`${first}T${startAt}`, `${last}T${endAt ?? drawnEnd}`, false];
}

/** Gives an event other times, with a toast that takes them back, and the properties that the note only got with them. */
export function setItemTimes(item: CalendarItem, start: string, end: string, allDay: boolean): void {
  const { path } = item;
  let added: readonly string[] = [];
  moveWithUndo(
    item,
    () => {
      const before = noteMeta(path)?.frontmatter;
      added = before ? ['end', 'all_day'].filter((key) => !(key in before)) : [];
      vaultStore().setEventTimes(path, start, end, allDay, null);
    },
    () => {
      vaultStore().setEventTimes(path, ...timesOf(item, 0), null);
      for (const key of added) vaultStore().propRemove(path, key);
    },
  );
}

/** Sets the property that placed a task or note to another day, with a toast that takes it back. */
function moveItemDate(item: CalendarItem, day: IsoDate): void {
  const { path, key, startDay } = item;
  if (!key || day === startDay) return;
  const setTo = (value: IsoDate) => () => vaultStore().setDateProp(path, key, value, null);
  moveWithUndo(item, setTo(day), setTo(startDay));
}

/** Moves any item by whole days; its times stay. */
export function moveItemByDays(item: CalendarItem, days: number): void {
  if (days === 0) return;
  if (item.kind === 'event') setItemTimes(item, ...timesOf(item, days));
  else moveItemDate(item, addDays(item.startDay, days));
}
