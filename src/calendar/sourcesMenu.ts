import type { MenuItem } from '../shared/menu/menuState';
import { calendarSourceLabels, calendarSources, patchCalendarSources } from './calendarState';

/** A check box for each source. Picking one leaves the menu open. */
export function sourcesMenuEntries(): MenuItem[] {
  const sources: Readonly<Record<string, boolean>> = calendarSources.value;
  return Object.entries(calendarSourceLabels).map(([key, label]) => ({
    label,
    checked: Boolean(sources[key]),
    keepOpen: true,
    run: () => patchCalendarSources({ [key]: !sources[key] }),
  }));
}
