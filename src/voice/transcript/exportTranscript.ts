import { noteNameOf } from '../../bridge/noteNames';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { vaultStore } from '../../bridge/vaultStore';
import { clockTime, subtitleTime } from '../../shared/dates/clockTexts';
import { dirName, joinPath } from '../../shared/pathParts';
import { toast, toastIfFails } from '../../shared/toast/toast';
import { openNote } from '../../state/navigate';
import { groupWords, type SpeakerTurn, speakerTurns } from './speakerTurns';

/** As much of a turn as one subtitle shows. */
export type TranscriptCue = SpeakerTurn;

export type TranscriptFormat = 'txt' | 'srt' | 'vtt' | 'md';

const maxCueSeconds = 7;

export function subtitleCues(timing: TranscriptTiming): readonly TranscriptCue[] {
  return speakerTurns(timing).flatMap(({ first, last }) =>
    groupWords(timing, (cue, word) => word.e <= cue.s + maxCueSeconds, first, last),
  );
}

const cueTimes = ({ s, e }: TranscriptCue, separator: ',' | '.') =>
  `${subtitleTime(s, separator)} --> ${subtitleTime(e, separator)}`;

/** A blank line would end a cue. */
const oneLine = (text: string) => text.replace(/[\r\n]+/g, ' ');

/** WebVTT reads tags and entities in a cue, and "-->" as the start of the next. */
const vttText = (text: string) =>
  oneLine(text).replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

const writers: Readonly<Record<TranscriptFormat, (timing: TranscriptTiming, title: string) => string>> = {
  txt: (timing) =>
    `${speakerTurns(timing)
      .map((turn) => `${turn.speaker} (${clockTime(turn.s)}): ${turn.text}`)
      .join('\n\n')}\n`,
  md: (timing, title) =>
    `# ${title}\n\n${speakerTurns(timing)
      .map((turn) => `**${turn.speaker}** · ${clockTime(turn.s)}\n\n${turn.text}`)
      .join('\n\n')}\n`,
  srt: (timing) =>
    subtitleCues(timing)
      .map((cue, index) => `${index + 1}\n${cueTimes(cue, ',')}\n${oneLine(`${cue.speaker}: ${cue.text}`)}\n`)
      .join('\n'),
  vtt: (timing) =>
    `WEBVTT\n\n${subtitleCues(timing)
      .map((cue) => `${cueTimes(cue, '.')}\n<v ${vttText(cue.speaker)}>${vttText(cue.text)}\n`)
      .join('\n')}`,
};

/** The text of an export. Only Markdown has the title. */
export function exportTranscript(timing: TranscriptTiming, format: TranscriptFormat, title: string): string {
  return writers[format](timing, title);
}

/** An export takes the place of an earlier one, which somebody may have corrected. Answers whether that went to the trash. */
function replaceExport(path: string, text: string): boolean {
  const store = vaultStore();
  const isOther = store.exists(path) && store.readText(path) !== text;
  if (isOther) store.trash(path);
  store.write(path, text, null);
  return isOther;
}

/** Writes an export beside the recording, or else beside the note, and says how it went. */
export function exportTranscriptFile(
  meeting: { readonly path: string; readonly title: string; readonly audio: string | null },
  timing: TranscriptTiming,
  format: TranscriptFormat,
): void {
  const name = `${noteNameOf(meeting.path)}.${format === 'md' ? 'transcript.md' : format}`;
  const path = joinPath(dirName(meeting.audio || meeting.path), name);
  toastIfFails(() => {
    const hadOther = replaceExport(path, exportTranscript(timing, format, meeting.title));
    toast(`Saved ${path}${hadOther ? '. The earlier one is in the trash' : ''}`, {
      label: 'Show',
      run: () => openNote(path),
    });
  });
}
