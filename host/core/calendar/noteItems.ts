import type { CalendarItem } from '../../../src/bridge/records/calendar';
import type { FrontmatterValue, NoteMeta } from '../../../src/bridge/records/vault';
import { isRealDay } from '../../../src/shared/dates/days';
import { isDateTime, isDay } from '../index/days';
import type { IndexedFile } from '../index/noteIndex';
import { isTask, typeOf } from '../index/noteTypes';
import { isText } from '../properties/propertyValues';

/** Nobody writes 09:00 by hand. */
const withShortHour = /^(.{10}[T ])(\d:\d{2})$/;

/** The day and time that a property holds; null when it holds no day that the calendar has. */
function dateIn(value: FrontmatterValue | undefined): { readonly day: string; readonly at?: string } | null {
  const written = value && isText(value) ? value.v.replace(withShortHour, (_, day, clock) => `${day}0${clock}`) : '';
  const day = written.slice(0, 10);
  if (!isRealDay(day) || (!isDay(written) && !isDateTime(written))) return null;
  return isDay(written) ? { day } : { day, at: written.slice(11, 16) };
}

const textIn = (value: FrontmatterValue | undefined) => (value && isText(value) ? value.v.trim() : '');
const isTrue = (value: FrontmatterValue | undefined) => value?.t === 'bool' && value.v;

function eventItem({ path, title, frontmatter }: NoteMeta, eventsFolder: string): CalendarItem | null {
  const prefix = eventsFolder && `${eventsFolder}/`;
  const start = dateIn(frontmatter.start);
  if (!start || !path.startsWith(prefix)) return null;
  const written = dateIn(frontmatter.end);
  // Only the start was moved on: its old end says nothing any more.
  const end = written && written.day >= start.day ? written : null;
  const startAt = isTrue(frontmatter.all_day) ? undefined : start.at;
  const [folder = ''] = path.slice(prefix.length).split('/').slice(0, -1);
  const calendar = textIn(frontmatter.calendar) || (folder === 'local' ? '' : folder);
  const location = textIn(frontmatter.location);
  const uid = textIn(frontmatter.event_uid);
  return {
    path,
    ...(title && { title }),
    kind: 'event',
    startDay: start.day,
    endDay: end?.day ?? start.day,
    allDay: !startAt,
    ...(startAt && { startAt }),
    ...(startAt && end?.at && { endAt: end.at }),
    ...(calendar && { calendar }),
    ...(location && { location }),
    readonly: isTrue(frontmatter.readonly),
    linked: uid !== '',
    ...(uid && { eventUid: uid }),
  };
}

/** All that one note puts on the calendar. A day on which it stands already isn't also a mention. */
export function noteItems(note: IndexedFile, eventsFolder: string, dailyDay: string | null): CalendarItem[] {
  const { path, title, frontmatter } = note.meta;
  const noteType = isTask(note) ? 'task' : typeOf(note);
  const onDay = (kind: CalendarItem['kind'], day: string, at?: string): CalendarItem => ({
    path,
    ...(title && { title }),
    kind,
    startDay: day,
    endDay: day,
    allDay: !at,
    ...(at && { startAt: at }),
    ...(noteType && { noteType }),
    readonly: false,
    linked: false,
  });
  const event = eventItem(note.meta, eventsFolder);
  const dated = Object.entries(event ? {} : frontmatter).flatMap(([key, value]) => {
    // Every task is stamped when it is made. That is no day to do it on, and nothing to drag.
    const date = noteType === 'task' && key === 'dateCreated' ? null : dateIn(value);
    return date && date.day !== dailyDay
      ? [{ ...onDay(noteType === 'task' ? 'task' : 'note', date.day, date.at), key }]
      : [];
  });
  // The day stands over it.
  const own = event ? [event] : dailyDay ? [{ title: 'Daily note', ...onDay('daily', dailyDay) }] : [];
  const mentioned = note.facts.days.filter((day) => isRealDay(day) && day !== own[0]?.startDay);
  return [...own, ...dated, ...mentioned.map((day) => onDay('mention', day))];
}
