/*
 * Puts the HTML of a mail in a sandboxed frame, sets the frame's height to the measured one, and
 * fills in remote pictures from a map of local sources. The document is built from the HTML alone,
 * so pictures that arrive later are placed into the one already shown and don't reload it.
 */
import { useEffect, useMemo, useRef } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { mailFrameDocument } from './mailFrameDocument';
import { mailFrameSandbox, useMailFrame } from './useMailFrame';

/** Local sources of remote pictures, by their address. */
export type LoadedImages = ReadonlyMap<string, string>;

interface MailHtmlFrameProps {
  readonly html: string;
  readonly loaded?: LoadedImages;
  readonly title?: string;
  /** Of the card around the frame. */
  readonly class?: string;
}

/**
 * The remote address waits in `data-orvu-src`, which `dataset` exposes as `orvuSrc`. A picture
 * without an entry in the map is left untouched.
 */
function swapImages(content: Document | null | undefined, loaded: LoadedImages | undefined): void {
  if (!content || !loaded?.size) return;
  for (const image of content.querySelectorAll<HTMLImageElement>('img[data-orvu-src]')) {
    const source = loaded.get(image.dataset.orvuSrc ?? '');
    if (source) image.src = source;
  }
}

/** The HTML of a mail, in a frame as high as its content. */
export function MailHtmlFrame({ html, loaded, title = 'Email', class: cardClass }: MailHtmlFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const srcdoc = useMemo(() => mailFrameDocument(html), [html]);
  useMailFrame(
    frame,
    srcdoc,
    (height) => frame.current?.style.setProperty('height', `${height}px`),
    (content) => swapImages(content, loaded),
  );
  // Covers pictures that arrive while the document already stands. The frame may have no document
  // yet, which `swapImages` accepts.
  useEffect(() => swapImages(frame.current?.contentDocument, loaded), [loaded]);
  return (
    <div class={classNames(cardClass, 'orvu-mail-frame-card')}>
      <iframe ref={frame} class="orvu-mail-frame" title={title} sandbox={mailFrameSandbox} srcdoc={srcdoc} />
    </div>
  );
}
