/*
 * Draws the first page of a PDF with pdf.js alone on a canvas at the top of the body, and settles
 * once it is rendered.
 */
import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';

declare global {
  var showBarePdf: (addresses: { readonly file: string; readonly worker: string }) => Promise<void>;
}

globalThis.showBarePdf = async ({ file, worker }) => {
  GlobalWorkerOptions.workerSrc = worker;
  const doc = await getDocument({ data: await (await fetch(file)).arrayBuffer() }).promise;
  const page = await doc.getPage(1);
  // At a device pixel ratio of 3, a page 600 units wide becomes 1800 pixels wide.
  const viewport = page.getViewport({ scale: devicePixelRatio });
  const canvas = Object.assign(document.createElement('canvas'), { width: viewport.width, height: viewport.height });
  document.body.prepend(canvas);
  await page.render({ canvas, viewport }).promise;
};
