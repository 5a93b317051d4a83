/*
 * Checks the path of a transcript from a stored timing file through turns and cues to the exported
 * texts, and back from Markdown to turns. Word lookup and waveform bars are tested beside it. Most
 * tests share one small timing whose words sit at the edges of the rules.
 */
import { expect, test } from 'vitest';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { waveformBars } from '../player/Waveform';
import { exportTranscript, subtitleCues } from './exportTranscript';
import { parseTranscriptSection, speakerTurns } from './speakerTurns';
import { readTimingFile } from './timing';
import { wordIndexAt } from './wordTimes';

/**
 * The second word starts exactly 2 seconds after the first ends and joins its turn; the third
 * comes 2.1 seconds later and doesn't. Speaker 3 has no name here, and the two long fractions must
 * round up, one of them into the next hour.
 */
const timing: TranscriptTiming = {
  version: 1,
  speakers: { 1: 'R&D <Ann>' },
  words: [
    { w: 'a<b', s: 0, e: 1, spk: 1 },
    { w: '-->', s: 3, e: 4, spk: 1 },
    { w: 'later', s: 6.1, e: 7, spk: 1 },
    { w: 'who', s: 124, e: 125.2496, spk: null },
    { w: 'me', s: 3599, e: 3599.9996, spk: 3 },
  ],
};

test('a timing file keeps what can be used', () => {
  // The first word has no end and is dropped; the last keeps its place but loses a speaker given
  // as text.
  const words = [{ w: 'a', s: 0 }, null, { w: 'b', s: 1, e: 2, spk: '1' }];
  expect(readTimingFile({ version: 1, speakers: { 1: 'Ann', 2: 5 }, words, peaks: [1, 'x'] })).toEqual({
    version: 1,
    speakers: { 1: 'Ann' },
    words: [{ w: 'b', s: 1, e: 2, spk: null }],
    peaks: [1],
  });
  expect([{ version: 2, words }, { version: 1 }, []].map(readTimingFile)).toEqual([null, null, null]);
});

test('a turn ends with its speaker or a pause of more than two seconds, a cue after seven', () => {
  expect(exportTranscript(timing, 'txt', '')).toBe(
    'R&D <Ann> (00:00:00): a<b -->\n\nR&D <Ann> (00:00:06): later\n\nSpeaker (00:02:04): who\n\nSpeaker 3 (00:59:59): me\n',
  );
  // Word 6 ends at 7, just within the cue that began at 0. Word 7 ends at 8 and opens the next.
  const words = Array.from({ length: 20 }, (_, s) => ({ w: 'w', s, e: s + 1, spk: 1 }));
  expect(subtitleCues({ ...timing, words }).map(({ first, last }) => [first, last])).toEqual([
    [0, 7],
    [7, 14],
    [14, 20],
  ]);
});

test('Chromium reads the exported WebVTT with the same cues, and SubRip has their times', async () => {
  const track = document.createElement('video').appendChild(document.createElement('track'));
  track.src = URL.createObjectURL(new Blob([exportTranscript(timing, 'vtt', '')], { type: 'text/vtt' }));
  // A disabled track isn't loaded, so without this the load event would never come.
  track.track.mode = 'hidden';
  await new Promise((resolve) => track.addEventListener('load', resolve));
  const cues = [...(track.track.cues ?? [])].filter((cue) => cue instanceof VTTCue);
  expect(cues.map((cue) => [cue.startTime, cue.endTime, cue.getCueAsHTML().textContent])).toEqual([
    [0, 4, 'a<b -->'],
    [6.1, 7, 'later'],
    [124, 125.25, 'who'],
    [3599, 3600, 'me'],
  ]);
  // Cues are parted by a blank line, so this skips the first two.
  expect(exportTranscript(timing, 'srt', '').split('\n\n').slice(2)).toEqual([
    '3\n00:02:04,000 --> 00:02:05,250\nSpeaker: who',
    '4\n00:59:59,000 --> 01:00:00,000\nSpeaker 3: me\n',
  ]);
});

test('the Markdown export reads back as a Transcript section', () => {
  // Trailing spaces and CRLF must not hide a heading. The title stands before any turn and is
  // dropped, and clock times keep whole seconds: 6.1 reads back as 6.
  const read = parseTranscriptSection(exportTranscript(timing, 'md', 'Title').replaceAll('\n', ' \r\n'));
  expect(read.map(({ speaker, s, text }) => [speaker, s, text])).toEqual(
    speakerTurns(timing).map(({ speaker, s, text }) => [speaker, Math.floor(s), text]),
  );
});

test('the word at a time is the last that has begun', () => {
  // 2.9 lies in the pause after word 0, which stays the answer until word 1 begins at 3.
  expect([-1, 0, 2.9, 3, 9999].map((seconds) => wordIndexAt(timing, seconds))).toEqual([-1, 0, 0, 1, 4]);
});

test('any number of levels gives 160 bars', () => {
  // 80 levels fill two bars each, while 320 share a bar in pairs: 0 and 1 show 1, 2 and 3 show 3.
  const bars = (count: number) => waveformBars(Array.from({ length: count }, (_, level) => level));
  expect([bars(80).slice(0, 4), bars(320).slice(0, 2), bars(7).length, bars(0)]).toEqual([
    [0, 0, 1, 1],
    [1, 3],
    160,
    [],
  ]);
});
