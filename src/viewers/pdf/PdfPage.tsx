import type { PDFDocumentProxy, RenderTask } from 'pdfjs-dist';
import { useEffect, useRef, useState } from 'preact/hooks';

/** The size of a page in CSS pixels. */
export interface PdfPageBox {
  readonly w: number;
  readonly h: number;
}

interface PdfPageProps {
  readonly doc: PDFDocumentProxy;
  /** From 1. */
  readonly number: number;
  readonly scale: number;
  /** The room it takes until its own size is known. */
  readonly box: PdfPageBox;
}

/** At four bytes a pixel, a larger canvas is more than a phone will give. */
const canvasPixelLimit = 16_000_000;

function pixelRatioFor(width: number, height: number): number {
  return Math.min(window.devicePixelRatio || 1, Math.sqrt((canvasPixelLimit - 1) / (width * height)));
}

/** One page, drawn as sharp as the screen is. A page that can't be drawn stays blank. */
export function PdfPage({ doc, number, scale, box }: PdfPageProps) {
  const canvasRef = useRef<HTMLCanvasElement>(null);
  const [ownBox, setOwnBox] = useState<PdfPageBox | null>(null);

  useEffect(() => {
    let isDropped = false;
    let drawing: RenderTask | undefined;
    const draw = async () => {
      const page = await doc.getPage(number);
      const canvas = canvasRef.current;
      if (isDropped || !canvas) return;
      const viewport = page.getViewport({ scale });
      const ratio = pixelRatioFor(viewport.width, viewport.height);
      canvas.width = Math.floor(viewport.width * ratio);
      canvas.height = Math.floor(viewport.height * ratio);
      setOwnBox({ w: viewport.width, h: viewport.height });
      drawing = page.render({ canvas, viewport, transform: [ratio, 0, 0, ratio, 0, 0] });
      await drawing.promise;
    };
    draw().catch(() => {});
    return () => {
      isDropped = true;
      drawing?.cancel();
    };
  }, [doc, number, scale]);

  const { w, h } = ownBox ?? box;
  return (
    <div class="orvu-pdf-page" style={{ width: `${w}px` }}>
      <canvas ref={canvasRef} style={{ width: `${w}px`, height: `${h}px` }} />
      <div class="orvu-pdf-page-number orvu-tnum">{number}</div>
    </div>
  );
}
