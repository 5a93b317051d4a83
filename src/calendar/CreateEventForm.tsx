/*
 * Collects a title and a calendar for a time span that was already chosen, and hands all three to
 * `createEvent`. The title is mirrored into the shared input drafts with each edit, so it outlives
 * the form; creating the event or cancelling empties that draft, and closing the form in another
 * way leaves it for the next one. The calendar isn't kept and starts from the default.
 */
import { useEffect, useMemo, useRef, useState } from 'preact/hooks';
import { SelectSetting } from '../shared/controls/SelectSetting';
import { TextButton } from '../shared/controls/TextButton';
import { minutesToClock } from '../shared/dates/clockTexts';
import { withFallback } from '../shared/withFallback';
import { inputDraft, setInputDraft } from '../state/inputDrafts';
import { isShared } from '../state/sharing/sharedFolders';
import { calendarFolder } from './calendarFolders';
import { whenText } from './calendarItem';
import { createEvent } from './createEvent';
import type { EventDraft } from './eventNote';

interface CreateEventFormProps {
  readonly draft: EventDraft;
  readonly calendars: readonly string[];
  /** "" for none. */
  readonly defaultCalendar: string;
  readonly onDone: () => void;
}

/**
 * When it can't be found out whether the folder is shared, the calendar is listed by its bare
 * name, so one failed lookup doesn't cost the whole form.
 */
function calendarOption(name: string) {
  return { id: name, label: withFallback(() => isShared(calendarFolder(name)), false) ? `${name} · Shared` : name };
}

/** What was typed when the form was left. The next one begins with it. */
const draftKey = 'event';

/** Asks for the title and calendar of a new event. When the note can't be written it stays, with what was typed. */
export function CreateEventForm({ draft, calendars, defaultCalendar, onDone }: CreateEventFormProps) {
  const [title, setTitle] = useState(() => inputDraft(draftKey));
  const [calendar, setCalendar] = useState(defaultCalendar);
  const field = useRef<HTMLInputElement>(null);
  // Empty names are left out, as "" is already the id of "No calendar".
  const options = useMemo(
    () => [{ id: '', label: 'No calendar' }, ...calendars.filter(Boolean).map(calendarOption)],
    [calendars],
  );
  // Not earlier: a popover is hidden until it has been measured.
  useEffect(() => {
    field.current?.focus({ preventScroll: true });
    // A title carried over from last time is selected, so typing replaces it.
    field.current?.select();
  }, []);

  function edit(text: string): void {
    setInputDraft(draftKey, text);
    setTitle(text);
  }
  // Serves both Cancel and a successful creation. The draft is emptied here, or the next form
  // would begin with this title.
  function finish(): void {
    setInputDraft(draftKey, '');
    onDone();
  }
  function submit(event: Event): void {
    // Otherwise the browser would submit the form itself and load a page.
    event.preventDefault();
    // Null means that no note was written: `finish` is skipped, so form and draft stay for another
    // try.
    if (createEvent({ ...draft, title, calendar }) !== null) finish();
  }

  // Worked out for all-day events too, but then null is passed on in their place.
  const times = [minutesToClock(draft.startMin), minutesToClock(draft.endMin)] as const;
  return (
    <form class="orvu-cal-card" onSubmit={submit}>
      <div class="orvu-cal-card-line mod-head">{whenText(draft.day, draft.endDay, draft.allDay ? null : times)}</div>
      <input
        ref={field}
        class="orvu-input"
        placeholder="Event title"
        aria-label="Event title"
        dir="auto"
        enterKeyHint="done"
        value={title}
        onInput={(event) => edit(event.currentTarget.value)}
      />
      <SelectSetting label="Calendar" value={calendar} options={options} onPick={setCalendar} />
      <div class="orvu-cal-card-foot">
        <TextButton label="Cancel" mods="mod-ghost" onClick={finish} />
        <button type="submit" class="orvu-btn mod-sm mod-primary" disabled={!title.trim()}>
          Create
        </button>
      </div>
    </form>
  );
}
