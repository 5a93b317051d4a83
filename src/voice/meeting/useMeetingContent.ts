import { useMemo } from 'preact/hooks';
import { noteMeta } from '../../bridge/indexLookups';
import type { NoteMeta } from '../../bridge/records/vault';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { vaultStore } from '../../bridge/vaultStore';
import { withFallback } from '../../shared/withFallback';
import { type MeetingRecord, type Moment, readMoments } from '../meetingIndex/meetingRecord';
import { meetingsRevision } from '../meetingIndex/meetings';
import { sectionBody } from '../note/sections';
import { parseTranscriptSection, type SpeakerTurn, speakerTurns } from '../transcript/speakerTurns';
import { readMeetingTiming } from '../transcript/timing';

export interface MeetingContent {
  readonly timing: TranscriptTiming | null;
  readonly turns: readonly SpeakerTurn[];
  readonly moments: readonly Moment[];
  /** A line for each thing that the note names and that can't be used. */
  readonly problems: readonly string[];
}

function unreadableProperties(meeting: MeetingRecord, properties: NoteMeta['frontmatter']): readonly string[] {
  const { start, durationSecs: duration, audio, timing, event } = meeting;
  return Object.entries({ start, duration, audio, timing, event }).flatMap(([key, read]) => {
    const stored = properties[key];
    return read === null && stored && stored.t !== 'null' && stored.v !== '' ? [key] : [];
  });
}

/**
 * What the rail shows of a meeting, read again whenever a meeting has changed. The timing and the turns keep their
 * identity while they say the same, so that saving the note doesn't draw its transcript again.
 */
export function useMeetingContent(meeting: MeetingRecord): MeetingContent {
  const revision = meetingsRevision.value;
  const { path } = meeting;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for the files
  const { timing, transcript, properties } = useMemo(() => {
    const timing = readMeetingTiming(meeting.timing);
    const text = timing ? '' : withFallback(() => vaultStore().readText(path), '');
    return {
      timing,
      transcript: sectionBody(text, 'Transcript') ?? '',
      properties: withFallback(() => noteMeta(path), null)?.frontmatter ?? {},
    };
  }, [path, meeting.timing, revision]);
  const turns = useMemo(
    () => (timing ? speakerTurns(timing) : parseTranscriptSection(transcript)),
    [timing, transcript],
  );
  const unreadable = unreadableProperties(meeting, properties);
  const problems = [
    ...(meeting.timing && !timing ? [`The times of the words can't be read: ${meeting.timing}`] : []),
    ...(unreadable.length > 0 ? [`Properties that can't be read: ${unreadable.join(', ')}`] : []),
  ];
  return { timing, turns, moments: readMoments(properties.moments), problems };
}
