/*
 * Shows a meeting twice: played back with waveform, speaker tracks and moments, and while it is
 * being recorded with a live transcript. Both samples draw on one made-up timing, from which the
 * speaker turns are worked out once. They also share the time signal, so seeking in one moves the
 * other. The recording sample gets its state by feeding a snapshot and then an event into the
 * voice engine's own handlers.
 */
import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { TranscriptTiming } from '../../../../src/bridge/records/voice';
import { applyVoiceSnapshot, handleVoiceEvent } from '../../../../src/voice/engine/voiceState';
import { LiveRecordingBar } from '../../../../src/voice/meeting/LiveRecordingBar';
import { MomentsList } from '../../../../src/voice/player/MomentsList';
import { SpeakerTracks, speakerTracks } from '../../../../src/voice/player/SpeakerTracks';
import { Waveform } from '../../../../src/voice/player/Waveform';
import { speakerTurns } from '../../../../src/voice/transcript/speakerTurns';
import { TranscriptPane } from '../../../../src/voice/transcript/TranscriptPane';
import type { GallerySection } from '../section';

const path = 'meetings/House meeting.md';
const said = ['So the stairwell light is on a timer now.', 'Then let us ask for three minutes instead of one.'];
/**
 * Each word lasts one second, and the second speaker starts at 10. The nine words of the first
 * sentence cover 0 to 9, the ten of the second 10 to 20, which is where the duration of 20 below
 * comes from. A first sentence of more than ten words would overlap the second. The two sines keep
 * the peaks between 0 and 255.
 */
const timing: TranscriptTiming = {
  version: 1,
  speakers: { 0: 'Priya', 1: 'Ines' },
  words: said.flatMap((text, spk) =>
    text.split(' ').map((w, index) => ({ w, s: spk * 10 + index, e: spk * 10 + index + 1, spk })),
  ),
  peaks: Array.from({ length: 160 }, (_, index) => 255 * Math.abs(Math.sin(index / 5) * Math.sin(index * 1.7))),
};
const turns = speakerTurns(timing);
/**
 * Both times lie inside the 20 seconds; the first moment has no title, so the list shows that case
 * too.
 */
const moments = [
  { t: 2, d: 0, title: '' },
  { t: 15, d: 4, title: 'Three minutes instead of one' },
];
const time = signal(6);
const seek = (seconds: number) => {
  time.value = seconds;
};

function Played() {
  return (
    <div>
      <div class="orvu-voice-player">
        <Waveform peaks={timing.peaks} moments={moments} time={time} duration={20} onSeek={seek} />
        <SpeakerTracks tracks={speakerTracks(turns)} duration={20} solo={null} onSolo={() => {}} />
      </div>
      <MomentsList path={path} moments={moments} onSeek={seek} />
    </div>
  );
}

function Recorded() {
  // Runs once after mounting. The snapshot goes first, so a meeting is listening at this path when
  // the partial words arrive. The path must be the one given to the bar and the pane below.
  useEffect(() => {
    const idle = { state: 'idle', path: null, elapsedMs: 0 } as const;
    applyVoiceSnapshot({
      dictation: idle,
      voicenote: idle,
      models: {},
      meeting: { state: 'listening', path, elapsedMs: 24_000 },
    });
    handleVoiceEvent({
      t: 'partial',
      what: 'meeting',
      committed: 'I can write to the caretaker.',
      tentative: 'should I mention',
    });
  }, []);
  return (
    <div>
      <LiveRecordingBar path={path} />
      <TranscriptPane path={path} timing={null} blocks={turns} time={time} onSeek={seek} live />
    </div>
  );
}

/** The parts of a meeting's page. */
export const meetingViewSections: readonly GallerySection[] = [
  { title: 'Recording and moments', Samples: Played },
  { title: 'Live transcript', Samples: Recorded },
];
