/*
 * Draws lists of meetings as a table grouped by day, with menus for rows and columns. The list is
 * cut into runs of one day, and a window over them decides which rows are really drawn, with
 * padding rows standing in for the rest. Head and rows read the chosen columns from a signal
 * themselves, so a new choice reaches them without passing through props.
 */
import { useMemo } from 'preact/hooks';
import { moveToItem } from '../../../components/fileMenus/sharedEntries';
import { NoticeBlock, type NoticeBlockProps } from '../../../shared/blocks/NoticeBlock';
import { IconButton } from '../../../shared/controls/IconButton';
import { Icon } from '../../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../../shared/menu/menuState';
import { TablePadRow } from '../../../shared/windowedList/WindowPad';
import { openHandlers } from '../../../state/linkClicks';
import { today } from '../../../state/today';
import { deleteMeeting, deleteRecording } from '../../commands/deleteMeeting';
import { regenerateSummary } from '../../commands/transcribe';
import { renameMeeting } from '../../meeting/renameMeeting';
import { groupRunsByDay } from '../../meetingIndex/meetingDays';
import type { MeetingRecord } from '../../meetingIndex/meetingRecord';
import { seekVoice } from '../../meetingIndex/seekLinks';
import { openMeetingNote } from '../../meetingIndex/voiceViews';
import { columnsMenu, meetingCell, meetingColumns, visibleMeetingColumns } from './meetingColumns';
import { useRunWindow } from './useRunWindow';

function meetingRowMenu({ path, type, audio }: MeetingRecord): MenuEntry[] {
  // Entries that can't apply are greyed out, not left out: only meetings have a summary to
  // regenerate, and without audio there is no recording to delete.
  return [
    { label: 'Rename', icon: 'pencil', run: () => renameMeeting(path) },
    moveToItem(path),
    { label: 'Regenerate summary', icon: 'sparkles', disabled: type !== 'meeting', run: () => regenerateSummary(path) },
    'sep',
    { label: 'Delete recording, keep notes', icon: 'trash-2', disabled: !audio, run: () => deleteRecording(path) },
    { label: 'Delete', icon: 'trash-2', danger: true, run: () => deleteMeeting(path) },
  ];
}

interface MeetingsTableProps {
  readonly list: readonly MeetingRecord[];
  /** Stands in place of a table without rows. Null while it isn't known yet whether there are any. */
  readonly empty: NoticeBlockProps | null;
}

/**
 * Keeps the order of the column definitions, not that of choosing: from a, b and c, a choice of c
 * and a gives a, c. Whichever component calls it while drawing is subscribed to the choice.
 */
const shownColumns = () => meetingColumns.filter(({ id }) => visibleMeetingColumns.value.includes(id));

/** It reads a signal, so it is drawn again only for another record or other columns. */
function MeetingRow({ record }: { readonly record: MeetingRecord }) {
  const { path, title, type, status, audio } = record;
  const onContextMenu = (event: MouseEvent) => {
    // Keeps the browser's own menu from opening over this one.
    event.preventDefault();
    openMenu({ x: event.clientX, y: event.clientY }, meetingRowMenu(record));
  };
  // A badge appears only for a status other than "ready". Blanks in it become hyphens, so "in
  // progress" gives the class "is-in-progress". The cells must follow the same columns as the
  // head, between title and actions.
  return (
    <tr class="orvu-voice-row" onContextMenu={onContextMenu}>
      <td>
        <button type="button" class="orvu-voice-row-title" {...openHandlers((where) => openMeetingNote(path, where))}>
          <Icon name={type === 'voice-note' ? 'mic' : 'audio-lines'} />
          <bdi>{title}</bdi>
          {status && status !== 'ready' && (
            <span class={`orvu-voice-badge is-${status.replace(/\s/g, '-')}`}>{status}</span>
          )}
        </button>
      </td>
      {shownColumns().map(({ id }) => (
        <td key={id} data-orvu-col={id}>
          {meetingCell(record, id)}
        </td>
      ))}
      <td class="orvu-voice-row-actions">
        <IconButton icon="play" label="Play" disabled={!audio} onClick={() => seekVoice(path, 0)} />
        <IconButton icon="external-link" label="Open" onClick={() => openMeetingNote(path, { newTab: true })} />
        <IconButton
          icon="ellipsis"
          label="More"
          onClick={({ currentTarget }) => openMenu(currentTarget, meetingRowMenu(record), { align: 'end' })}
        />
      </td>
    </tr>
  );
}

/** It reads a signal and has no props, so scrolling doesn't draw it again. */
function TableHead() {
  return (
    <thead>
      <tr>
        <th scope="col">Title</th>
        {shownColumns().map(({ id, header }) => (
          <th key={id} scope="col" data-orvu-col={id}>
            {header}
          </th>
        ))}
        <th scope="col">
          <IconButton
            icon="columns-3"
            label="Choose columns"
            onClick={({ currentTarget }) => openMenu(currentTarget, columnsMenu, { align: 'end' })}
          />
        </th>
      </tr>
    </thead>
  );
}

function Pad(props: { readonly columns: number; readonly height: number }) {
  // The row needs a table body around it, because it stands beside the bodies of the runs.
  return <tbody>{TablePadRow(props)}</tbody>;
}

function Table({ list }: Pick<MeetingsTableProps, 'list'>) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the labels change with the day
  const runs = useMemo(() => groupRunsByDay(list, new Date()), [list, today.value]);
  // Gives the parts of the runs in sight and the heights of what is left out above and below. The
  // ref lets it find the table.
  const { table, slices, padTop, padBottom } = useRunWindow(runs);
  // Two more than the chosen columns, for title and actions: three chosen make five.
  const span = shownColumns().length + 2;
  // Bodies are keyed by the run's index, rows by the note's path, so a path may stand only once in
  // a run. The bounds of a slice count within its run, and the day's row is drawn only where the
  // slice says so.
  return (
    <table ref={table} class="orvu-voice-table mod-meetings">
      <TableHead />
      <Pad columns={span} height={padTop} />
      {slices.map(({ run, index, hasDay, first, end }) => (
        <tbody key={index}>
          {hasDay && (
            <tr class="orvu-voice-dayrow">
              <th colSpan={span} scope="rowgroup">
                {run.label}
              </th>
            </tr>
          )}
          {run.items.slice(first, end).map((record) => (
            <MeetingRow key={record.path} record={record} />
          ))}
        </tbody>
      ))}
      <Pad columns={span} height={padBottom} />
    </table>
  );
}

/** Every list of meetings: rows under their days, with the columns that the user chose. */
export function MeetingsTable({ list, empty }: MeetingsTableProps) {
  // The table is a component of its own because its hooks must not run on some draws and be
  // skipped on others.
  if (list.length > 0) return <Table list={list} />;
  // With null nothing is drawn, neither table nor notice.
  return empty && <NoticeBlock class="orvu-voice-empty" {...empty} />;
}
