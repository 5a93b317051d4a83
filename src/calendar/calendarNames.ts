import { addDays, type IsoDate, monthGridRange } from '../shared/dates/days';
import { preferences } from '../state/settings/preferences';
import { calendarsWithFolders, sharedCalendars } from './calendarFolders';
import type { CalendarItem } from './calendarItem';
import { hiddenCalendars } from './calendarState';
import { enabledSystemCalendars } from './calendarSync';
import { calendarItemsSource, vaultItemsSource } from './itemSources';

/** Half of the time in which an event makes its calendar one that is offered. */
const offeredDays = 366;

function calendarsOf(items: readonly CalendarItem[]): string[] {
  return items.flatMap(({ kind, calendar }) => (kind === 'event' && calendar ? [calendar] : []));
}

/** Each name once. */
function sortedNames(names: readonly string[]): string[] {
  return [...new Set(names)].sort((a, b) => a.localeCompare(b));
}

/**
 * The vault's own calendars around a day, for the host's chooser, which lists the phone's by itself. Hidden ones stay
 * listed, and so does a shared one that has the name of one of the phone's.
 */
export function calendarNames(day: IsoDate): string[] {
  const { from, to } = monthGridRange(day, preferences.value.weekStart);
  const systemTitles = enabledSystemCalendars.value.map(({ title }) => title);
  const names = [...hiddenCalendars.value, ...calendarsOf(calendarItemsSource(from, to))];
  return sortedNames([...names.filter((name) => !systemTitles.includes(name)), ...sharedCalendars()]);
}

/** The calendars that a new event can go into. */
export function offeredCalendars(day: IsoDate): string[] {
  const known = vaultItemsSource(addDays(day, -offeredDays), addDays(day, offeredDays));
  const own = calendarsOf(known.filter((item) => !item.readonly));
  const writable = enabledSystemCalendars.value.filter((calendar) => calendar.writable);
  const readOnly = enabledSystemCalendars.value.filter((calendar) => !calendar.writable).map(({ title }) => title);
  const names = [...own, ...writable.map(({ title }) => title), ...calendarsWithFolders()];
  return sortedNames(names.filter((name) => !readOnly.includes(name)));
}
