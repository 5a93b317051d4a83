/*
 * Puts together the start page for meetings: a search field, a record menu, banners for running
 * recordings, upcoming events, filters, the table and a field for questions. The filter lives in a
 * shared signal; search and chips patch it, which draws the page again with another selection.
 * That same selection also sets the scope of a question, so answers are asked for about what the
 * table shows.
 */
import { computed } from '@preact/signals';
import { FilterField } from '../../shared/controls/FilterField';
import { TextButton } from '../../shared/controls/TextButton';
import { formatClock } from '../../shared/dates/clockTexts';
import { Icon } from '../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { AskInput, AskSheet } from '../ask/AskSheet';
import { askMeetings } from '../ask/ask';
import {
  isMeetingRecording,
  isVoiceNoteRecording,
  startMeeting,
  stopMeeting,
  stopRecorder,
  toggleVoiceNote,
} from '../commands/record';
import { pickAndTranscribe } from '../commands/transcribe';
import { activeRecorders } from '../engine/voiceState';
import { meetings } from '../meetingIndex/meetings';
import { openMeetingNote } from '../meetingIndex/voiceViews';
import { CalendarTip } from './CalendarTip';
import { ComingUp } from './ComingUp';
import { FilterChips } from './FilterChips';
import { askScopeOf, type MeetingFilter, meetingMatches } from './meetingFilter';
import { MeetingsTable } from './table/MeetingsTable';
import { meetingFilter } from './voicePlace';

/**
 * The entries depend on what is being recorded when the menu is built, so it is handed to the menu
 * as a function.
 */
function recordMenu(): MenuEntry[] {
  return [
    isMeetingRecording()
      ? { label: 'Stop recording', icon: 'square', run: stopMeeting }
      : { label: 'Record a meeting', icon: 'circle-dot', run: startMeeting },
    isVoiceNoteRecording()
      ? { label: 'Stop the voice note', icon: 'square', run: toggleVoiceNote }
      : { label: 'Record a voice note', icon: 'mic', run: toggleVoiceNote },
    { label: 'Transcribe a file…', icon: 'file-audio', run: pickAndTranscribe },
  ];
}

const withoutVoiceNotes = computed(() => meetings.value.filter(({ type }) => type === 'meeting'));

/**
 * A component of its own, so the recorders' signal draws only the banners again and not the whole
 * page.
 */
function RecordingBanners() {
  return activeRecorders.value.map((recorder) => {
    const { kind, path, elapsedMs } = recorder;
    // The note can't be opened until the recorder has a path. The clock takes seconds, so 65000 ms
    // are passed as 65 and read 1:05.
    return (
      <div key={kind} class="orvu-voice-banner">
        <button type="button" disabled={!path} onClick={() => path && openMeetingNote(path)}>
          {`Recording now · ${formatClock(elapsedMs / 1000)}${kind === 'voicenote' ? ' · Voice note' : ''}`}
        </button>
        <TextButton label="Stop" mods="mod-danger" onClick={() => stopRecorder(recorder)} />
      </div>
    );
  });
}

/** The first page of the voice area: record, find a meeting, or ask about them. */
export function MeetingsHome() {
  const filter = meetingFilter.value;
  const change = (patch: Partial<MeetingFilter>) => {
    // Merges into the latest filter, not the one of this draw, so two patches in a row don't undo
    // each other.
    meetingFilter.value = { ...meetingFilter.peek(), ...patch };
  };
  const all = withoutVoiceNotes.value;
  // Taken once, so that all records are measured against the same moment.
  const now = Date.now();
  const shown = all.filter((record) => meetingMatches(record, filter, now));
  // Tells a list with no meetings at all from one that the filters emptied, since only the first
  // calls for a recording.
  const empty =
    all.length === 0
      ? { title: 'No meetings yet.', body: 'Record one, or transcribe a recording you already have.' }
      : { title: 'No meetings match these filters.' };
  // A question takes the time anew, as the page may have stood open for long since it was drawn.
  return (
    <div class="orvu-voice-home">
      <header>
        <h2 class="orvu-page-title">Meetings</h2>
        <FilterField label="Search meetings" value={filter.text} onInput={(text) => change({ text })} />
        <button
          type="button"
          class="orvu-btn mod-primary mod-sm"
          aria-haspopup="menu"
          onClick={(event) => openMenu(event.currentTarget, recordMenu, { align: 'end' })}
        >
          <Icon name="circle-dot" size={14} />
          <span>Record</span>
          <Icon name="chevron-down" size={14} />
        </button>
      </header>
      <RecordingBanners />
      <CalendarTip />
      <ComingUp />
      <FilterChips all={all} filter={filter} onChange={change} />
      <MeetingsTable list={shown} empty={{ icon: 'audio-lines', ...empty }} />
      <footer>
        <AskInput
          placeholder="Ask about your meetings…"
          onAsk={(question) => askMeetings(question, askScopeOf(filter, shown, Date.now()))}
        />
      </footer>
      <AskSheet />
    </div>
  );
}
