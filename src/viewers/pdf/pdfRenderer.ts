// The legacy build: the modern one needs `Map.prototype.getOrInsertComputed`, which many web views lack.
import { GlobalWorkerOptions, getDocument, type PDFDocumentLoadingTask } from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';

/** A folder that the build copies out of PDF.js. The worker needs its absolute address. */
const dataFolder = (name: string) => new URL(`pdf/${name}/`, document.baseURI).href;

/** Has PDF.js open a document. The bytes move to its worker. Scripts in a PDF never run: the sandbox is not shipped. */
export function startLoading(data: Uint8Array): PDFDocumentLoadingTask {
  GlobalWorkerOptions.workerSrc = workerUrl;
  return getDocument({
    data,
    wasmUrl: dataFolder('wasm'),
    cMapUrl: dataFolder('cmaps'),
    standardFontDataUrl: dataFolder('standard_fonts'),
  });
}
