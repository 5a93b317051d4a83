import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { fileVersion } from '../../bridge/fileUrl';
import { errorText } from '../../bridge/hostErrors';
import { whenIdle } from '../../shared/whenIdle';
import type { PdfPageBox } from './PdfPage';
import { openPdfDocument, type PdfDocumentHandle } from './pdfDocuments';

interface ShownPdf {
  readonly handle?: PdfDocumentHandle;
  /** Of every page at scale 1. All have that of the first until their own are known. */
  readonly boxes?: readonly PdfPageBox[];
  readonly failure?: string;
}

const letterBox: PdfPageBox = { w: 612, h: 792 };

async function boxOf({ doc }: PdfDocumentHandle, number: number): Promise<PdfPageBox> {
  const { width, height } = (await doc.getPage(number)).getViewport({ scale: 1 });
  return { w: width, h: height };
}

/** Holds the document of a path open for as long as it is shown. When the file has changed, the old one stays until then. */
export function usePdf(path: string): ShownPdf {
  const [shown, setShown] = useState<ShownPdf & { readonly path?: string }>({});
  const release = useRef(() => {});
  const version = fileVersion(path);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another version of the file is another document
  useLayoutEffect(() => {
    let isDropped = false;
    const opening = openPdfDocument(path);
    const show = async () => {
      const handle = await opening;
      const firstBox = await boxOf(handle, 1).catch(() => letterBox);
      if (isDropped) return handle.release();
      const boxes = Array<PdfPageBox>(Math.max(0, handle.facts.pages)).fill(firstBox);
      setShown({ path, handle, boxes });
      release.current();
      release.current = handle.release;
      // The first pages are drawn meanwhile.
      await new Promise((resolve) => whenIdle(resolve, { timeout: 1000 }));
      const ownBoxes = [];
      for (let number = 1; number <= boxes.length && !isDropped; number++) {
        ownBoxes.push(await boxOf(handle, number).catch(() => firstBox));
      }
      const isMixed = ownBoxes.some(({ w, h }) => w !== firstBox.w || h !== firstBox.h);
      if (isMixed && !isDropped) setShown({ path, handle, boxes: ownBoxes });
    };
    show().catch((error: unknown) => {
      if (isDropped) return;
      setShown((before) => (before.path === path && before.handle ? before : { path, failure: errorText(error) }));
    });
    return () => {
      isDropped = true;
    };
  }, [path, version]);
  useLayoutEffect(() => () => release.current(), []);
  return shown.path === path ? shown : {};
}
