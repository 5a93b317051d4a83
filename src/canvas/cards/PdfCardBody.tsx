import { useEffect, useState } from 'preact/hooks';
import { PdfPage, type PdfPageBox } from '../../viewers/pdf/PdfPage';
import { type OpenPdfDocument, openPdfDocument } from '../../viewers/pdf/pdfDocuments';
import { CardFileChip } from './CardFileChip';

interface FirstPage {
  readonly doc: OpenPdfDocument['doc'];
  /** At scale 1. */
  readonly size: PdfPageBox;
}

/** Holds the PDF open for as long as the card shows it. Null while it loads. */
function useFirstPage(path: string): FirstPage | 'failed' | null {
  const [page, setPage] = useState<FirstPage | 'failed' | null>(null);
  useEffect(() => {
    let isCurrent = true;
    const opening = openPdfDocument(path);
    opening
      .then(async ({ doc }) => {
        const { width, height } = (await doc.getPage(1)).getViewport({ scale: 1 });
        if (isCurrent) setPage({ doc, size: { w: width, h: height } });
      })
      .catch(() => isCurrent && setPage('failed'));
    return () => {
      isCurrent = false;
      opening.then(({ release }) => release()).catch(() => {});
    };
  }, [path]);
  return page;
}

/** The first page of a PDF, as wide as its card. */
export function PdfCardBody({ path, width }: { readonly path: string; readonly width: number }) {
  const page = useFirstPage(path);
  if (page === 'failed') return <CardFileChip path={path} />;
  const scale = page ? width / page.size.w : 1;
  return (
    <div class="orvu-canvas-card-body orvu-canvas-card-pdf">
      {page && <PdfPage doc={page.doc} number={1} scale={scale} box={{ w: width, h: page.size.h * scale }} />}
    </div>
  );
}
