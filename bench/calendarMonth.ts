/*
 * Measures two things on one calendar page over generated notes: how long a step to the next month
 * takes against a plain copy of the calendar, and how many requests the page sends while an item
 * is dragged. The steps come first, and the drag takes place in the month they end on. It leaves
 * the mouse button down, so nothing is dropped.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { addDays } from '../src/shared/dates/days';
import type { BenchContext } from './benchContext';
import { plainCopyTime, startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const noteCount = 10_000;
const firstDay = '2020-01-01';
/**
 * 10,000 notes at four a day fill 2,500 days, nearly seven years, so 20 steps of a month from
 * `firstDay` stay among dated notes.
 */
const notesPerDay = 4;
const rounds = 20;

/** Until the next month is painted; the host has not been asked for it before. */
function stepTime(page: Page): Promise<number> {
  return page.evaluate(async () => {
    await painted();
    const start = performance.now();
    document.querySelector<HTMLElement>('[aria-label="Next period"]')?.click();
    await painted();
    return performance.now() - start;
  });
}

async function callsWhileDragging(page: Page): Promise<number> {
  // The snapshot that follows the last step asks the host too.
  await page.waitForTimeout(1500);
  await page.locator('.orvu-cal-item[data-movable]').first().hover();
  let calls = 0;
  // Added after the hover, so that requests count only from the press onwards.
  page.on('request', () => calls++);
  await page.mouse.down();
  await page.mouse.move(300, 500, { steps: 40 });
  // Waits for a sign that the drag has found a target. Without it, a press that moved nothing
  // would give 0 calls as well.
  await page.locator('.is-drop').waitFor();
  return calls;
}

/** The month grid over 10,000 dated notes. */
export async function* calendarMonth(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  mkdirSync(join(folder, 'Dated'));
  for (let note = 0; note < noteCount; note++) {
    const day = addDays(firstDay, Math.floor(note / notesPerDay));
    writeFileSync(join(folder, 'Dated', `Note ${note}.md`), `---\ndate: ${day}\n---\nA line\n`);
  }
  const vault = await context.serve(folder);
  const page = await startedPage(context, vault);
  await page.evaluate(
    (anchor) => orvuContent.mount({ path: 'month', surface: 'calendar', editable: true, anchor }),
    firstDay,
  );
  await page.locator('.orvu-cal-item').first().waitFor();
  const steps = await interleaved(
    rounds,
    () => stepTime(page),
    () => plainCopyTime(page, '.orvu-cal'),
  );
  yield* [
    { name: 'step to the next month', unit: 'ms', ...steps, limit: { ratio: 3 } },
    { name: 'host calls during a drag', unit: 'calls', ours: [await callsWhileDragging(page)], limit: { most: 0 } },
  ];
}
