import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { fileVersion } from '../../bridge/fileUrl';
import { errorText } from '../../bridge/hostErrors';
import { openVaultFileWith } from '../../bridge/services/files';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { baseName } from '../../shared/pathParts';
import { clampNumber } from '../../shared/recordRules';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { GridPadRow } from '../../shared/windowedList/WindowPad';
import { PdfPage, type PdfPageBox } from './PdfPage';
import { openPdfDocument, type PdfDocumentHandle } from './pdfDocuments';

const pdfZoomSteps = [0.5, 0.75, 1, 1.25, 1.5, 2, 3] as const;

interface ShownPdf {
  readonly handle?: PdfDocumentHandle;
  /** Of the first page at scale 1. Every page has it until its own is known. */
  readonly box?: PdfPageBox;
  readonly failure?: string;
}

/** Beside a page, in pixels. */
const pageInset = 8;

const letterBox: PdfPageBox = { w: 612, h: 792 };

async function firstPageBox({ doc }: PdfDocumentHandle): Promise<PdfPageBox> {
  const { width, height } = (await doc.getPage(1)).getViewport({ scale: 1 });
  return { w: width, h: height };
}

/** Holds the document of a path open for as long as it is shown. When the file has changed, the old one stays until then. */
function usePdf(path: string): ShownPdf {
  const [shown, setShown] = useState<ShownPdf & { readonly path?: string }>({});
  const release = useRef(() => {});
  const version = fileVersion(path);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another version of the file is another document
  useLayoutEffect(() => {
    let isDropped = false;
    const opening = openPdfDocument(path);
    const show = async () => {
      const handle = await opening;
      const box = await firstPageBox(handle).catch(() => letterBox);
      if (isDropped) return handle.release();
      setShown({ path, handle, box });
      release.current();
      release.current = handle.release;
    };
    show().catch((error: unknown) => {
      if (!isDropped)
        setShown((before) => (before.path === path && before.handle ? before : { path, failure: errorText(error) }));
    });
    return () => {
      isDropped = true;
    };
  }, [path, version]);
  useLayoutEffect(() => () => release.current(), []);
  return shown.path === path ? shown : {};
}

interface PageColumnProps {
  readonly handle: PdfDocumentHandle | undefined;
  readonly box: PdfPageBox;
  readonly scale: number;
}

/** Made anew for each scale, so that the pitch of its pages is measured before the next frame. */
function PageColumn({ handle, box, scale }: PageColumnProps) {
  const { root, slices } = useRowWindow([handle?.facts.pages ?? 0], false);
  const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[0] ?? {};
  const scaled = { w: box.w * scale, h: box.h * scale };
  return (
    <div ref={root}>
      <div class="orvu-pdf-pages" data-orvu-win={0}>
        <GridPadRow height={padTop} />
        {handle &&
          Array.from({ length: count }, (_, offset) => first + offset + 1).map((number) => (
            <PdfPage key={number} doc={handle.doc} number={number} scale={scale} box={scaled} />
          ))}
        <GridPadRow height={padBottom} />
      </div>
    </div>
  );
}

/** A PDF as a column of pages, of which only those near the view are drawn. */
export function PdfView({ path }: { readonly path: string }) {
  const { handle, box = letterBox, failure } = usePdf(path);
  const [chosen, setChosen] = useState<number | null>(null);
  const [widest, setWidest] = useState(1);
  const scale = chosen ?? widest;
  const [current, setCurrent] = useState(1);
  const scroller = useRef<HTMLDivElement>(null);
  const pages = handle?.facts.pages ?? 0;
  // Until somebody chooses, a page is no wider than the screen.
  useLayoutEffect(() => {
    if (scroller.current) setWidest(Math.min(1, (scroller.current.clientWidth - 2 * pageInset) / box.w));
  }, [box]);

  const goTo = (number: number) => {
    if (!scroller.current || pages === 0) return;
    const page = clampNumber(number, 1, pages);
    scroller.current.scrollTop = (scroller.current.scrollHeight / pages) * (page - 1);
    setCurrent(page);
  };
  const followScrolling = ({ scrollTop, scrollHeight }: Element) => {
    if (pages > 0) setCurrent(clampNumber(Math.round(scrollTop / (scrollHeight / pages)) + 1, 1, pages));
  };
  const zoom = (step: number) => {
    setChosen(step);
    // By then the column has its new height, in which the old offset would be some other page.
    if (step !== scale) requestAnimationFrame(() => goTo(current));
  };
  const openExternally = () => void openVaultFileWith(path);

  if (failure !== undefined) {
    return (
      <div class="orvu-leaf orvu-pdf">
        <NoticeBlock
          icon="file-x"
          title={`${baseName(path)} could not be read`}
          body={failure}
          actions={<TextButton label="Open externally" mods="mod-secondary" onClick={openExternally} />}
        />
      </div>
    );
  }
  return (
    <div class="orvu-leaf orvu-pdf">
      <div class="orvu-pdf-bar">
        <IconButton
          icon="arrow-left"
          label="Previous page"
          size={18}
          disabled={current <= 1}
          onClick={() => goTo(current - 1)}
        />
        <span class="orvu-pdf-count orvu-tnum">{`${current} of ${pages || '—'}`}</span>
        <IconButton
          icon="arrow-right"
          label="Next page"
          size={18}
          disabled={current >= pages}
          onClick={() => goTo(current + 1)}
        />
        {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own */}
        <div class="orvu-artifact-seg" role="group" aria-label="Zoom">
          {pdfZoomSteps.map((step) => (
            <button
              key={step}
              type="button"
              class="orvu-btn mod-ghost mod-sm mod-pad"
              aria-pressed={step === scale}
              onClick={() => zoom(step)}
            >
              {`${Math.round(step * 100)}%`}
            </button>
          ))}
        </div>
        <span class="mod-end">
          <IconButton icon="external-link" label="Open externally" size={18} onClick={openExternally} />
        </span>
      </div>
      <div
        ref={scroller}
        class="orvu-pdf-scroll orvu-scroll"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        tabIndex={0}
        onScroll={(event) => followScrolling(event.currentTarget)}
      >
        <PageColumn key={`${path} ${scale}`} handle={handle} box={box} scale={scale} />
      </div>
    </div>
  );
}
