/*
 * Measures a short note while it is typed in, and a rich one while it is scrolled, drawn and
 * opened. Typing has a vault of its own, into which the short note is written; the rest works on a
 * copy of the demo vault, so the project's folder stays as it is. The parts run one after another,
 * and each starts its own pages. Typing and opening slow the processor themselves, after the page
 * has started.
 */
import { cpSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { SeededRandom } from '../tests/support/seededRandom';
import type { BenchContext, MeasuredVault } from './benchContext';
import { emptyFrames } from './emptyFrames';
import { compareScrolling, plainListPage } from './longList';
import { barePage, noteOpenTime } from './longNote';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved, quantile } from './samples';
import { slowDown } from './slowPhone';

const typingRounds = 5;
const openRounds = 8;

const shortNotePath = 'Short note.md';
const shortText = '---\ntags: [garden]\n---\n# Short note\n\nSome words about the *pears*.\n\n- one\n- two\n\nThe end';
const sentence = 'the pears are ripe now ';

/** The demo's note with everything in it. */
const richNotePath = 'Reference/Everything a note can do.md';

/** Writing in a short note, reading a rich one: as on a phone whose processor takes four times as long. */
export async function* slowNote(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  cpSync(join(context.project, 'demo-vault'), folder, { recursive: true });
  const demo = await context.serve(folder);
  yield* await typing(context, await context.vault(10_000));
  yield* await scrolling(context, demo);
  yield await emptyFrames(context, demo, richNotePath);
  yield await opening(context, demo);
}

async function typing(context: BenchContext, vault: MeasuredVault): Promise<Result[]> {
  writeFileSync(join(vault.folder, shortNotePath), shortText);
  const ours = await startedPage(context, vault);
  await ours.evaluate((path) => orvuContent.mount({ path, surface: 'markdown', editable: true }), shortNotePath);
  const bare = await barePage(context, vault);
  await bare.evaluate((text) => openBareEditor(text), shortText);
  // The caret is put at the end of the text before the processor is slowed, so this preparation
  // runs at full speed.
  for (const page of [ours, bare]) {
    await page.getByText('The end').click();
    await page.keyboard.press('End');
    await slowDown(page);
  }
  const typed = await interleaved(typingRounds, sentenceTimes(ours), sentenceTimes(bare));
  for (const page of [ours, bare]) await page.context().close();
  // Each round becomes one value for each row. Letters that took 10, 12 and 40 ms count as 12 at
  // part 0.5 and as 40 at part 1.
  const samplesOf = (part: number) => ({
    unit: 'ms',
    ours: typed.ours.map((times) => quantile(times, part)),
    peer: typed.peer.map((times) => quantile(times, part)),
  });
  return [
    { name: 'a letter shows', ...samplesOf(0.5), limit: { most: 32 } },
    { name: 'the longest letter', ...samplesOf(1), limit: { most: 100 } },
  ];
}

declare global {
  /** Milliseconds from each key, also while the page was busy with something else, until the frame with its letter. */
  var letterTimes: number[];
}

/** Types as people do: with pauses in which the page saves, and hears of that. */
function sentenceTimes(page: Page): (round: number) => Promise<readonly number[]> {
  return async (round) => {
    // The seed depends on the round alone, so both pages get the same one in a round.
    const random = new SeededRandom(round + 1);
    await page.evaluate(recordLetterTimes);
    for (const letter of sentence) {
      await page.keyboard.press(letter === ' ' ? 'Space' : letter);
      // The sentence ends in a space, so the last wait is a long one and gives the last letters
      // time to be painted before the times are read.
      await page.waitForTimeout(letter === ' ' ? 400 + random.below(1000) : 70 + random.below(90));
    }
    return page.evaluate(() => letterTimes);
  };
}

/** Runs in the page. */
function recordLetterTimes(): void {
  // An empty list counts as present too, so the listener is added only once in a page. A second
  // one would record each key twice.
  if (!globalThis.letterTimes) {
    const onKey = async ({ timeStamp }: KeyboardEvent) => {
      await painted();
      // Both times are on the page's own clock, so one can be taken from the other.
      letterTimes.push(performance.now() - timeStamp);
    };
    // Capturing at the window hears the key before a handler further in can stop it.
    addEventListener('keydown', onKey, { capture: true });
  }
  // The listener looks the list up at each key, so it writes to this new one.
  globalThis.letterTimes = [];
}

async function scrolling(context: BenchContext, vault: MeasuredVault): Promise<readonly Result[]> {
  const page = await startedPage(context, vault);
  // This is called to open the note; the time that it gives is dropped.
  await page.evaluate(noteOpenTime, richNotePath);
  const plain = await plainListPage(context);
  // One selector serves both pages: the first part is for the note, the second for the scroller of
  // the plain list.
  const results = await compareScrolling(page, plain, '.orvu-note-scroll, body > main');
  return results.map((result) => ({ ...result, name: `scrolled, ${result.name.replace(' on a slow phone', '')}` }));
}

async function opening(context: BenchContext, vault: MeasuredVault): Promise<Result> {
  const page = await startedPage(context, vault);
  await slowDown(page);
  const times: number[] = [];
  // The first one brings in what the others find.
  for (let round = 0; round <= openRounds; round++) times.push(await page.evaluate(noteOpenTime, richNotePath));
  await page.context().close();
  // Nine times were taken and eight are left, as the first is cut off here.
  return { name: 'a note with everything in it opens', unit: 'ms', ours: times.slice(1), limit: { most: 200 } };
}
