/*
 * Checks the shared store of open PDF documents, and the canvas of one page drawn from it. Each
 * `openPdfDocument` gives a handle on a document that may be shared, and `release` gives that
 * handle back. The store keeps recent documents open, and drops what it has when a watch event
 * names the file.
 */
import { render } from 'preact';
import { beforeAll, expect, test } from 'vitest';
import { host } from '../support/pageHost';
import { fanOutWatchEvents } from '../../src/bridge/vaultChanges';
import { PdfPage } from '../../src/viewers/pdf/PdfPage';
import { openPdfDocument } from '../../src/viewers/pdf/pdfDocuments';
import { smallPdf } from '../support/smallPdf';
import { startPage } from '../support/testPage';

beforeAll(() => {
  for (const name of 'abcde') host.files.write(`${name}.pdf`, smallPdf());
  startPage();
});

test('three documents stay open, and one in use outlives its place among them', async () => {
  const [held, twin] = await Promise.all([openPdfDocument('a.pdf'), openPdfDocument('a.pdf')]);
  expect(twin.doc).toBe(held.doc);
  twin.release();
  // A second release of the same handle must not count, or it would use up the hold that `held`
  // still has.
  twin.release();
  const others = [];
  for (const name of 'bcbde') {
    const pdf = await openPdfDocument(`${name}.pdf`);
    pdf.release();
    others.push(pdf);
  }
  // The second `b` makes it more recent than `c`. So `d` pushes out `a`, which lives on because it
  // is held, and `e` pushes out `c`, leaving `b`, `d` and `e`.
  expect(others.map(({ task }) => task.destroyed)).toEqual([false, true, false, false, false]);
  expect(held.task.destroyed).toBe(false);
  held.release();
  expect(held.task.destroyed).toBe(true);
});

test('a failure is not remembered, and a changed file is read anew', async () => {
  await expect(openPdfDocument('late.pdf')).rejects.toThrow('ORVU_NOT_FOUND: late.pdf (404)');
  host.files.write('late.pdf', smallPdf(1));
  expect((await openPdfDocument('late.pdf')).facts.pages).toBe(1);
  host.files.write('late.pdf', smallPdf(2));
  fanOutWatchEvents([{ path: 'late.pdf', kind: 'delete' }]);
  expect((await openPdfDocument('late.pdf')).facts.pages).toBe(2);
});

test('a very large page keeps its size on fewer pixels', async () => {
  const { doc } = await openPdfDocument('a.pdf');
  const element = document.createElement('div');
  render(<PdfPage doc={doc} number={1} scale={50} box={{ w: 1, h: 1 }} />, element);
  const canvas = element.querySelector('canvas');
  await expect.poll(() => canvas?.style.width).toBe('10000px');
  // At scale 50 the page of 200 by 100 would need 50 million pixels. The canvas stays just under
  // 16 million and is stretched by its style.
  expect(((canvas?.width ?? 0) * (canvas?.height ?? 0)) / 16e6).toSatisfy((part: number) => part > 0.99 && part < 1);
  render(null, element);
});
