/*
 * Turns a request for a new calendar event into a draft, and the draft into a popover form
 * anchored in the pane. One layout effect takes the pending request, another opens the form
 * whenever the draft changes, and the cleanup of a third clears the draft once this form is no
 * longer the open popover. The request is shared state, so just the pane whose leaf is active
 * takes it.
 */
import type { RefObject } from 'preact';
import { useLayoutEffect, useState } from 'preact/hooks';
import { closePopover, openPopover, openPopoverId, popoverOpen } from '../shared/popover/popoverState';
import { withFallback } from '../shared/withFallback';
import { activeLeaf } from '../state/leaves';
import { CreateEventForm } from './CreateEventForm';
import { offeredCalendars } from './calendarNames';
import { calendarAnchor, pendingNewEvent } from './calendarState';
import { enabledSystemCalendars, syncStatus } from './calendarSync';
import { type EventDraft, hourDraft } from './eventNote';

const formId = 'calendar-create';

/**
 * The title, not the id, of the default calendar. It is empty when the settings name no calendar
 * that is both enabled and writable.
 */
function defaultCalendar(): string {
  const defaultId = syncStatus.peek()?.settings.defaultCalendarId;
  return enabledSystemCalendars.peek().find(({ id, writable }) => writable && id === defaultId)?.title ?? '';
}

function openForm(pane: HTMLElement, draft: EventDraft): void {
  const anchor =
    pane.querySelector<HTMLElement>('.orvu-cal-ghost') ?? pane.querySelector<HTMLElement>('.orvu-cal-title');
  if (!anchor) return;
  anchor.scrollIntoView({ block: 'nearest' });
  const usual = defaultCalendar();
  const calendars = withFallback(() => offeredCalendars(calendarAnchor.peek()), [usual]);
  const form = <CreateEventForm draft={draft} calendars={calendars} defaultCalendar={usual} onDone={closePopover} />;
  openPopover(anchor, () => form, { id: formId, label: 'New event' });
}

/** The new event of a calendar's pane. Its form opens once its ghost is drawn, and the draft goes when the form does. */
export function useEventDraft(pane: RefObject<HTMLElement | null>, leafId: string) {
  const [draft, setDraft] = useState<EventDraft | null>(null);
  const isFormOpen = openPopoverId.value === formId;
  const pending = activeLeaf.value?.id === leafId ? pendingNewEvent.value : null;

  useLayoutEffect(() => {
    if (!isFormOpen) return;
    return () => {
      setDraft(null);
      // The ghost can't take the focus back, and the calendar's keys should go on working.
      if (!popoverOpen.peek()) pane.current?.focus({ preventScroll: true });
    };
  }, [isFormOpen, pane]);

  useLayoutEffect(() => {
    if (!pending) return;
    // Emptied before the draft is set, so the request is used once. The next render sees null and
    // this effect returns early, while the draft stays.
    pendingNewEvent.value = null;
    setDraft(hourDraft(pending.day, pending.startMin));
  }, [pending]);

  useLayoutEffect(() => {
    if (draft && pane.current) openForm(pane.current, draft);
  }, [draft, pane]);

  return [draft, setDraft] as const;
}
