/*
 * Builds the two menus of a meeting's header: one for copying and sharing its note, one for
 * working on its recording and transcript. The entries take their disabled state from the meeting
 * record, the timing and the vault's root at the time of building, and their actions hand over to
 * commands elsewhere. Copying is the exception: the text is put together here, from the open
 * editor if it holds the note and otherwise from the vault.
 */
import type { Signal } from '@preact/signals';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { voiceHost } from '../../bridge/services/voice';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultPath } from '../../bridge/vaultTree';
import { currentNoteEditor } from '../../editor/currentEditor';
import { openShareFor } from '../../live/sharing/SharePopover';
import { openPublishDialog } from '../../live/sharing/sharingMenuItems';
import { copyToClipboard } from '../../shared/copyToClipboard';
import type { MenuEntry } from '../../shared/menu/menuState';
import { baseName, dirName } from '../../shared/pathParts';
import { climbsUp } from '../../shared/recordRules';
import { withFallback } from '../../shared/withFallback';
import { deleteMeeting, deleteRecording } from '../commands/deleteMeeting';
import { retranscribe } from '../commands/transcribe';
import type { MeetingRecord } from '../meetingIndex/meetingRecord';
import { setOpenAsNote } from '../meetingIndex/meetings';
import { findSection } from '../note/sections';
import { exportTranscriptFile } from '../transcript/exportTranscript';

/** A meeting's note as it is copied, with what was typed last. Fails when it can't be read. */
function noteTextForCopy(path: string, withTranscript: boolean): string {
  // The editor may hold text that isn't stored yet, but it counts only when its path is this
  // note's.
  const editor = currentNoteEditor.peek();
  const text = editor?.path === path ? editor.handle.view.state.doc.toString() : vaultStore().readText(path);
  const transcript = withTranscript ? undefined : findSection(text, 'Transcript');
  // Cuts the section out and joins what stands around it. A section from 120 to 480 in a text of
  // 500 characters leaves the first 120 and the last 20. Without such a section the text stays
  // whole.
  return transcript ? text.slice(0, transcript.start) + text.slice(transcript.end) : text;
}

const exportFormats = [
  ['txt', 'TXT'],
  ['srt', 'SRT'],
  ['vtt', 'VTT'],
  ['md', 'Markdown'],
] as const;

/** Has the host offer a copy of a recording. What comes of it, the host shows. */
function saveAudioAs(absolutePath: string, name: string): void {
  voiceHost.saveAs(absolutePath, name).catch(() => {});
}

function copyAsMarkdown(path: string, withTranscript: boolean): void {
  // A failed read becomes null and nothing is copied. The test is against null because an empty
  // note is a valid text.
  const text = withFallback(() => noteTextForCopy(path, withTranscript), null);
  if (text !== null) void copyToClipboard(text, 'Copied as Markdown');
}

/**
 * Reading the signal's value here ties the tick to whoever draws the menu, while the actions peek,
 * as they need only the value at the click.
 */
export function meetingShareMenu(path: string, includesTranscript: Signal<boolean>): readonly MenuEntry[] {
  return [
    { label: 'Copy as Markdown', icon: 'copy', run: () => copyAsMarkdown(path, includesTranscript.peek()) },
    {
      label: 'Include transcript',
      checked: includesTranscript.value,
      keepOpen: true,
      // The menu stays open after this, so the choice can be made first and the copy taken next.
      run: () => {
        includesTranscript.value = !includesTranscript.peek();
      },
    },
    'sep',
    { label: 'Share…', icon: 'users', run: () => openShareFor(path) },
    { label: 'Publish…', icon: 'globe', run: () => openPublishDialog(dirName(path)) },
  ];
}

/**
 * Without a recording, transcribing again, exporting the audio and deleting the recording are
 * disabled. Exporting the transcript depends on the timing instead, so it can still be open to a
 * meeting whose audio is gone.
 */
export function meetingMoreMenu(
  meeting: MeetingRecord,
  leafId: string,
  timing: TranscriptTiming | null,
): readonly MenuEntry[] {
  const { audio } = meeting;
  const root = vaultPath();
  return [
    {
      label: 'Transcribe again with…',
      icon: 'refresh-cw',
      disabled: !audio,
      items: [
        { label: 'On this device', run: () => void retranscribe(meeting.path, 'local') },
        { label: 'Devev Idari', run: () => void retranscribe(meeting.path, 'cloud') },
      ],
    },
    {
      label: 'Export transcript',
      icon: 'file-text',
      disabled: !timing,
      items: exportFormats.map(([format, label]) => ({
        label,
        // A disabled entry shouldn't get here; the check also narrows the type, as timing may be
        // null.
        run: () => timing && exportTranscriptFile(meeting, timing, format),
      })),
    },
    {
      label: 'Export recording',
      icon: 'file-audio',
      // The note names the file, and the host is handed an absolute path.
      disabled: !audio || root === null || climbsUp(audio),
      // The recording's path is relative to the vault, so the root goes before it. A null root
      // disables the entry above, or the path would begin with "null/".
      run: () => audio && saveAudioAs(`${root}/${audio}`, baseName(audio)),
    },
    { label: 'Open as note', icon: 'file-text', run: () => setOpenAsNote(leafId, true) },
    'sep',
    {
      label: 'Delete recording, keep notes',
      icon: 'trash-2',
      disabled: !audio,
      run: () => void deleteRecording(meeting.path),
    },
    { label: 'Delete meeting', icon: 'trash-2', danger: true, run: () => void deleteMeeting(meeting.path) },
  ];
}
