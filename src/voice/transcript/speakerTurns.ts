import type { TranscriptTiming } from '../../bridge/records/voice';
import type { TimedWord } from './timing';

/** What one person says without a longer pause. */
export interface SpeakerTurn {
  readonly speaker: string;
  readonly spk: number | null;
  readonly s: number;
  readonly e: number;
  readonly text: string;
  /** Its words among those of the timing file: the first, and one past the last. */
  readonly first: number;
  readonly last: number;
}

const maxTurnGapSeconds = 2;

function speakerName(timing: TranscriptTiming, spk: number | null): string {
  return spk === null ? 'Speaker' : (timing.speakers[spk] ?? `Speaker ${spk}`);
}

/** Groups the words from `from` to before `to`; `joins` says whether a word goes on with the group before it. */
export function groupWords(
  timing: TranscriptTiming,
  joins: (group: SpeakerTurn, word: TimedWord) => boolean,
  from = 0,
  to = timing.words.length,
): SpeakerTurn[] {
  const groups: SpeakerTurn[] = [];
  timing.words.slice(from, to).forEach((word, offset) => {
    const { w, s, e, spk } = word;
    const index = from + offset;
    const group = groups.at(-1);
    if (group && joins(group, word))
      groups[groups.length - 1] = { ...group, e, text: `${group.text} ${w}`, last: index + 1 };
    else groups.push({ speaker: speakerName(timing, spk), spk, s, e, text: w, first: index, last: index + 1 });
  });
  return groups;
}

export function speakerTurns(timing: TranscriptTiming): readonly SpeakerTurn[] {
  return groupWords(timing, (turn, word) => word.spk === turn.spk && word.s <= turn.e + maxTurnGapSeconds);
}

const turnHeading = /^\*\*(.+?)\*\* · (\d+):(\d\d):(\d\d)\s*$/;

/** The turns in the body of a note's Transcript section. They know their start, but no words. */
export function parseTranscriptSection(body: string): readonly SpeakerTurn[] {
  const turns: { readonly speaker: string; readonly s: number; readonly lines: string[] }[] = [];
  for (const line of body.split(/\r?\n/)) {
    const [, speaker, ...clock] = turnHeading.exec(line) ?? [];
    if (speaker !== undefined)
      turns.push({ speaker, s: clock.reduce((sum, part) => sum * 60 + Number(part), 0), lines: [] });
    else if (line.trim() !== '') turns.at(-1)?.lines.push(line.trim());
  }
  return turns.map(({ speaker, s, lines }) => ({
    speaker,
    spk: null,
    s,
    e: s,
    text: lines.join(' '),
    first: 0,
    last: 0,
  }));
}
