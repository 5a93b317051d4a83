import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist';
import { fileUrl } from '../../bridge/fileUrl';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { firstCallOnly } from '../../shared/firstCallOnly';

/** An open PDF. Destroying `task` closes it. */
export interface PdfDocumentHandle {
  readonly doc: PDFDocumentProxy;
  readonly task: PDFDocumentLoadingTask;
  readonly facts: { readonly pages: number };
}

/** A shared PDF. It stays open until `release` is called, whatever happens to its file or the cache. */
export interface OpenPdfDocument extends PdfDocumentHandle {
  readonly release: () => void;
}

interface SharedDocument {
  readonly loading: Promise<PdfDocumentHandle>;
  handle: PdfDocumentHandle | null;
  /** Who draws from it or waits for it. The cache counts as one. */
  holders: number;
}

const pdfCacheLimit = 3;

/** By path, least recently used first. Loads in progress don't count towards the limit. */
const cache = new Map<string, SharedDocument>();

/** The bytes of a file of the vault. */
async function fetchVaultBytes(path: string): Promise<Uint8Array> {
  const response = await fetch(fileUrl(path), { cache: 'no-cache' });
  if (!response.ok) throw new Error(`ORVU_NOT_FOUND: ${path} (${response.status})`);
  return new Uint8Array(await response.arrayBuffer());
}

/** Opens a PDF for the caller alone. One that is broken or locked by a password fails. */
async function loadPdfDocument(path: string): Promise<PdfDocumentHandle> {
  const [bytes, { startLoading }] = await Promise.all([fetchVaultBytes(path), import('./pdfRenderer')]);
  const task = startLoading(bytes);
  try {
    const doc = await task.promise;
    return { doc, task, facts: { pages: doc.numPages } };
  } catch (error) {
    void task.destroy();
    throw error;
  }
}

function letGo(shared: SharedDocument): void {
  if (--shared.holders === 0) void shared.handle?.task.destroy();
}

function evict(path: string): void {
  const shared = cache.get(path);
  cache.delete(path);
  if (shared) letGo(shared);
}

const watchVault = firstCallOnly(() => {
  onVaultChanges((events) => {
    for (const { path } of events) evict(path);
  });
});

/** The cached PDF of a path, or a newly loaded one. A failure is not remembered. */
export async function openPdfDocument(path: string): Promise<OpenPdfDocument> {
  watchVault();
  const shared = cache.get(path) ?? { loading: loadPdfDocument(path), handle: null, holders: 1 };
  cache.delete(path);
  cache.set(path, shared);
  shared.holders++;
  try {
    shared.handle = await shared.loading;
  } catch (error) {
    if (cache.get(path) === shared) cache.delete(path);
    throw error;
  }
  const loaded = [...cache].filter(([, { handle }]) => handle !== null);
  for (const [oldPath] of loaded.slice(0, -pdfCacheLimit)) evict(oldPath);

  let isHeld = true;
  const release = () => {
    if (isHeld) letGo(shared);
    isHeld = false;
  };
  return { ...shared.handle, release };
}
