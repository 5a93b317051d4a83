import type { MenuEntry } from '../shared/menu/menuState';
import {
  calendarSourceLabels,
  calendarSources,
  hiddenCalendars,
  patchCalendarSources,
  setHiddenCalendars,
} from './calendarState';

/** A check box for each source, and one for each hidden calendar, which brings that back. Picking one leaves the menu open. */
export function sourcesMenuEntries(): MenuEntry[] {
  const sources: Readonly<Record<string, boolean>> = calendarSources.value;
  const hidden = hiddenCalendars.value;
  return [
    ...Object.entries(calendarSourceLabels).map(([key, label]) => ({
      label,
      checked: Boolean(sources[key]),
      keepOpen: true,
      run: () => patchCalendarSources({ [key]: !sources[key] }),
    })),
    ...(hidden.length > 0 ? [{ heading: 'Hidden calendars' }] : []),
    ...hidden.map((name) => ({
      label: name,
      checked: false,
      keepOpen: true,
      run: () => setHiddenCalendars(hidden.filter((other) => other !== name)),
    })),
  ];
}
