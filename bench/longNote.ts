import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { SeededRandom } from '../host/testing/seededRandom';
import type { Ground, MeasuredVault } from './ground';
import { mainThreadTime } from './mainThread';
import { bundled, emptyPage, startedPage } from './pages';
import type { Result } from './report';
import { inTurn } from './samples';
import { noteText } from './vault/noteText';

const openRounds = 12;
const typingRounds = 8;
const letters = 'a few more words '.repeat(3);

const longNotePath = 'Long note.md';

/** A note of 1 MB, against the bare editor component with its own Markdown mode. */
export async function longNote(ground: Ground): Promise<readonly Result[]> {
  const vault = await ground.vault(10_000);
  const text = noteText(new SeededRandom(1), 'Long note', ['Other note'], 1_000_000);
  writeFileSync(join(vault.folder, longNotePath), text);

  const ours = await startedPage(ground, vault);
  const bare = await barePage(ground, vault);
  const opened = await inTurn(
    openRounds,
    () => ours.evaluate(noteOpenTime, longNotePath),
    () => bare.evaluate(bareOpenTime, longNotePath),
  );
  const calls: number[] = [];
  const typed = await inTurn(
    typingRounds,
    async () => {
      await placeCaret(ours, '.orvu-note-scroll');
      await ours.evaluate(() => Object.assign(hostTalk, { calls: [] }));
      const time = await typingTime(ours);
      calls.push(await ours.evaluate(() => hostTalk.calls.length));
      return time;
    },
    async () => {
      await placeCaret(bare, 'main');
      return typingTime(bare);
    },
  );
  for (const page of [ours, bare]) await page.context().close();
  return [
    { name: 'a note of 1 MB opens', unit: 'ms', ...opened, limit: { ratio: 1.5 } },
    { name: 'a letter typed into it', unit: 'ms', ...typed, limit: { ratio: 1.3 } },
    { name: 'host calls while typing', unit: '', ours: [Math.max(...calls)], limit: { most: 0 } },
  ];
}

async function barePage(ground: Ground, vault: MeasuredVault): Promise<Page> {
  const page = await emptyPage(
    ground,
    vault,
    '<main style="height: 100vh; overflow-y: auto; font: 16px/1.5 sans-serif"></main>',
  );
  await page.evaluate(await bundled(ground, 'bareEditor.ts'));
  return page;
}

/** Runs in the page. */
async function noteOpenTime(path: string): Promise<number> {
  orvuContent.mount({ path: '', surface: 'mail', editable: true });
  await painted();
  const start = performance.now();
  orvuContent.mount({ path, surface: 'markdown', editable: true });
  await painted();
  return performance.now() - start;
}

/** Runs in the bare page, which asks the host for the text as well. */
async function bareOpenTime(path: string): Promise<number> {
  const { bridgeToken: token } = await (await fetch('/host/session')).json();
  openBareEditor('');
  await painted();
  const start = performance.now();
  const request = new XMLHttpRequest();
  request.open('POST', '/host/call', false);
  request.send(JSON.stringify({ token, method: 'readText', args: [path] }));
  openBareEditor(JSON.parse(request.responseText).ok);
  await painted();
  return performance.now() - start;
}

/** In the middle of the text. */
async function placeCaret(page: Page, scroller: string): Promise<void> {
  await page.locator(scroller).evaluate((element) => element.scrollTo(0, element.scrollHeight / 2));
  await page.mouse.click(200, 400);
  // Colours for the rest of the text, and a save of the round before, come by themselves.
  await page.waitForTimeout(700);
}

/** Of one letter, on the main thread until it is painted. */
async function typingTime(page: Page): Promise<number> {
  const spent = await mainThreadTime(page, async () => {
    for (const letter of letters) await page.keyboard.press(letter === ' ' ? 'Space' : letter);
    await page.evaluate(() => painted());
  });
  return spent / letters.length;
}
