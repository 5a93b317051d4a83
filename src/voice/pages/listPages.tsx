/*
 * Holds the simpler pages of the voice area, which share one frame with a title. Most of them
 * narrow the shared meeting signals and hand the result to the same table, so they follow changes
 * without state of their own. The page for a person also needs the meetings' texts, because
 * speakers are found only there.
 */
import type { ComponentChildren } from 'preact';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { baseName, isAtOrUnder } from '../../shared/pathParts';
import { openHandlers } from '../../state/linkClicks';
import { meetingAttendees, meetings, meetingsNeedingAttention } from '../meetingIndex/meetings';
import { areMeetingsRead, meetingFindings, useMeetingTexts } from '../meetingIndex/meetingTexts';
import { openVoiceView } from '../meetingIndex/voiceViews';
import { MeetingsTable } from './table/MeetingsTable';
import { PersonInitial } from './table/meetingColumns';

/**
 * Also used by the pages for moments and action items.
 */
export function MeetingsPageFrame({
  title,
  children,
}: {
  readonly title: string;
  readonly children: ComponentChildren;
}) {
  return (
    <div class="orvu-voice-home">
      <header>
        <h2 class="orvu-page-title">{title}</h2>
      </header>
      {children}
    </div>
  );
}

export function VoiceNotesPage() {
  return (
    <MeetingsPageFrame title="Voice notes">
      <MeetingsTable
        list={meetings.value.filter(({ type }) => type === 'voice-note')}
        empty={{ icon: 'mic', title: 'No voice notes yet.', body: 'Record one from the Record menu or the tray.' }}
      />
    </MeetingsPageFrame>
  );
}

export function NeedsAttentionPage() {
  return (
    <MeetingsPageFrame title="Needs attention">
      <MeetingsTable
        list={meetingsNeedingAttention.value}
        empty={{ icon: 'circle-check-big', title: 'Nothing needs attention.' }}
      />
    </MeetingsPageFrame>
  );
}

/** The meetings that somebody attended or spoke in. */
export function PersonPage({ name }: { readonly name: string }) {
  // Called without a selection, as anyone may have spoken in a meeting that doesn't list them as
  // an attendee.
  useMeetingTexts();
  const findings = meetingFindings.value;
  // Names must match exactly. Until a meeting's text is read it has no findings, so only its
  // attendees count.
  const list = meetings.value.filter(
    ({ path, attendees }) => attendees.includes(name) || findings.get(path)?.speakers.has(name),
  );
  // Null while texts are still being read, so the page doesn't claim that there are no meetings
  // too early.
  return (
    <MeetingsPageFrame title={name}>
      <MeetingsTable
        list={list}
        empty={areMeetingsRead.value ? { icon: 'audio-lines', title: `No meetings with ${name} yet.` } : null}
      />
    </MeetingsPageFrame>
  );
}

/** The meetings in a folder and below it. */
export function FolderPage({ path }: { readonly path: string }) {
  // Falls back to the path itself where it has no last part to show.
  return (
    <MeetingsPageFrame title={baseName(path) || path}>
      <MeetingsTable
        list={meetings.value.filter(({ folder }) => isAtOrUnder(folder, path))}
        empty={{ icon: 'audio-lines', title: 'No meetings in this folder.' }}
      />
    </MeetingsPageFrame>
  );
}

export function PeoplePage() {
  // Shown in the order the signal gives, with the number of meetings beside the name.
  const people = meetingAttendees.value;
  // A click passes on where to open the view, and the view is named by "person:" and the name.
  return (
    <MeetingsPageFrame title="People">
      {people.length === 0 && (
        <NoticeBlock class="orvu-voice-empty" icon="users" title="People appear here from meeting attendees." />
      )}
      {people.map(({ name, count }) => (
        <div key={name} class="orvu-task-nav-line">
          <button
            type="button"
            class="orvu-task-nav-row"
            {...openHandlers((where) => openVoiceView(`person:${name}`, where))}
          >
            <PersonInitial name={name} />
            <bdi class="orvu-row-label">{name}</bdi>
            <span class="orvu-badge mod-count">{count}</span>
          </button>
        </div>
      ))}
    </MeetingsPageFrame>
  );
}
