import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { errorText } from '../../bridge/hostErrors';
import { calendarSources } from '../../calendar/calendarState';
import { IconButton } from '../../shared/controls/IconButton';
import { toast } from '../../shared/toast/toast';
import { openNote } from '../../state/navigate';
import { openSettings } from '../../state/settings/preferences';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';
import { setEventAutoRecord, type UpcomingEvent, upcomingRecordable } from '../meetings/autoRecord';

const mostEvents = 3;
const justDismissed = signal(false);

export const calendarTipDismissed: ReadonlySignal<boolean> = computed(
  () => justDismissed.value || workspaceState().voiceCalendarTipDismissed,
);

function dismissCalendarTip(): void {
  justDismissed.value = true;
  patchWorkspaceState({ voiceCalendarTipDismissed: true });
}

/** For those who have no calendar to see meetings in. */
export function CalendarTip() {
  if (calendarTipDismissed.value || calendarSources.value.system || upcomingRecordable.value.length > 0) return null;
  return (
    <div class="orvu-voice-tip">
      <button type="button" class="orvu-link-btn" onClick={() => openSettings('calendarSync')}>
        See meetings before they start — connect a calendar
      </button>
      <IconButton icon="x" label="Dismiss" onClick={dismissCalendarTip} />
    </div>
  );
}

function EventCard({ path, title, start, mode }: UpcomingEvent) {
  const switchMode = (toggle: HTMLInputElement) => {
    try {
      setEventAutoRecord(path, toggle.checked ? 'always' : 'ask');
    } catch (error) {
      toggle.checked = mode === 'always';
      toast(errorText(error), undefined, 'error');
    }
  };
  return (
    <div class="orvu-voice-event">
      <button type="button" onClick={() => openNote(path)}>
        <time>{new Date(start).toLocaleTimeString(undefined, { hour: '2-digit', minute: '2-digit' })}</time>
        <bdi>{title}</bdi>
      </button>
      <label>
        Auto-record
        <input
          type="checkbox"
          class="orvu-toggle"
          checked={mode === 'always'}
          onChange={({ currentTarget }) => switchMode(currentTarget)}
        />
      </label>
    </div>
  );
}

/** The next events of today and tomorrow. */
export function ComingUp() {
  const events = upcomingRecordable.value.slice(0, mostEvents);
  if (events.length === 0) return null;
  return (
    <section class="orvu-voice-coming" aria-label="Coming up">
      <h3>Coming up</h3>
      {events.map((event) => (
        <EventCard key={`${event.path}|${event.start}`} {...event} />
      ))}
    </section>
  );
}
