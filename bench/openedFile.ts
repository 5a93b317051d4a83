import { readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import type { Locator, Page } from 'playwright';
import type { BenchContext, MeasuredVault } from './benchContext';
import { emptyPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 20;
const firstRounds = 3;
const limit = { most: 100 };
/** People look before they tap again. A tap that comes sooner, at the same place, counts as the second half of a double tap. */
const restMs = 400;

/** From a finger on a file in the app's list to its text on the screen. */
export async function* openedFile(context: BenchContext): AsyncGenerator<Result> {
  const vault = await context.vault(10_000);
  const notes = notesAsListed(vault);
  const noteOf = (round: number) => notes[round] ?? '';

  const app = await startedApp(context, vault);
  const frame = await frameWithButton(context, vault);
  const openInFrame = (round: number) => tapPlainText(frame, join(vault.folder, noteOf(round)));
  const later = await interleaved(rounds, (round) => tapNote(app, noteOf(round)), openInFrame);
  await app.context().close();
  yield { name: '10,000 in the vault', unit: 'ms', ...later, limit };

  const first = await interleaved(
    firstRounds,
    async (round) => {
      const fresh = await startedApp(context, vault);
      const time = await tapNote(fresh, noteOf(round));
      await fresh.context().close();
      return time;
    },
    openInFrame,
  );
  await frame.context().close();
  yield { name: 'the first after the start', unit: 'ms', ...first, limit };
}

/** Those of the first folder, in the order of the list. */
function notesAsListed({ paths }: MeasuredVault): readonly string[] {
  const folder = dirname(paths[0] ?? '');
  const { compare } = new Intl.Collator('en', { numeric: true });
  return paths.filter((path) => dirname(path) === folder).sort(compare);
}

/** The app with the first folder open. */
async function startedApp(context: BenchContext, vault: MeasuredVault): Promise<Page> {
  const page = await context.newPage();
  await page.goto(vault.address);
  await page.getByLabel(`Files in ${dirname(vault.paths[0] ?? '')}`, { exact: true }).tap();
  await page.waitForLoadState('networkidle');
  return page;
}

async function tapNote(page: Page, path: string): Promise<number> {
  const name = basename(path);
  const time = await tapToPaint(page, page.getByTitle(name, { exact: true }).last(), basename(name, '.md'));
  await page.goBack();
  return time;
}

/** The floor: a frame that shows a text as plain elements. */
async function frameWithButton(context: BenchContext, vault: MeasuredVault): Promise<Page> {
  const page = await emptyPage(context, vault, '<button>Open</button><iframe srcdoc="<!doctype html>"></iframe>');
  await page.evaluate(() => {
    document.querySelector('button')?.addEventListener('click', ({ currentTarget }) => {
      const frame = document.querySelector('iframe')?.contentDocument;
      if (!frame || !(currentTarget instanceof HTMLElement)) return;
      const lines = (currentTarget.dataset.text ?? '').split('\n').map((line) => {
        const paragraph = frame.createElement('p');
        paragraph.textContent = line;
        return paragraph;
      });
      frame.body.replaceChildren(...lines);
    });
  });
  return page;
}

async function tapPlainText(page: Page, file: string): Promise<number> {
  const button = page.getByRole('button');
  await button.evaluate((element, text) => element.setAttribute('data-text', text), readFileSync(file, 'utf8'));
  return tapToPaint(page, button, basename(file, '.md'));
}

/** Taps something, and gives the milliseconds until a frame has been painted that holds a text. */
async function tapToPaint(page: Page, target: Locator, text: string): Promise<number> {
  await target.scrollIntoViewIfNeeded();
  await page.waitForTimeout(restMs);
  const time = page.evaluate(timeFromClick, text);
  await target.tap();
  return time;
}

/** Runs in the page. */
async function timeFromClick(text: string): Promise<number> {
  const { timeStamp } = await new Promise<Event>((resolve) =>
    addEventListener('click', resolve, { capture: true, once: true }),
  );
  const isShown = () => document.querySelector('iframe')?.contentDocument?.body.textContent?.includes(text) ?? false;
  let wasShown = false;
  while (!wasShown) {
    requestAnimationFrame(() => {
      wasShown = isShown();
    });
    await painted();
  }
  return performance.now() - timeStamp;
}
