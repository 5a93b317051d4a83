/*
 * Shows an event of the phone's calendars in a popover. Only an item that carries the host's event
 * gets a card; that event supplies the lines, and the button passes it on whole to have a note
 * made. Days and times are cut from the event's strings by position, without a Date, so no time
 * zone shifts them here.
 */
import type { SystemEvent } from '../bridge/records/calendar';
import { TextButton } from '../shared/controls/TextButton';
import { Icon } from '../shared/icons/Icon';
import { closePopover, openPopover } from '../shared/popover/popoverState';
import { type CalendarItem, whenText } from './calendarItem';
import { createNoteForOccurrence } from './createEvent';
import { ItemDot } from './ItemDot';
import { systemEventTitle } from './systemEvents';

/** When an event takes place, in words. */
function systemEventWhen({ start, end, allDay }: SystemEvent): string {
  const first = start.slice(0, 10);
  // From "2031-03-04T09:30" this takes "09:30"; a string with a day alone gives an empty text.
  const times = [start.slice(11, 16), end.slice(11, 16)] as const;
  // Without an end the event counts as one day, and without a start time as all day.
  return whenText(first, end.slice(0, 10) || first, allDay || !times[0] ? null : times);
}

/** What the phone's calendar says of an event. */
function SystemEventCard({ event, color }: { readonly event: SystemEvent; readonly color?: string | undefined }) {
  const { calendar, writable, location, url, notes, occurrence } = event;
  // Each key is both the icon's name and the list key, and their order is the order on the card.
  // Empty texts are filtered out below, so a missing calendar name must stay empty and not become
  // " · read-only".
  const lines = Object.entries({
    clock: systemEventWhen(event),
    calendar: calendar && (writable ? calendar : `${calendar} · read-only`),
    map: location,
    link: url,
  });
  const createNote = () => {
    // The card goes first, so it is closed even when no note can be made.
    closePopover();
    createNoteForOccurrence(event);
  };
  return (
    <div class="orvu-cal-card">
      <div class="orvu-cal-card-line mod-head">
        <ItemDot kind="event" color={color} />
        <span dir="auto">{systemEventTitle(event)}</span>
      </div>
      {lines
        .filter(([, text]) => text)
        .map(([icon, text]) => (
          <div key={icon} class="orvu-cal-card-line">
            <Icon name={icon} size={14} />
            <span>{text}</span>
          </div>
        ))}
      {notes.trim() && <p dir="auto">{notes.trim()}</p>}
      <div class="orvu-cal-card-foot">
        <span>
          {occurrence ? 'Repeating event · shown from the system calendar' : 'Shown from the system calendar'}
        </span>
        <TextButton label="Create note" icon="file-plus" onClick={createNote} />
      </div>
    </div>
  );
}

/** Opens the card of a system item at an element. Does nothing for other items. */
export function openSystemEventCard(anchor: HTMLElement, { live, color }: CalendarItem): void {
  if (!live) return;
  openPopover(anchor, () => <SystemEventCard event={live} color={color} />, {
    id: 'calendar-system-event',
    label: live.title,
  });
}
