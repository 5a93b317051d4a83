import { valueText } from '../bridge/frontmatterValues';
import { errorText } from '../bridge/hostErrors';
import { noteMetaBatch } from '../bridge/indexLookups';
import type { SystemEvent } from '../bridge/records/calendar';
import type { NoteMeta } from '../bridge/records/vault';
import { noteWritten } from '../bridge/vaultChanges';
import { refreshTree, vaultFiles } from '../bridge/vaultTree';
import { minutesToClock } from '../shared/dates/clockTexts';
import { isAtOrUnder } from '../shared/pathParts';
import { answerOrToast, toast, toastError } from '../shared/toast/toast';
import { writeNewFile } from '../state/files/newFile';
import { openNote } from '../state/navigate';
import { calendarFolder, eventsFolder } from './calendarFolders';
import { calendarSources, hiddenCalendars, patchCalendarSources, setHiddenCalendars } from './calendarState';
import { syncCalendarsNow } from './calendarSync';
import { type EventDraft, type EventNote, eventNoteStem, eventNoteText } from './eventNote';
import { occurrenceUid } from './systemEvents';

function writeEventNote(note: EventNote): string {
  const path = writeNewFile(calendarFolder(note.calendar), eventNoteStem(note), '.md', eventNoteText(note));
  refreshTree();
  noteWritten(path);
  return path;
}

/** Whoever doesn't see the event that was just made would make it again. */
function tellIfHidden(title: string, calendar: string): void {
  if (calendarSources.peek().events && !hiddenCalendars.peek().includes(calendar)) return;
  const show = () => {
    patchCalendarSources({ events: true });
    setHiddenCalendars(hiddenCalendars.peek().filter((name) => name !== calendar));
  };
  toast(`Created ${title.trim()}, which the calendar hides`, { label: 'Show', run: show });
}

/** As of the last try: once one succeeds, it must not look like its own. */
let dismissFailure: (() => void) | undefined;

/** Writes the note of a new event and answers its path. Null for a blank title, and after the toast of a failure. */
export function createEvent(draft: EventDraft & Pick<EventNote, 'title' | 'calendar'>): string | null {
  const { title, calendar, allDay } = draft;
  if (!title.trim()) return null;
  const written = (day: string, minutes: number) => (allDay ? day : `${day}T${minutesToClock(minutes)}`);
  try {
    const [start, end] = [written(draft.day, draft.startMin), written(draft.endDay, draft.endMin)];
    const path = writeEventNote({ title, calendar, start, end, allDay });
    dismissFailure?.();
    tellIfHidden(title, calendar);
    return path;
  } catch (error) {
    dismissFailure = toastError(`Could not create the event: ${errorText(error)}`);
    return null;
  }
}

/** The note that an occurrence has already. A second one with its uid would confuse every sync. */
function noteWithUid(uid: string): string | null {
  const folder = eventsFolder();
  const notes = vaultFiles.peek().filter(({ kind, path }) => kind === 'md' && (!folder || isAtOrUnder(path, folder)));
  const paths = notes.map(({ path }) => path);
  const hasUid = (note: NoteMeta | null) => valueText(note?.frontmatter.event_uid ?? { t: 'null' }) === uid;
  return paths[noteMetaBatch(paths).findIndex(hasUid)] ?? null;
}

/**
 * Writes a note for one occurrence of a system event, which the host's sync then pairs with it. One that is there already
 * is opened. Null after a failure.
 */
export function createNoteForOccurrence(event: SystemEvent): string | null {
  const uid = occurrenceUid(event);
  return answerOrToast('Could not create the note', () => {
    const known = noteWithUid(uid);
    if (known !== null) {
      openNote(known);
      return known;
    }
    const path = writeEventNote({
      ...event,
      title: event.title.trim() || 'Untitled event',
      uid,
      readonly: !event.writable,
      body: event.notes,
    });
    toast(`Created ${path}`, { label: 'Open', run: () => openNote(path) });
    void syncCalendarsNow();
    return path;
  });
}
