/*
 * Measures a list of 10,000 tasks in a new vault, whose files are written before it is served.
 * Opening takes a new page for each measurement, with reading the metadata of the vault's paths as
 * its peer. Finishing keeps one page and taps the first row again and again. Scrolling comes last,
 * once in each layout, against a plain list.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { answerTime, questionFrom } from './askHost';
import type { BenchContext, MeasuredVault } from './benchContext';
import { compareScrolling, plainListPage } from './longList';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const taskCount = 10_000;
const rounds = 6;
const frameMs = 17;

function writeTasks(folder: string): string[] {
  // This throws if the folder exists already, so the vault has to be a new one.
  mkdirSync(join(folder, 'tasks'));
  return Array.from({ length: taskCount }, (_, index) => {
    const path = `tasks/Task ${index + 1}.md`;
    // Due dates repeat every 60 tasks, from ten days back to 49 days ahead: index 0 was due ten
    // days ago, index 10 is due today and index 59 in 49 days. The day is that of UTC.
    const due = new Date(Date.now() + ((index % 60) - 10) * 86_400_000).toISOString().slice(0, 10);
    const priority = ['low', 'normal', 'high'][index % 3];
    const properties = `type: task\nid: TASK-${index + 1}\nstatus: todo\npriority: ${priority}\ndue: ${due}`;
    writeFileSync(join(folder, path), `---\n${properties}\n---\n`);
    return path;
  });
}

/** Milliseconds from asking for the list of all tasks until its rows are painted. */
function openList(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const start = performance.now();
    orvuContent.mount({ path: 'all', surface: 'tasks', editable: true });
    // The rows may come later than the first frame, so it looks again after each one. The time
    // thus ends at a painted frame and not when the rows enter the document.
    do await painted();
    while (!document.querySelector('[data-orvu-task]'));
    return performance.now() - start;
  });
}

/** Finishes the task of a drawn row. Gives the time until it is painted so, and how many other rows changed. */
function finishTask(page: Page, index: number): Promise<{ readonly ms: number; readonly otherRows: number }> {
  return page.evaluate(async (index) => {
    const rows = [...document.querySelectorAll('.orvu-task-row')];
    // A set counts a row once, however often it changes.
    const changed = new Set<Element>();
    // Only rows drawn before the tap are watched; those that come in later do not count.
    for (const row of rows.filter((_, other) => other !== index)) {
      new MutationObserver(() => changed.add(row)).observe(row, { subtree: true, childList: true, attributes: true });
    }
    const start = performance.now();
    rows[index]?.querySelector<HTMLElement>('.orvu-task-status')?.click();
    await painted();
    // A row that is not there ends here as well, since nothing was clicked and nothing matches.
    if (!rows[index]?.matches('.is-done')) throw new Error('The task is not shown as done in the next frame.');
    return { ms: performance.now() - start, otherRows: changed.size };
  }, index);
}

async function opening(context: BenchContext, vault: MeasuredVault): Promise<Result> {
  const inNewPage = async (measure: (page: Page) => Promise<number>) => {
    const page = await startedPage(context, vault);
    // The context is closed when measuring fails, too, so no page stays open beside the next one.
    return measure(page).finally(() => page.context().close());
  };
  const readAll = async (page: Page) => answerTime(page, [await questionFrom(page, 'metaBatch', vault.paths)]);
  const samples = await interleaved(
    rounds,
    () => inNewPage(openList),
    () => inNewPage(readAll),
  );
  return { name: 'opens, against reading the metadata', unit: 'ms', ...samples, limit: { ratio: 2 } };
}

async function finishing(context: BenchContext, vault: MeasuredVault): Promise<Result[]> {
  const page = await startedPage(context, vault);
  // The list stays open for all rounds, and the time it took to open is not used.
  await openList(page);
  const taps = [];
  for (let round = 0; round < rounds; round++) {
    taps.push(await finishTask(page, 0));
    // The finished row has to leave first, so that index 0 is another task in the next round.
    // Without this wait the next tap could hit the same task again.
    await page.locator('.orvu-task-row.is-done').waitFor({ state: 'detached' });
  }
  await page.context().close();
  // Two frames of 17 ms make a limit of 34 ms for the tap, while a single other row changed is
  // already above the limit of 0.
  return [
    { name: 'a tap on a status shows', unit: 'ms', ours: taps.map(({ ms }) => ms), limit: { most: 2 * frameMs } },
    { name: 'other rows that it changes', unit: 'rows', ours: taps.map((tap) => tap.otherRows), limit: { most: 0 } },
  ];
}

async function scrolling(context: BenchContext, vault: MeasuredVault, layout: string): Promise<Result[]> {
  const page = await startedPage(context, vault);
  await openList(page);
  // Without `exact`, any button with the word somewhere in its name would match as well.
  await page.getByRole('button', { name: layout, exact: true }).click();
  const plain = await plainListPage(context);
  const results = await compareScrolling(page, plain, '.orvu-tasks-body, body > main');
  // The layout goes in front, so the rows of the two runs can be told apart: "List" gives names
  // that begin with "list, ".
  return results.map((result) => ({ ...result, name: `${layout.toLowerCase()}, ${result.name}` }));
}

/** A vault of 10,000 tasks: opening their list, finishing one, and scrolling list and table. */
export async function* taskList(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  const paths = writeTasks(folder);
  const vault = await context.serve(folder, paths);
  yield await opening(context, vault);
  yield* await finishing(context, vault);
  yield* await scrolling(context, vault, 'List');
  yield* await scrolling(context, vault, 'Table');
}
