import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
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
  const [room, setRoom] = useState(Infinity);
  const scroller = useRef<HTMLDivElement>(null);
  const pages = boxes.length;
  useLayoutEffect(() => {
    if (scroller.current && pages > 0) setRoom(scroller.current.clientWidth - 2 * pageInset);
  }, [pages]);
  // Until somebody chooses, no page is wider than the screen.
  const sized = useMemo(
    () =>
      boxes.map(({ w, h }) => {
        const scale = chosen ?? Math.min(1, room / w);
        return { scale, w: w * scale, h: h * scale };
      }),
    [boxes, chosen, room],
  );
  const { current, numbers, padTop, padBottom, follow, goTo } = usePageColumn(scroller, sized);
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
            <TextButton
              key={step}
              label={`${Math.round(step * 100)}%`}
              mods="mod-ghost mod-pad"
              pressed={step === (chosen ?? sized[0]?.scale ?? 1)}
              onClick={() => setChosen(step)}
            />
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
            numbers.map((number) => {
              const { scale = 1, w = 0, h = 0 } = sized[number - 1] ?? {};
              return (
                <PdfPage key={`${number} ${scale}`} doc={handle.doc} number={number} scale={scale} box={{ w, h }} />
              );
            })}
          <GridPadRow height={padBottom} />
        </div>
      </div>
    </div>
  );
}
