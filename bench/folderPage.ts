/*
 * Fills one folder with notes on disk, opens its page in the preview, and compares how it scrolls
 * with a plain list in a second page. The files are written before the vault is served, and the
 * first note has to be visible before the comparison starts.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BenchContext } from './benchContext';
import { compareScrolling, plainListPage } from './longList';
import { startedPage } from './pages';
import type { Result } from './report';

const itemCount = 10_000;

/** The page of a folder with 10,000 notes in it, against a native scroller with the rows that pass by. */
export async function* folderPage(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  mkdirSync(join(folder, 'Many'));
  for (let item = 1; item <= itemCount; item++) writeFileSync(join(folder, 'Many', `Note ${item}.md`), 'A line\n');
  const vault = await context.serve(folder);
  const page = await startedPage(context, vault);
  await page.evaluate(() => orvuContent.mount({ path: 'Many', surface: 'folder', editable: true }));
  await page.getByTitle('Many/Note 1.md').waitFor();
  const plain = await plainListPage(context);
  // The selector names two scrollers, so that one call can serve both pages.
  yield* await compareScrolling(page, plain, '.orvu-note-scroll, body > main');
}
