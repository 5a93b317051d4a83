/*
 * Drives the PDF viewer through the page's own buttons and scrolling, and reads its place from the
 * page counter. Small PDFs are made in memory: `put` stores one behind a blob address, which the
 * mocked `fileUrl` hands out by path, and `show` then mounts it. A file replaced on disk is
 * imitated by a new address together with the watch events.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import '../support/pageHost';
import { fanOutWatchEvents } from '../../src/bridge/vaultChanges';
import { orvuContent } from '../../src/shell/orvuContent';
import { smallPdf } from '../support/smallPdf';
import { startPage } from '../support/testPage';
import '../../src/design/sheets/app.css';

// Nothing can be fetched from the asset origin of tests.
const addresses = vi.hoisted(() => new Map<string, string>());
// Vitest lifts this call above the imports, which is why the map it uses has to come from
// `vi.hoisted`.
vi.mock('../../src/bridge/fileUrl', async (original) => ({
  ...(await original<object>()),
  fileUrl: (path: string) => addresses.get(path) ?? '',
}));

function put(path: string, content: string): void {
  addresses.set(path, URL.createObjectURL(new Blob([content])));
}

function show(path: string, content: string): void {
  put(path, content);
  orvuContent.mount({ path, surface: 'pdf', editable: true });
}

const sees = (text: string) => expect.element(page.getByText(text)).toBeVisible();

beforeAll(startPage);

test('a long PDF draws few pages, and keeps its place when zoomed', async () => {
  show('long.pdf', smallPdf(500));
  await sees('1 of 500');
  // As long as no page is drawn this yields more than the window's width, so the poll below goes
  // on waiting.
  const isWhole = () => document.querySelector('.orvu-pdf-page')?.clientWidth ?? innerWidth + 1;
  await expect.poll(isWhole).toBeLessThan(innerWidth);
  const scroller = document.querySelector('.orvu-pdf-scroll');
  scroller?.scrollTo(0, scroller.scrollHeight / 2);
  // Half of 500 pages lie above the middle, so the page there is number 251.
  await sees('251 of 500');
  await page.getByRole('button', { name: 'Next page' }).click();
  await page.getByRole('button', { name: '200%' }).click();
  await expect.element(page.getByText('252', { exact: true })).toBeInViewport();
  await sees('252 of 500');
  // However far one scrolls, pages out of sight have to give up their canvas, or memory would grow
  // with the length of the document.
  expect(document.querySelectorAll('canvas').length).toBeLessThan(33);
});

test('pages of all sizes are gone through one by one, to the last and back', async () => {
  // The second argument is the offset of the match, used as a cheap source of variety: offset 14
  // gives a page of 2000 by 900, offset 15 one of 90 by 90.
  const box = (_: string, at: number) => `[0 0 ${at % 2 ? 90 : 2000} ${at % 7 ? 90 : 900}]`;
  show('mixed.pdf', smallPdf(12).replace(/\[0 0 200 100\]/g, box));
  await sees('1 of 12');
  const isAt = async (number: number) => {
    await sees(`${number} of 12`);
    await expect.element(page.getByText(`${number}`, { exact: true })).toBeInTheDocument();
  };
  for (let number = 2; number <= 12; number++) {
    await page.getByRole('button', { name: 'Next page' }).click();
    await isAt(number);
  }
  expect(document.querySelector('.orvu-pdf-pages')?.clientWidth).toBeLessThanOrEqual(innerWidth);
  await page.getByRole('button', { name: '50%', exact: true }).click();
  // Tiny last pages can all be in view at once, so the viewer has to remember which one was gone
  // to.
  await isAt(12);
  await page.getByRole('button', { name: 'Previous page' }).click();
  await isAt(11);
});

test('a PDF that another program writes anew is shown anew, and stays while there is none', async () => {
  show('report.pdf', smallPdf(2));
  await sees('1 of 2');
  addresses.delete('report.pdf');
  fanOutWatchEvents([{ path: 'report.pdf', kind: 'delete' }]);
  // Between the two events there is no file, as when a program deletes and then writes. The viewer
  // must neither fail nor close in that gap.
  put('report.pdf', smallPdf(3));
  fanOutWatchEvents([{ path: 'report.pdf', kind: 'create' }]);
  await sees('1 of 3');
});

test('a PDF that is locked by a password says so', async () => {
  const key = `<${'ab'.repeat(32)}>`;
  const lock = `/Encrypt<</Filter/Standard/V 1/R 2/P -4/O${key}/U${key}>>/ID[${key}${key}]`;
  // An encryption entry in the trailer makes the reader ask for a password, and nobody gives one
  // here.
  show('locked.pdf', smallPdf().replace('trailer<<', `trailer<<${lock}`));
  await sees('No password given');
});

test('a broken PDF says so', async () => {
  show('broken.pdf', 'nothing');
  await sees('broken.pdf could not be read');
});
