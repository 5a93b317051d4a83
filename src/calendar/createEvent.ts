import { errorText } from '../bridge/hostErrors';
import type { SystemEvent } from '../bridge/records/calendar';
import { noteWritten } from '../bridge/vaultChanges';
import { refreshTree } from '../bridge/vaultTree';
import { minutesToClock } from '../shared/dates/clockTexts';
import { toast } from '../shared/toast/toast';
import { writeNewFile } from '../state/files/newFile';
import { openNote } from '../state/navigate';
import { calendarFolder } from './calendarFolders';
import { syncCalendarsNow } from './calendarSync';
import { type EventDraft, type EventNote, eventNoteStem, eventNoteText } from './eventNote';

function writeEventNote(note: EventNote): string {
  const path = writeNewFile(calendarFolder(note.calendar), eventNoteStem(note), '.md', eventNoteText(note));
  refreshTree();
  noteWritten(path);
  return path;
}

/** Writes the note of a new event and answers its path. Null for a blank title, and after the toast of a failure. */
export function createEvent(draft: EventDraft & Pick<EventNote, 'title' | 'calendar'>): string | null {
  const { title, calendar, allDay } = draft;
  if (!title.trim()) return null;
  const written = (day: string, minutes: number) => (allDay ? day : `${day}T${minutesToClock(minutes)}`);
  try {
    const [start, end] = [written(draft.day, draft.startMin), written(draft.endDay, draft.endMin)];
    return writeEventNote({ title, calendar, start, end, allDay });
  } catch (error) {
    toast(`Could not create the event: ${errorText(error)}`, undefined, 'error');
    return null;
  }
}

/** Writes a note for one occurrence of a system event, which the host's sync then pairs with it. Null after a failure. */
export function createNoteForOccurrence(event: SystemEvent): string | null {
  const uid = event.uid || event.id;
  try {
    const path = writeEventNote({
      ...event,
      title: event.title.trim() || 'Untitled event',
      uid: event.occurrence ? `${uid}@${event.occurrence}` : uid,
      readonly: !event.writable,
      body: event.notes,
    });
    toast(`Created ${path}`, { label: 'Open', run: () => openNote(path) });
    void syncCalendarsNow();
    return path;
  } catch (error) {
    toast(`Could not create the note: ${errorText(error)}`, undefined, 'error');
    return null;
  }
}
