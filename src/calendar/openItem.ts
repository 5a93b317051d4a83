import { linkClickIntent, openFile } from '../state/navigate';
import type { CalendarItem } from './calendarItem';
import { openSystemEventCard } from './SystemEventCard';

/** Opens the note of a clicked item, or the card of a system event at what was clicked. */
export function openItem(item: CalendarItem, click: MouseEvent & { readonly currentTarget: HTMLElement }): void {
  if (item.systemId === undefined) openFile(item.path, linkClickIntent(click));
  else openSystemEventCard(click.currentTarget, item);
}
