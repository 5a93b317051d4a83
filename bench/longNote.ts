import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { SeededRandom } from '../tests/support/seededRandom';
import { answerTime, questionFrom } from './askHost';
import type { BenchContext, MeasuredVault } from './benchContext';
import { mainThreadTime } from './mainThread';
import { bundled, emptyPage, startedPage } from './pages';
import type { Result } from './report';
import { interleaved, type Samples } from './samples';
import { noteText } from './vault/noteText';

const openRounds = 12;
const typingRounds = 8;
const savingRounds = 12;
const scrollRounds = 8;
const letters = 'a few more words '.repeat(3);

/** Until the page has saved, and both have read the rest of the text. */
export const quietMs = 800;

const longNotePath = 'Long note.md';
/** The heading under which half of the text stands: what comes before it makes a letter costly, too. */
export const middle = 'Halfway';

/** A note of 1 MB, against the bare editor component with its own Markdown mode. */
export async function* longNote(context: BenchContext): AsyncGenerator<Result> {
  const vault = await context.vault(10_000);
  writeFileSync(join(vault.folder, longNotePath), longText());

  const ours = await startedPage(context, vault);
  const bare = await barePage(context, vault);
  const opened = await interleaved(
    openRounds,
    () => ours.evaluate(noteOpenTime, longNotePath),
    () => bare.evaluate(bareOpenTime, longNotePath),
  );
  yield { name: '1 MB opens', unit: 'ms', ...opened, limit: { ratio: 1.5 } };
  await ours.evaluate((slug) => orvuContent.revealHeading(slug), middle.toLowerCase());
  await bare.evaluate((words) => scrollBareEditor(words), middle);
  for (const page of [ours, bare]) await beginParagraph(page);

  const calls: number[] = [];
  const typed = await interleaved(
    typingRounds,
    async () => {
      await ours.waitForTimeout(quietMs);
      await ours.evaluate(() => Object.assign(hostTalk, { calls: [] }));
      const time = await typingTime(ours);
      calls.push(await ours.evaluate(() => hostTalk.calls.length));
      return time;
    },
    async () => {
      await bare.waitForTimeout(quietMs);
      return typingTime(bare);
    },
  );
  yield { name: 'a letter typed', unit: 'ms', ...typed, limit: { ratio: 2 } };
  // Where a machine falters, a pause makes the page save. What a letter sets off comes in every round.
  yield { name: 'the host is asked while typing', unit: 'calls', ours: [Math.min(...calls)], limit: { most: 0 } };
  const scrolled = await interleaved(
    scrollRounds,
    (round) => ours.evaluate(droppedFrames, round / (scrollRounds + 1)),
    (round) => bare.evaluate(droppedFrames, round / (scrollRounds + 1)),
  );
  const dropped = scrolled.ours.map((frames, round) => frames - (scrolled.peer[round] ?? 0));
  yield { name: 'a fast scroll drops more than the bare editor', unit: 'frames', ours: dropped, limit: { most: 0 } };
  for (const page of [ours, bare]) await page.context().close();
  const saved = await savedTimes(context, vault);
  yield { name: 'the host tells of it after a save', unit: 'ms', ...saved, limit: { most: 20 } };
}

export function longText(): string {
  const random = new SeededRandom(1);
  const half = () => noteText(random, middle, ['Other note'], 500_000);
  return half().replace(middle, 'Long note') + half().replace(/^---.*?---\n/s, '');
}

/**
 * Bare CodeMirror, without our styles, but in a started page: Chromium collects garbage after each letter, and takes many
 * times as long for it where a page holds more than an editor.
 */
export async function barePage(context: BenchContext, vault: MeasuredVault): Promise<Page> {
  const page = await startedPage(context, vault);
  await page.evaluate(() => {
    for (const sheet of document.querySelectorAll('link, style')) sheet.remove();
    const scroller = document.createElement('main');
    scroller.style.cssText = 'height: 100vh; overflow-y: auto; font: 16px/1.5 sans-serif';
    document.body.style.margin = '0';
    document.body.replaceChildren(scroller);
  });
  await page.evaluate(await bundled(context, 'bareEditor.ts'));
  return page;
}

/** Runs in the page. Milliseconds from asking for a note until it is painted. */
export async function noteOpenTime(path: string): Promise<number> {
  orvuContent.mount({ path: '', surface: 'mail', editable: true });
  await painted();
  const start = performance.now();
  orvuContent.mount({ path, surface: 'markdown', editable: true });
  await painted();
  return performance.now() - start;
}

/** Runs in the bare page, which asks the host for the text as well. */
async function bareOpenTime(path: string): Promise<number> {
  const { bridgeToken: token } = await (await fetch('./host/session')).json();
  openBareEditor('');
  await painted();
  const start = performance.now();
  const request = new XMLHttpRequest();
  request.open('POST', './host/call', false);
  request.send(JSON.stringify({ token, method: 'readText', args: [path] }));
  openBareEditor(JSON.parse(request.responseText).ok);
  await painted();
  return performance.now() - start;
}

/** Below the heading in the middle. */
export async function beginParagraph(page: Page): Promise<void> {
  await page.getByText(middle).click();
  for (const key of ['End', 'Enter', 'Enter']) await page.keyboard.press(key);
}

/** Of one letter, on the main thread until it is painted. */
export async function typingTime(page: Page): Promise<number> {
  const spent = await mainThreadTime(page, async () => {
    for (const letter of letters) await page.keyboard.press(letter === ' ' ? 'Space' : letter);
    await page.evaluate(() => painted());
  });
  return spent / letters.length;
}

/** Runs in the page. Flings the text from some part of it on, where it wasn't drawn before, for two seconds. */
async function droppedFrames(part: number): Promise<number> {
  const pixelsInFrame = 100;
  const frameMs = 1000 / 60;
  const scroller = document.querySelector('.orvu-note-scroll, main') ?? document.body;
  scroller.scrollTop = part * scroller.scrollHeight;
  await painted();
  let dropped = 0;
  let last = await new Promise(requestAnimationFrame);
  for (let frame = 0; frame < 120; frame++) {
    scroller.scrollTop += pixelsInFrame;
    const now = await new Promise(requestAnimationFrame);
    dropped += Math.round((now - last) / frameMs) - 1;
    last = now;
  }
  return dropped;
}

/** The page asks this after each save, and stands still until it has its answer: against asking when nothing has changed. */
async function savedTimes(context: BenchContext, vault: MeasuredVault): Promise<Samples<number>> {
  const page = await emptyPage(context, vault);
  const questions = [await questionFrom(page, 'meta', longNotePath)];
  const text = longText();
  const ask = () => answerTime(page, questions);
  const times = await interleaved(
    savingRounds,
    (round) => {
      writeFileSync(join(vault.folder, longNotePath), text.replace(middle, `${middle} ${round}`));
      return ask();
    },
    ask,
  );
  await page.context().close();
  return times;
}
