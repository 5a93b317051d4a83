/*
 * Times two views that draw on the meeting notes, the action items and the page of one person,
 * against the plain list of meetings. One page serves all rounds, and `open` switches between its
 * views. The folder holds 3,000 meetings and 300 tasks, which some of the meetings link to.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import type { BenchContext } from './benchContext';
import { writeMeetings } from './meetingList';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const meetingCount = 3000;
/** Every tenth meeting has an action item that became a task. */
const taskCount = meetingCount / 10;
const rounds = 12;

/**
 * The key names the row in the report, the value is the path to mount.
 */
const pages = { 'action items': 'action-items', 'a person': 'person:Ruth' } as const;

/** The pages that are told by the texts of 3,000 meetings, opened against their home. */
export async function* meetingPages(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  // The first 300 meetings, which are the newest, link to a task with their own index, from
  // `[[Task 0]]` to `[[Task 299]]`. The file names below have to match these links.
  const paths = writeMeetings(folder, meetingCount, (index) =>
    index < taskCount ? `[[Task ${index}]]` : 'Write it down',
  );
  mkdirSync(join(folder, 'tasks'));
  for (let index = 0; index < taskCount; index++) {
    writeFileSync(join(folder, 'tasks', `Task ${index}.md`), `---\ntype: task\nstatus: todo\n---\n# Task ${index}\n`);
  }
  const page = await startedPage(context, await context.serve(folder, paths));
  for (const [name, view] of Object.entries(pages)) {
    const opened = await interleaved(
      rounds,
      () => open(page, view),
      () => open(page, 'meetings'),
    );
    yield { name: `${name} opened, against their home`, unit: 'ms', ...opened, limit: { ratio: 1.25 } };
  }
}

/** Milliseconds from `mount` to the painted rows. */
function open(page: Page, view: string): Promise<number> {
  return page.evaluate(async (path) => {
    // Goes to another view before the clock starts, so that no round begins on the view it is
    // about to time.
    orvuContent.mount({ path: 'dictionary', surface: 'voice', editable: true });
    await painted();
    const start = performance.now();
    orvuContent.mount({ path, surface: 'voice', editable: true });
    // The views may show either kind of row, and the first one of any kind ends the wait.
    do await painted();
    while (!document.querySelector('.orvu-voice-row, .orvu-task-nav-row'));
    return performance.now() - start;
  }, view);
}
