import { requestHost } from '../hostRequest';
import type { CalendarSyncStatus, Day, SystemEvent } from '../records/calendar';

export function calendarSyncStatus(): Promise<CalendarSyncStatus> {
  return requestHost('host.calendarSyncStatus');
}

/** Settles when the host has brought the phone's calendars and the vault together. */
export async function calendarSyncNow(): Promise<void> {
  await requestHost('host.calendarSyncNow');
}

/** Events of the phone's calendars that touch the days, both included. */
export async function systemEvents(from: Day, to: Day): Promise<readonly SystemEvent[]> {
  const events = await requestHost('host.systemEvents', [from, to]);
  return Array.isArray(events) ? events : [];
}

/** Tells the host that event notes changed. It looks by itself sooner or later, so a failure does no harm. */
export function notifyCalendarNotesChanged(): void {
  requestHost('host.calendarSyncNotesChanged').catch(() => {});
}
