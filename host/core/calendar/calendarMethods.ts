/*
 * Answers the calendar calls from the note index and writes changes back to the vault. Reading
 * goes through `calendarItems`, which takes the items of each note from a cache or has `noteItems`
 * work them out, then narrows them to the range and sorts them; `notesInRange` filters that same
 * list further. Calls that write check their days first, then look up the old property in the
 * index, because the new value is modelled on how the old one was written.
 */
import type { CalendarCalls, CalendarItem, DatedNote } from '../../../src/bridge/records/calendar';
import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { dailyPaths } from '../../../src/shared/dates/dailyPaths';
import { isRealDay } from '../../../src/shared/dates/days';
import { formatDateLike } from '../../../src/shared/dates/formatDateLike';
import { fileStem } from '../../../src/shared/pathParts';
import { failure, notFound } from '../failures';
import { readVaultFolders, vaultFoldersFile } from '../files/vaultFolders';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { clockNow, expandTemplate } from '../index/expandTemplate';
import type { IndexedFile } from '../index/noteIndex';
import { setProperties } from '../properties/setProperties';
import { type JsonObject, settingsFile } from '../settingsFile';
import { noteItems } from './noteItems';

/**
 * Used by `notesInRange` when the preferences hold no list. An empty list there is still a list
 * and ignores nothing.
 */
const defaultIgnoredKeys = ['last_updated', 'updated', 'modified', 'last_modified', 'created', 'completedDate'];

function readSettings(stored: JsonObject) {
  const folders = readVaultFolders(stored);
  // `noteItems` adds a slash of its own, so "calendar/" must become "calendar" or no path would
  // match. A folder of "" makes the whole vault the events folder.
  return {
    eventsFolder: folders.eventsFolder.replace(/\/+$/, ''),
    template: folders.dailyTemplate,
    daily: dailyPaths(folders),
    /** Holds while these settings do. The index makes a new record of a note that changes. */
    itemCache: new WeakMap<IndexedFile, readonly CalendarItem[]>(),
  };
}

/**
 * The entries aren't checked. JSON can't hold undefined, so a list from the file never hides items
 * that have no key, such as events.
 */
function readIgnoredKeys({ calendarIgnoredKeys }: JsonObject): readonly unknown[] {
  return Array.isArray(calendarIgnoredKeys) ? calendarIgnoredKeys : defaultIgnoredKeys;
}

/** Items without a time come first on their day. Notes come by path, and sorting keeps that among equals. */
function byStart(a: CalendarItem, b: CalendarItem): number {
  // Plain text order is enough because days and hours are padded: "2026-03-02" sorts before
  // "2026-03-0209:00", which sorts before "2026-03-0210:00".
  const [first, second] = [a.startDay + (a.startAt ?? ''), b.startDay + (b.startAt ?? '')];
  return first === second ? 0 : first < second ? -1 : 1;
}

function datedNote({ path, title, kind, startDay, startAt, key, noteType }: CalendarItem): DatedNote {
  return {
    path,
    title: title ?? fileStem(path),
    day: startDay,
    ...(startAt && { at: startAt }),
    ...(key && { key }),
    ...(noteType && { noteType }),
    source: kind === 'mention' ? 'body' : 'frontmatter',
  };
}

/** The page knows only a day and HH:MM, and of an all-day event the day alone. The rest stays as it is written. */
function movedTo(time: string, old: FrontmatterValue | undefined, wasAllDay: boolean): string {
  if (old?.t !== 'datetime') return time;
  // An all-day event written as 2026-10-27T00:00:00 and moved to 2026-10-28 keeps "T00:00:00" from
  // the old text. In other cases the old value serves as the pattern for the new one.
  return time.length === 10 && wasAllDay ? time + old.v.slice(10) : formatDateLike(old.v, time);
}

function checkDay(day: string): void {
  if (!isRealDay(day)) throw failure(`${day} is no day`);
}

/** What stands on which day, moving it, and daily notes. */
export function calendarMethods({ vault, index }: HostContext): MethodTable {
  const settings = settingsFile(vault, vaultFoldersFile, readSettings);
  const vaultIgnoredKeys = settingsFile(vault, '.orvu/preferences.json', readIgnoredKeys);

  function calendarItems(from: string, to: string, ignoredKeys: readonly unknown[] = []): CalendarItem[] {
    const { eventsFolder, daily, itemCache } = settings();
    const found: CalendarItem[] = [];
    for (const note of index.notes()) {
      // The cache holds all items of a note, whatever their day or key. Range and ignored keys
      // differ from call to call, so they are applied after it.
      let items = itemCache.get(note);
      if (!items) {
        items = noteItems(note, eventsFolder, daily.dayOf(note.meta.path));
        itemCache.set(note, items);
      }
      for (const item of items) {
        // Both ends of the range count, and an item needs only to touch it: 20 February to 2 March
        // is found from 25 February on.
        if (item.startDay <= to && item.endDay >= from && !ignoredKeys.includes(item.key)) found.push(item);
      }
    }
    // Sorting is done on the new list, so the cached ones keep their order. The items themselves
    // are shared with the cache and must not be changed.
    return found.sort(byStart);
  }

  // Throws for a path that the index doesn't know, so the calls that move something stop before
  // they write.
  function propertiesOf(path: string) {
    const meta = index.meta(path);
    if (!meta) throw notFound(path);
    return meta.frontmatter;
  }

  function newDailyText(path: string, date: string): string {
    const { template } = settings();
    // The template may be named with or without its ending, and the name as given is tried first.
    // A folder of that name is passed over. Without a template the note starts empty.
    const file = template && [template, `${template}.md`].find((name) => vault.stat(name)?.folder === false);
    // `title` and `date` come after the clock's values so that they win: a note made today for
    // 2020-01-02 says 2020-01-02.
    return file ? expandTemplate(vault.text(file), { ...clockNow(), title: fileStem(path), date }) : '';
  }

  return {
    calendarItems,
    notesInRange: (from, to) =>
      calendarItems(from, to, vaultIgnoredKeys())
        .filter(({ kind }) => kind !== 'event' && kind !== 'daily')
        .map(datedNote),
    dailyDate: (path) => settings().daily.dayOf(path),
    dailyNote(day, create) {
      checkDay(day);
      const path = settings().daily.pathOf(day);
      const exists = vault.stat(path) !== null;
      // Without `create` this only tells where the note would be. An existing note is never
      // written over.
      if (exists || !create) return { path, exists, created: false };
      vault.write(path, newDailyText(path, day), '');
      return { path, exists: true, created: true };
    },
    setDateProp(path, key, day) {
      checkDay(day);
      const old = propertiesOf(path)[key];
      const isTimed = old?.t === 'datetime';
      // What else stands there may be an hour as people write it.
      const rest = old?.t === 'text' && isRealDay(old.v.slice(0, 10)) ? old.v.slice(10) : '';
      // "2026-03-02T08:15" moved to 3 March goes in as "2026-03-03T08:15", with the old value as
      // its pattern. The text "2026-03-02 9:00" keeps its " 9:00". Text that doesn't begin with a
      // real day is replaced whole.
      const moved = isTimed ? formatDateLike(old.v, `${day}T${old.v.slice(11, 16)}`) : day + rest;
      setProperties(vault, path, { [key]: moved });
    },
    setEventTimes(path, start, end, allDay) {
      // Both are checked before anything is written, so a bad end can't leave a moved start
      // behind.
      for (const time of [start, end]) checkDay(time.slice(0, 10));
      const old = propertiesOf(path);
      // Taken from the note, not from `allDay`: it tells whether the old hours meant anything. An
      // end that the note lacks is modelled on its old start, and `all_day` is added only where
      // the form of `start` doesn't already say it.
      const wasAllDay = old.all_day?.t === 'bool' && old.all_day.v;
      // A note gets no line that it lacks and that would only repeat what `start` says.
      setProperties(vault, path, {
        start: movedTo(start, old.start, wasAllDay),
        ...((old.end || end !== start) && { end: movedTo(end, old.end ?? old.start, wasAllDay) }),
        ...((old.all_day || allDay !== isRealDay(start)) && { all_day: allDay }),
      });
    },
  } satisfies Answers<CalendarCalls>;
}
