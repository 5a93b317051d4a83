import type { ComponentChildren } from 'preact';
import { useMemo } from 'preact/hooks';
import { isAtOrUnder } from '../../bridge/paths';
import { vaultStore } from '../../bridge/vaultStore';
import { baseName } from '../../shared/pathParts';
import { openHandlers } from '../../state/linkClicks';
import { askIndex } from '../../state/vault/askIndex';
import { meetingAttendees, meetings, meetingsNeedingAttention } from '../meetings/meetings';
import { openVoiceView } from '../meetings/voiceViews';
import { MeetingsTable } from '../table/MeetingsTable';
import { PersonInitial } from '../table/meetingColumns';

/** The text of a note; empty when it can't be read. */
export function readNoteOrEmpty(path: string): string {
  return askIndex(() => vaultStore().readText(path), '');
}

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
        <h2>{title}</h2>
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
        empty="No voice notes yet. Record one from the Record menu or the tray."
      />
    </MeetingsPageFrame>
  );
}

export function NeedsAttentionPage() {
  return (
    <MeetingsPageFrame title="Needs attention">
      <MeetingsTable list={meetingsNeedingAttention.value} empty="Nothing needs attention." />
    </MeetingsPageFrame>
  );
}

/** The meetings that somebody attended or spoke in. */
export function PersonPage({ name }: { readonly name: string }) {
  const all = meetings.value;
  // biome-ignore lint/correctness/useExhaustiveDependencies: `all` is a signal's value, new when a meeting changes
  const list = useMemo(
    () =>
      all.filter(({ path, attendees }) => attendees.includes(name) || readNoteOrEmpty(path).includes(`**${name}** · `)),
    [all, name],
  );
  return (
    <MeetingsPageFrame title={name}>
      <MeetingsTable list={list} empty={`No meetings with ${name} yet.`} />
    </MeetingsPageFrame>
  );
}

/** The meetings in a folder and below it. */
export function FolderPage({ path }: { readonly path: string }) {
  return (
    <MeetingsPageFrame title={baseName(path) || path}>
      <MeetingsTable
        list={meetings.value.filter(({ folder }) => isAtOrUnder(folder, path))}
        empty="No meetings in this folder."
      />
    </MeetingsPageFrame>
  );
}

export function PeoplePage() {
  const people = meetingAttendees.value;
  return (
    <MeetingsPageFrame title="People">
      {people.length === 0 && <p class="orvu-voice-empty">People appear here from meeting attendees.</p>}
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
