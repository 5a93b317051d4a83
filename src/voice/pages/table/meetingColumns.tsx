/*
 * Defines the optional columns of the meetings table, draws their cells and keeps track of which
 * are shown. One list, `meetingColumns`, drives it all: cells are looked up in it by id, the menu
 * has one entry per column, and a toggle filters it. A toggle writes the new ids both to a signal
 * here and to the workspace state; `visibleMeetingColumns` reads the signal first and falls back
 * to the workspace state.
 */
import { computed, type ReadonlySignal, signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { Icon } from '../../../shared/icons/Icon';
import type { MenuEntry } from '../../../shared/menu/menuState';
import { chipHue } from '../../../shared/text/textHues';
import { patchWorkspaceState, workspaceState } from '../../../state/workspaceState';
import { formatMeetingLength } from '../../meetingIndex/meetingDays';
import type { MeetingRecord } from '../../meetingIndex/meetingRecord';

interface MeetingColumn {
  readonly id: string;
  readonly header: string;
  readonly cell: (record: MeetingRecord) => ComponentChildren;
}

const mostInitials = 3;

/** The first letter of a name on a disc. */
export function PersonInitial({ name }: { readonly name: string }) {
  // Destructuring a string takes a whole code point, so an emoji at the start isn't cut in half.
  // An empty name gives an empty disc.
  const [initial = ''] = name;
  return (
    <span class="orvu-avatar" style={{ '--orvu-avatar-h': chipHue(name) }}>
      {initial.toUpperCase()}
    </span>
  );
}

/**
 * Five attendees give three discs and "+2", with all five names in the tooltip; exactly three give
 * no "+" part.
 */
function peopleCell({ attendees }: MeetingRecord) {
  if (attendees.length === 0) return null;
  return (
    <span class="orvu-voice-people" title={attendees.join(', ')}>
      {attendees.slice(0, mostInitials).map((name) => (
        <PersonInitial key={name} name={name} />
      ))}
      {attendees.length > mostInitials && <span>+{attendees.length - mostInitials}</span>}
    </span>
  );
}

/** The glyph says what is counted where the table is too narrow for its headers. */
function countCell(count: number, icon: string) {
  if (count === 0) return null;
  return (
    <span class="orvu-voice-count">
      <Icon name={icon} size={13} />
      {count}
    </span>
  );
}

/** The columns that can be shown beside the title, in their order. */
export const meetingColumns: readonly MeetingColumn[] = [
  { id: 'people', header: 'People', cell: peopleCell },
  { id: 'length', header: 'Length', cell: ({ durationSecs }) => formatMeetingLength(durationSecs) || null },
  { id: 'source', header: 'Source', cell: ({ source }) => source },
  { id: 'actions', header: 'Action items', cell: ({ actionItems }) => countCell(actionItems, 'square-check') },
  { id: 'moments', header: 'Moments', cell: ({ moments }) => countCell(moments, 'star') },
  { id: 'folder', header: 'Folder', cell: ({ folder }) => folder || null },
  { id: 'template', header: 'Template', cell: ({ template }) => template },
];

/**
 * An id that matches no column gives undefined, which renders as nothing.
 */
export function meetingCell(record: MeetingRecord, id: string): ComponentChildren {
  return meetingColumns.find((column) => column.id === id)?.cell(record);
}

/**
 * Null until the first toggle. From then on it takes precedence over the columns in the workspace
 * state.
 */
const chosen = signal<readonly string[] | null>(null);

/** Ids of the columns that every list of meetings shows. */
export const visibleMeetingColumns: ReadonlySignal<readonly string[]> = computed(
  () => chosen.value ?? workspaceState().voiceColumns,
);

function toggleColumn(toggled: string): void {
  const shown = visibleMeetingColumns.peek();
  // Keeps every shown column but the toggled one, and the toggled one only if it was hidden. With
  // people and length shown, toggling length leaves people, while toggling source gives people,
  // length, source. Filtering the full list keeps its order, and drops ids that it doesn't have.
  const voiceColumns = meetingColumns.map(({ id }) => id).filter((id) => shown.includes(id) !== (id === toggled));
  chosen.value = voiceColumns;
  patchWorkspaceState({ voiceColumns });
}

export function columnsMenu(): MenuEntry[] {
  return meetingColumns.map(({ id, header }) => ({
    label: header,
    checked: visibleMeetingColumns.value.includes(id),
    keepOpen: true,
    run: () => toggleColumn(id),
  }));
}
