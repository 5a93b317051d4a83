/*
 * Shows cards for the next few events that can be recorded, with a switch for recording them
 * automatically. A switch writes to the event's note, and the cards are drawn from a signal.
 */
import { timeOfDay } from '../../shared/dates/dateFormatter';
import { todayIso } from '../../shared/dates/days';
import { toastIfFails } from '../../shared/toast/toast';
import { openNote } from '../../state/navigate';
import { today } from '../../state/today';
import { setEventAutoRecord, type UpcomingEvent, upcomingRecordable } from '../meetingIndex/autoRecord';

const mostEvents = 3;
function EventCard({ path, title, start, mode }: UpcomingEvent) {
  const switchMode = (toggle: HTMLInputElement) => {
    // The setting knows two modes here: on is "always", off is "ask".
    const isSet = toastIfFails(() => setEventAutoRecord(path, toggle.checked ? 'always' : 'ask'));
    // The browser has already flipped the box by now. After a failure the mode is unchanged, so no
    // new draw would flip it back.
    if (!isSet) toggle.checked = mode === 'always';
  };
  return (
    <div class="orvu-voice-event">
      <button type="button" onClick={() => openNote(path)}>
        <time>
          {todayIso(new Date(start)) > today.value && 'Tomorrow '}
          {timeOfDay(start)}
        </time>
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
  // Without events the heading goes too.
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
