/*
 * Passes calendar state to and from the host: names to hide come in, and a snapshot of sources,
 * hidden names and calendars goes out.
 */
import type { ExplorerSnapshot } from '../bridge/records/explorer';
import { calendarFolder, calendarMembers } from '../calendar/calendarFolders';
import { calendarNames } from '../calendar/calendarNames';
import { calendarAnchor, calendarSources, hiddenCalendars, setHiddenCalendars } from '../calendar/calendarState';
import { isText } from '../shared/recordRules';
import { userHue } from '../shared/text/textHues';
import { withFallback } from '../shared/withFallback';
import { isShared } from '../state/sharing/sharedFolders';

/** Hides exactly these calendars. Anything but a list of names fails and changes nothing. */
export function setCalendarHidden(names: unknown): void {
  // Checked in full before the state is touched, so one wrong element rejects the whole list.
  if (!Array.isArray(names) || !names.every(isText)) {
    throw new Error('setCalendarHidden: expected an array of calendar names');
  }
  setHiddenCalendars(names);
}

function calendarEntry(name: string) {
  const folder = calendarFolder(name);
  // The hue follows from the id, so members who share a name can still differ.
  const members = calendarMembers(name).map(({ id, name }) => ({ id, name, hue: userHue(id) }));
  return { name, folder, shared: isShared(folder), members };
}

/** What the host draws its chooser of sources and calendars from. */
export function calendarSnapshot(): ExplorerSnapshot['calendar'] {
  // The entries are built inside the fallback too: if one fails, the list is empty, while sources
  // and hidden names are still given.
  const calendars = withFallback(() => calendarNames(calendarAnchor.value).map(calendarEntry), []);
  return { sources: calendarSources.value, hidden: hiddenCalendars.value, calendars };
}
