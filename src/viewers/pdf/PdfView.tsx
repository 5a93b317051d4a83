import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { openVaultFileWith } from '../../bridge/services/files';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { baseName } from '../../shared/pathParts';
import { GridPadRow } from '../../shared/windowedList/WindowPad';
import { PdfPage } from './PdfPage';
import { pageInset, usePageColumn } from './usePageColumn';
import { usePdf } from './usePdf';

const pdfZoomSteps = [0.5, 0.75, 1, 1.25, 1.5, 2, 3] as const;

const noPages: readonly never[] = [];

/** A PDF as a column of pages, of which only those near the view are drawn. */
export function PdfView({ path }: { readonly path: string }) {
  const { handle, boxes = noPages, failure } = usePdf(path);
  const [chosen, setChosen] = useState<number | null>(null);
  const [widest, setWidest] = useState(1);
  const scale = chosen ?? widest;
  const scroller = useRef<HTMLDivElement>(null);
  const { current, numbers, padTop, padBottom, follow, goTo } = usePageColumn(scroller, boxes, scale);
  const pages = boxes.length;
  const firstWidth = boxes[0]?.w;
  // Until somebody chooses, a page is no wider than the screen.
  useLayoutEffect(() => {
    if (scroller.current && firstWidth) {
      setWidest(Math.min(1, (scroller.current.clientWidth - 2 * pageInset) / firstWidth));
    }
  }, [firstWidth]);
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
              onClick={() => setChosen(step)}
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
        onScroll={follow}
      >
        <div class="orvu-pdf-pages" data-orvu-win={0}>
          <GridPadRow height={padTop} />
          {handle &&
            numbers.map((number) => (
              <PdfPage
                key={`${number} ${scale}`}
                doc={handle.doc}
                number={number}
                scale={scale}
                box={{ w: (boxes[number - 1]?.w ?? 0) * scale, h: (boxes[number - 1]?.h ?? 0) * scale }}
              />
            ))}
          <GridPadRow height={padBottom} />
        </div>
      </div>
    </div>
  );
}
