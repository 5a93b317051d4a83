import { readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { smallPdf } from '../tests/support/smallPdf';
import type { BenchContext } from './benchContext';
import { compareScrolling } from './longList';
import { bundled, startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

/** A vault of its own, so that the other measurements find theirs unchanged. */
async function vaultWith(context: BenchContext, path: string, content: string) {
  const vault = await context.vault(3);
  writeFileSync(join(vault.folder, path), content);
  return vault;
}

/** A sheet of 200,000 rows, scrolled down and sideways at once, against the same cells as plain elements. */
export async function* longSheet(context: BenchContext): AsyncGenerator<Result> {
  const rows = Array.from({ length: 200_000 }, (_, row) => `Row ${row},${row % 97},a,b,c,1,2,3,4,5\n`);
  const vault = await vaultWith(context, 'long.csv', rows.join(''));
  const [windowed, plain] = [await startedPage(context, vault), await startedPage(context, vault)];
  for (const page of [windowed, plain]) {
    await page.evaluate(() => orvuContent.mount({ path: 'long.csv', surface: 'sheet', editable: true, view: null }));
    await page.waitForSelector('.orvu-sheet-cell', { timeout: 120_000 });
  }
  await plain.evaluate(replaceByPlainCells);
  for (const page of [windowed, plain]) await page.evaluate(scrollSidewaysToo);
  // A finger never jumps from the end to the start, which would be the longest frame of all.
  const goToStart = () => Promise.all([windowed, plain].map((page) => page.evaluate(scrollToStart)));
  yield* await compareScrolling(windowed, plain, '.orvu-sheet-scroll', goToStart);
}

/** Runs in the page: as many copies of a cell as pass by while it is measured. */
function replaceByPlainCells(): void {
  const scroller = document.querySelector('.orvu-sheet-scroll');
  const copy = scroller?.cloneNode(true);
  const row = copy instanceof Element ? copy.querySelector<HTMLElement>('.orvu-sheet-row:nth-child(2)') : null;
  const cell = row?.querySelector<HTMLElement>('.orvu-sheet-cell');
  if (!row || !cell) throw new Error('The sheet has no cell');
  const body = row.parentElement;
  row.replaceChildren();
  for (let left = 0; left < 12 * 128; left += 128) {
    cell.style.left = `${left}px`;
    row.append(cell.cloneNode(true));
  }
  const rows = Array.from({ length: 620 }, (_, index) => {
    row.style.top = `${34 * index}px`;
    return row.cloneNode(true);
  });
  body?.replaceChildren(...rows);
  scroller?.replaceWith(copy ?? '');
}

/** Runs in the page: every step down also goes to and fro across the columns. */
function scrollSidewaysToo(): void {
  const scroller = document.querySelector('.orvu-sheet-scroll');
  if (!scroller) return;
  const scrollTo = (_: number, top: number) => scroller.scroll(Math.abs(((top / 5) % 2000) - 1000), top);
  Object.assign(scroller, { scrollTo });
}

/** Runs in the page. */
async function scrollToStart(): Promise<void> {
  document.querySelector('.orvu-sheet-scroll')?.scrollTo(0, 0);
  await painted();
  await painted();
}

/** The first page of a PDF of 500, against PDF.js alone; and the canvases that scrolling through it holds. */
export async function* longPdf(context: BenchContext): AsyncGenerator<Result> {
  const vault = await vaultWith(context, 'long.pdf', smallPdf(500).replaceAll('[0 0 200 100]', '[0 0 612 792]'));
  const script = await bundled(context, 'barePdf.ts');
  const files = readdirSync(join(context.project, 'dist'), { recursive: true, encoding: 'utf8' });
  const worker = vault.address + files.find((file) => /pdf\.worker[^/]*\.m?js$/.test(file));
  const canvases: number[] = [];
  let address = '';
  const timed = async (show: (page: Page) => Promise<unknown>, isOurs: boolean) => {
    const page = await startedPage(context, vault);
    page.on('request', (request) => {
      if (request.url().includes('long.pdf')) address = request.url();
    });
    const start = performance.now();
    await show(page);
    await page.waitForFunction(isFirstPageDrawn);
    const elapsed = performance.now() - start;
    if (isOurs) canvases.push(await page.evaluate(mostCanvases));
    await page.context().close();
    return elapsed;
  };
  const mount = (page: Page) =>
    page.evaluate(() => orvuContent.mount({ path: 'long.pdf', surface: 'pdf', editable: true, view: null }));
  const bare = async (page: Page) => {
    await page.evaluate(script);
    await page.evaluate((addresses) => showBarePdf(addresses), { file: address, worker });
  };
  const times = await interleaved(
    6,
    () => timed(mount, true),
    () => timed(bare, false),
  );
  yield* [
    { name: 'first page', unit: 'ms', ...times, limit: { ratio: 1.3 } },
    { name: 'most canvases', unit: 'pages', ours: canvases, limit: { most: 32 } },
  ];
}

/** Runs in the page. The pages have a black box in their lower left corner. */
function isFirstPageDrawn(): boolean {
  const canvas = document.querySelector('canvas');
  if (!canvas || canvas.width === 300) return false;
  const [red, , , alpha] = canvas.getContext('2d')?.getImageData(5, canvas.height - 5, 1, 1).data ?? [];
  return red === 0 && alpha === 255;
}

/** Runs in the page. */
async function mostCanvases(): Promise<number> {
  const scroller = document.querySelector('.orvu-pdf-scroll');
  let most = 0;
  for (let step = 1; scroller && step <= 40; step++) {
    scroller.scrollTop = (scroller.scrollHeight * step) / 40;
    await new Promise(requestAnimationFrame);
    most = Math.max(most, document.querySelectorAll('canvas').length);
  }
  return most;
}
