/*
 * Measures how much main-thread time a frame costs while a transcript follows its sound, with a
 * meeting of three hours against one of five minutes. Both are written as a note, a word list and
 * a silent sound file, served from one folder and opened in a page each. The rounds then call
 * `follow` inside `mainThreadTime`, which gives the cost, while the dropped frames gather in an
 * array beside it that is read after the last round.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import type { BenchContext } from './benchContext';
import { mainThreadTime } from './mainThread';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 8;
const frames = 120;
/**
 * Three hours make 30,000 words at this pace, five minutes 833.
 */
const secondsPerWord = 0.36;
const wordsInTurn = 25;
const sampleRate = 3000;
const phrase = 'so the stairwell light is on a timer now but nobody can reach it'.split(' ');

/** Eight bits, one channel. */
function silence(seconds: number): Buffer {
  // A header of 44 bytes, then one byte for each sample. In unsigned 8-bit sound 128 is the
  // middle, so filling with it gives silence, where zeros would be the lowest level.
  const file = Buffer.alloc(44 + seconds * sampleRate, 128);
  file.write('RIFF....WAVEfmt ');
  file.write('data', 36);
  // The keys are byte offsets in the WAV header. Two of the values fill two 16-bit fields at once:
  // 0x1_0001 is format 1 (PCM) with one channel, 0x8_0001 is one byte per sample frame with 8 bits
  // per sample.
  const fields = {
    4: file.length - 8,
    16: 16,
    20: 0x1_0001,
    24: sampleRate,
    28: sampleRate,
    32: 0x8_0001,
    40: file.length - 44,
  };
  for (const [at, value] of Object.entries(fields)) file.writeUInt32LE(value, Number(at));
  return file;
}

function writeMeeting(folder: string, name: string, seconds: number): void {
  // A word ends exactly where the next one starts. The speaker changes after 25 words, or 9
  // seconds: words 0 to 24 are speaker 0, 25 to 49 speaker 1, and word 75 is speaker 0 again.
  const words = Array.from({ length: Math.round(seconds / secondsPerWord) }, (_, index) => ({
    w: phrase[index % phrase.length],
    s: index * secondsPerWord,
    e: (index + 1) * secondsPerWord,
    spk: Math.floor(index / wordsInTurn) % 3,
  }));
  const peaks = words.map((_, index) => (index * 37) % 256);
  writeFileSync(join(folder, `${name}.json`), JSON.stringify({ version: 1, speakers: {}, words, peaks }));
  writeFileSync(join(folder, `${name}.wav`), silence(seconds));
  writeFileSync(
    join(folder, `${name}.md`),
    `---\ntype: meeting\naudio: ${name}.wav\ntiming: ${name}.json\n---\n## Summary\n`,
  );
}

/** Plays on by a word in every frame, which is faster than anybody speaks. Answers how many frames were dropped. */
function follow(page: Page, round: number): Promise<number> {
  return page.evaluate(
    async ({ frames, secondsPerWord, round }) => {
      const audio = document.querySelector('audio');
      if (!audio) throw new Error('There is no player');
      // Round 7 of the short meeting starts at 210 s and moves on by less than 44 s, so it stays
      // within the 300 s.
      const from = (audio.duration * round) / 10;
      let dropped = 0;
      let before = await new Promise(requestAnimationFrame);
      for (let frame = 0; frame < frames; frame += 1) {
        // An own property hides the element's real clock, so the time moves without any playing.
        // It has to be configurable, or setting it in the next frame would throw.
        Object.defineProperty(audio, 'currentTime', { value: from + frame * secondsPerWord, configurable: true });
        audio.dispatchEvent(new Event('timeupdate'));
        // At sixty frames a second they are about 17 ms apart, so a gap over 25 ms means a missed
        // one. A longer gap still counts once.
        const now = await new Promise(requestAnimationFrame);
        // The first steps are the jump to another part of the meeting.
        if (frame > 2 && now - before > 25) dropped += 1;
        before = now;
      }
      // Without this check, a transcript that stands still would pass as a very fast one.
      if (!document.querySelector('.is-current') || document.querySelector('.orvu-voice-follow'))
        throw new Error('The transcript did not follow');
      return dropped;
    },
    { frames, secondsPerWord, round },
  );
}

/** Following the sound through three hours of transcript, against five minutes. */
export async function* longTranscript(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  writeMeeting(folder, 'long', 3 * 3600);
  writeMeeting(folder, 'short', 300);
  const vault = await context.serve(folder);
  const opened = async (path: string) => {
    const page = await startedPage(context, vault);
    await page.evaluate((path) => orvuContent.mount({ path, surface: 'markdown', editable: false }), path);
    await page.getByRole('tab', { name: 'Transcript' }).tap();
    await page.waitForSelector('.orvu-voice-speaker');
    const dropped: number[] = [];
    // The remainder keeps the start within the first seven tenths of the sound, whatever number
    // the round has.
    const frameTime = async (round: number) =>
      (await mainThreadTime(page, async () => dropped.push(await follow(page, round % rounds)))) / frames;
    return { page, dropped, frameTime };
  };
  const [long, short] = [await opened('long.md'), await opened('short.md')];
  const times = await interleaved(rounds, long.frameTime, short.frameTime);
  for (const { page } of [long, short]) await page.context().close();
  yield* [
    { name: 'a frame, 3 hours against 5 minutes', unit: 'ms', ...times, limit: { ratio: 2 } },
    { name: 'dropped', unit: 'frames', ours: long.dropped, peer: short.dropped, limit: { most: 0 } },
  ];
}
