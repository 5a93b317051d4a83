import type { BenchContext } from './benchContext';
import { compareScrolling } from './longList';
import { startedPage } from './pages';
import type { Result } from './report';

const source = 'views:\n  - type: table\n    order: [file.name, note.status, note.title, file.folder, file.mtime]\n';

/** The table of a base over 10,000 notes, against the same cells as plain elements. */
export async function* baseTable(context: BenchContext): AsyncGenerator<Result> {
  const vault = await context.vault(10_000);
  const [windowed, plain] = [await startedPage(context, vault), await startedPage(context, vault)];
  for (const page of [windowed, plain]) {
    // The source in place of a path leaves the vault as the other measurements expect it.
    await page.evaluate((path) => orvuContent.mount({ path, surface: 'base', editable: true, view: null }), source);
    await page.waitForSelector('.orvu-base-table.is-fixed [data-orvu-win-pad]');
  }
  await plain.evaluate(replaceByPlainRows);
  yield* await compareScrolling(windowed, plain, '.orvu-base-body');
}

/** Runs in the page: as many copies of the first row as pass by while it is measured. */
function replaceByPlainRows(): void {
  const scroller = document.querySelector('.orvu-base-body');
  const copy = scroller?.cloneNode(true);
  const row = copy instanceof Element && copy.querySelector('tbody > tr');
  if (!row) throw new Error('The table has no row');
  row.parentElement?.replaceChildren(...Array.from({ length: 500 }, () => row.cloneNode(true)));
  scroller?.replaceWith(copy);
}
