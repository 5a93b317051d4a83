/*
 * Draws the head of a meeting's page from its record: the folder trail, an editable title, the
 * date line, the menus and the tabs. The record is only read here. A new title goes out through
 * the rename call and a tab choice through the setter passed in, while names and folders open
 * other views. The one state kept here is whether a copied note includes its transcript.
 */
import { useSignal } from '@preact/signals';
import { Fragment } from 'preact';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { IconButton } from '../../shared/controls/IconButton';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { timeOfDay } from '../../shared/dates/dateFormatter';
import { isImeKey } from '../../shared/keyboard';
import { openMenu } from '../../shared/menu/menuState';
import { openNote } from '../../state/navigate';
import { formatMeetingLength } from '../meetingIndex/meetingDays';
import type { MeetingRecord } from '../meetingIndex/meetingRecord';
import { openVoiceView } from '../meetingIndex/voiceViews';
import { type MeetingTab, MeetingTabs, railTabs } from './MeetingTabs';
import { meetingMoreMenu, meetingShareMenu } from './meetingMenus';
import { retitleMeeting } from './renameMeeting';
import { TemplateRow } from './TemplateRow';

interface MeetingHeaderProps {
  readonly meeting: MeetingRecord;
  readonly leafId: string;
  readonly timing: TranscriptTiming | null;
  readonly tab: MeetingTab;
  readonly setTab: (tab: MeetingTab) => void;
}

/**
 * The first folder segment gives way to a fixed crumb for the kind of note.
 * "Meetings/Clients/North" gives Meetings, then Clients with the view "folder:Meetings/Clients",
 * then North with the whole path. The cut comes after the mapping, so that each view still counts
 * its path from the first segment.
 */
function Breadcrumb({ meeting }: Pick<MeetingHeaderProps, 'meeting'>) {
  const segments = meeting.folder.split('/');
  const crumbs = [
    meeting.type === 'voice-note'
      ? { label: 'Voice notes', view: 'voice-notes' }
      : { label: 'Meetings', view: 'meetings' },
    ...segments.map((label, index) => ({ label, view: `folder:${segments.slice(0, index + 1).join('/')}` })).slice(1),
  ];
  return (
    <nav class="orvu-voice-crumbs" aria-label="Breadcrumb">
      {crumbs.map(({ label, view }, index) => (
        <Fragment key={view}>
          {index > 0 && <span aria-hidden="true"> › </span>}
          <button type="button" class="orvu-hit" onClick={() => openVoiceView(view)}>
            {label}
          </button>
        </Fragment>
      ))}
    </nav>
  );
}

function TitleField({ meeting }: Pick<MeetingHeaderProps, 'meeting'>) {
  const field = useFieldValue<HTMLTextAreaElement>(meeting.title);
  // Runs whenever the field loses focus. Line breaks with the blanks around them become one space,
  // so "Plan\n  B" is saved as "Plan B".
  const commit = (input: HTMLTextAreaElement) => {
    const title = input.value.trim().replace(/\s*\n\s*/g, ' ');
    // An unchanged title isn't sent, and a refused one isn't kept. In both cases the stored title
    // goes back into the field, which also drops stray blanks around an unchanged one.
    if (title === meeting.title || !retitleMeeting(meeting.path, title)) input.value = meeting.title;
  };
  return (
    <textarea
      ref={field}
      class="orvu-voice-title"
      rows={1}
      aria-label="Meeting title"
      enterkeyhint="done"
      onBlur={(event) => commit(event.currentTarget)}
      onKeyDown={(event) => {
        // An Enter that only confirms an input method's composition must not end the editing.
        if (event.key === 'Enter' && !isImeKey(event)) {
          // Renamed, the note opens anew, and its editor would get the key.
          event.preventDefault();
          // Leaving the field is what commits, so Enter and a click elsewhere take the same path
          // and the title is sent once.
          event.currentTarget.blur();
        }
        // With the stored title back in place, the commit at the next blur finds nothing to
        // rename.
        if (event.key === 'Escape') event.currentTarget.value = meeting.title;
      }}
    />
  );
}

/** "Tue 13 Oct · 19:00–19:42", as the reader's language has it. */
function whenText(start: number, seconds: number | null): string {
  // The date is that of the start alone. A length of 2520 seconds from 19:00 adds "–19:42"; a
  // length of null or 0 leaves just the start.
  const day = new Date(start).toLocaleDateString(undefined, { weekday: 'short', day: 'numeric', month: 'short' });
  return `${day} · ${timeOfDay(start)}${seconds ? `–${timeOfDay(start + seconds * 1000)}` : ''}`;
}

/**
 * Each part is left out when its value is missing. The length uses a conditional because a bare 0
 * before && would be drawn as "0". Attendees pass through a Set, since a name listed twice would
 * give two buttons the same key. An event path without ".md", in either case, gets it before it is
 * opened.
 */
function MetaLine({ meeting }: Pick<MeetingHeaderProps, 'meeting'>) {
  const { start, durationSecs, source, attendees, event } = meeting;
  return (
    <div class="orvu-voice-meta">
      {start !== null && <span class="orvu-tnum">{whenText(start, durationSecs)}</span>}
      {durationSecs ? <span>{formatMeetingLength(durationSecs)}</span> : null}
      {source && <span class="orvu-voice-source">{source}</span>}
      {[...new Set(attendees)].map((name) => (
        <button
          key={name}
          type="button"
          class="orvu-hit orvu-voice-attendee"
          onClick={() => openVoiceView(`person:${name}`)}
        >
          {name}
        </button>
      ))}
      {event && (
        <button
          type="button"
          class="orvu-hit orvu-link-btn"
          onClick={() => openNote(/\.md$/i.test(event) ? event : `${event}.md`)}
        >
          Event ↗
        </button>
      )}
    </div>
  );
}

/** Where a meeting lies, what it is called, when and with whom it was, and what can be done with it. */
export function MeetingHeader({ meeting, leafId, timing, tab, setTab }: MeetingHeaderProps) {
  // Kept here, not in the menu, so that the choice outlasts the menu's closing. The share menu is
  // handed over as a function that reads this signal each time it is called, the other menu as a
  // list built at the click.
  const includesTranscript = useSignal(false);
  return (
    <header class="orvu-voice-head">
      <Breadcrumb meeting={meeting} />
      <div class="orvu-voice-titlerow">
        <TitleField meeting={meeting} />
        <IconButton
          icon="share"
          label="Share"
          onClick={(event) => openMenu(event.currentTarget, () => meetingShareMenu(meeting.path, includesTranscript))}
        />
        <IconButton icon="sparkles" label="Ask" onClick={() => setTab('ask')} />
        <IconButton
          icon="ellipsis"
          label="More"
          onClick={(event) => openMenu(event.currentTarget, meetingMoreMenu(meeting, leafId, timing), { align: 'end' })}
        />
      </div>
      <MetaLine meeting={meeting} />
      {meeting.type !== 'voice-note' && <TemplateRow meeting={meeting} />}
      <MeetingTabs tabs={['notes', ...railTabs]} tab={tab} setTab={setTab} />
    </header>
  );
}
