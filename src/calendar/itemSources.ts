import type { DatedNote } from '../bridge/records/calendar';
import { vaultRevision } from '../bridge/vaultChanges';
import { vaultStore } from '../bridge/vaultStore';
import { vaultTree } from '../bridge/vaultTree';
import { BoundedCache } from '../shared/boundedCache';
import { type IsoDate, isRealDay } from '../shared/dates/days';
import { sameItems } from '../shared/sameItems';
import { withFallback } from '../shared/withFallback';
import { preferences } from '../state/settings/preferences';
import { taskRevision } from '../state/tasks/taskMap';
import { schemaRevision } from '../state/vault/revisions';
import { type CalendarItem, itemSourceKey } from './calendarItem';
import { type CalendarSources, calendarSources, hiddenCalendars } from './calendarState';
import { systemCalendarColours } from './calendarSync';
import { cachedWindows, mergeSystemEvents, noItems, systemEventWindow } from './systemEvents';

type Items = readonly CalendarItem[];

/**
 * The items of some days, both included. Call it while drawing: it reads the signals that the answer depends on. The
 * list is cached and shared, so never sort or change it.
 */
export type ItemSource = (from: IsoDate, to: IsoDate) => Items;

/** What begins on no day has no place; what ends on none, or on a day before it begins, has no end. */
function placeable(items: Items): Items {
  return items
    .filter(({ startDay }) => isRealDay(startDay))
    .map((item) => {
      if (item.endDay >= item.startDay && isRealDay(item.endDay)) return item;
      const { endAt: _, ...rest } = item;
      return { ...rest, endDay: item.startDay };
    });
}

/** Asks the host once for each window, until the vault changes. After a refusal, what was known of a window stays. */
function makeItemSource(fetch: (from: IsoDate, to: IsoDate, ignoredKeys: readonly string[]) => Items): ItemSource {
  const windows = new BoundedCache<string, { readonly inputs: readonly unknown[]; readonly items: Items }>(
    cachedWindows,
  );
  return (from, to) => {
    const ignoredKeys = preferences.value.calendarIgnoredKeys;
    const inputs = [
      vaultTree.value,
      vaultRevision.value,
      taskRevision.value,
      schemaRevision.value,
      ignoredKeys.join('\n'),
    ];
    const key = `${from} ${to}`;
    const known = windows.get(key);
    if (known && sameItems(known.inputs, inputs)) return known.items;
    const items = withFallback(() => placeable(fetch(from, to, ignoredKeys)), known?.items ?? []);
    windows.set(key, { inputs, items });
    return items;
  };
}

/** Works a list out again only when its other arguments are new ones. A result goes when its list does. */
function cachedByList<Inputs extends readonly unknown[]>(derive: (items: Items, ...inputs: Inputs) => Items) {
  const results = new WeakMap<Items, { readonly inputs: Inputs; readonly items: Items }>();
  return (items: Items, ...inputs: Inputs): Items => {
    const known = results.get(items);
    if (known && sameItems(known.inputs, inputs)) return known.items;
    const derived = derive(items, ...inputs);
    results.set(items, { inputs, items: derived });
    return derived;
  };
}

/** The items of the vault, whatever the calendar shows of them. */
export const vaultItemsSource = makeItemSource((from, to, ignoredKeys) =>
  vaultStore().calendarItems(from, to, ignoredKeys),
);
const withSystemEvents = cachedByList(mergeSystemEvents);
const shownItems = cachedByList((items, sources: CalendarSources, hidden: readonly string[]) => {
  const isHidden = ({ kind, calendar }: CalendarItem) => kind === 'event' && calendar && hidden.includes(calendar);
  // A phone's event that has a note is drawn as that.
  const isOn = (item: CalendarItem) => sources[itemSourceKey(item)] || (item.linked && sources.system);
  return items.filter((item) => isOn(item) && !isHidden(item));
});

/** What the calendar shows: the vault's items and the phone's events, without what the user has switched off. */
export const calendarItemsSource: ItemSource = (from, to) => {
  const sources = calendarSources.value;
  const systemItems = sources.system ? systemEventWindow(from, to) : noItems;
  const all = withSystemEvents(vaultItemsSource(from, to), systemItems, systemCalendarColours.value);
  return shownItems(all, sources, hiddenCalendars.value);
};

function datedNoteItem({ day, at, source, ...note }: DatedNote): CalendarItem {
  const kind = note.noteType === 'task' ? 'task' : source === 'body' ? 'mention' : 'note';
  return {
    ...note,
    kind,
    startDay: day,
    endDay: day,
    ...(at && { startAt: at }),
    allDay: !at,
    readonly: false,
    linked: false,
  };
}

/** What the calendar of the tasks screen shows: every note that carries a date. */
export const datedNotesSource = makeItemSource((from, to) => vaultStore().notesInRange(from, to).map(datedNoteItem));
