import type { Page } from 'playwright';
import type { BenchContext } from './benchContext';
import { plainCopyTime, startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';
import { slowDown } from './slowPhone';
import { makeTenYears } from './vault/makeTenYears';

const rounds = 2;
/** Until people notice that they wait. */
const limit = { most: 200 };

interface ScreenToOpen {
  readonly surface: string;
  readonly path: string;
  /** A selector for what the screen is opened for. */
  readonly content: string;
}

/** What the page shows, by name. */
const screens: Readonly<Record<string, ScreenToOpen>> = {
  today: { surface: 'tasks', path: 'today', content: '.orvu-task-row' },
  'all tasks': { surface: 'tasks', path: 'all', content: '.orvu-task-row' },
  matrix: { surface: 'tasks', path: 'matrix', content: '.orvu-card' },
  week: { surface: 'calendar', path: 'week', content: '.orvu-cal-item' },
  month: { surface: 'calendar', path: 'month', content: '.orvu-cal-item' },
  agenda: { surface: 'calendar', path: 'agenda', content: '.orvu-cal-item' },
  journal: { surface: 'calendar', path: 'journal', content: '.orvu-cal-journal-note > *' },
  meetings: { surface: 'voice', path: 'meetings', content: '.orvu-voice-row' },
  'a meeting': { surface: 'markdown', path: 'meetings/Meeting 1.md', content: '.cm-line' },
  inbox: { surface: 'mail', path: 'inbox', content: '.orvu-mail-row' },
  folder: { surface: 'folder', path: 'Folder 1', content: '[title^="Folder 1/"]' },
  'saved view': { surface: 'base', path: 'Tasks.base', content: '.orvu-base-table tbody > tr' },
  sheet: { surface: 'sheet', path: 'Days.csv', content: '.orvu-sheet-body > *' },
  board: { surface: 'canvas', path: 'Ideas.canvas', content: '.orvu-canvas-card' },
  note: { surface: 'markdown', path: 'tasks/Home/Task 0.md', content: '.cm-line' },
};

/**
 * The screens of a vault of ten years on a phone whose processor takes four times as long, each against a copy of what it
 * shows, made of plain elements.
 */
export async function* everyScreen(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  makeTenYears(folder);
  const page = await startedPage(context, await context.serve(folder));
  await slowDown(page);
  for (const [name, screen] of Object.entries(screens)) {
    const times = await interleaved(
      rounds,
      () => openScreen(page, screen),
      async () => {
        await openScreen(page, screen);
        return plainCopyTime(page, '#surface');
      },
    );
    yield { name, unit: 'ms', ...times, limit };
  }
  await page.context().close();
}

/** Milliseconds from `mount` until the screen is painted with its content, after another one that had time to settle. */
function openScreen(page: Page, screen: ScreenToOpen): Promise<number> {
  return page.evaluate(async ({ surface, path, content }) => {
    orvuContent.mount({ path: '', surface: 'mail', editable: true });
    await new Promise((resolve) => setTimeout(resolve, 300));
    await painted();
    const start = performance.now();
    orvuContent.mount({ path, surface, editable: true });
    do await painted();
    while (!document.querySelector(content));
    return performance.now() - start;
  }, screen);
}
