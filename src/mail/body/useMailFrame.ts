import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { callsListeners, coverLinks } from './coverLinks';
import { MailLayout } from './mailLayout';
import { handleMailLink } from './mailLinks';

/** The `sandbox` of every mail frame: no scripts, forms, windows or navigation, but the page may reach in. */
export const mailFrameSandbox = 'allow-same-origin';

/** Elements of a frame are no instances of this window's `Element`. */
function isElement(target: EventTarget | null): target is Element {
  return target !== null && 'closest' in target;
}

/** Follows the size of a loaded document and takes its links. Answers the function that ends both. */
function bind(frame: HTMLIFrameElement, content: Document, onHeight: (height: number) => void): () => void {
  const layout = new MailLayout(content);
  const measure = () => onHeight(layout.fit(frame));
  const follow = (link: Element) => handleMailLink(link.getAttribute('href') ?? '', content);
  const onClick = (event: MouseEvent) => {
    const link = isElement(event.target) ? event.target.closest('a') : null;
    if (!link) return;
    event.preventDefault();
    event.stopPropagation();
    follow(link);
  };
  // Measuring resizes, which an observer may not do within its own frame.
  let nextFrame = 0;
  const measureSoon = () => {
    cancelAnimationFrame(nextFrame);
    nextFrame = requestAnimationFrame(measure);
  };
  const observer = new ResizeObserver(measureSoon);
  // A mail may pin its root and body to the window's height; what stands in them still tells of changes.
  for (const element of [content.documentElement, ...content.body.children]) observer.observe(element);
  content.addEventListener('click', onClick, true);
  // Pictures that come later.
  content.addEventListener('load', measureSoon, true);
  const uncover = callsListeners(content) ? null : coverLinks(frame, content, follow);
  measure();
  return () => {
    uncover?.();
    observer.disconnect();
    cancelAnimationFrame(nextFrame);
    content.removeEventListener('click', onClick, true);
    content.removeEventListener('load', measureSoon, true);
  };
}

/** Binds a frame that shows a `mailFrameDocument`: tells the height of its content, and turns its links into actions. */
export function useMailFrame(
  frameRef: RefObject<HTMLIFrameElement | null>,
  srcdoc: string,
  onHeight: (height: number) => void,
  onReady?: (content: Document) => void,
): void {
  const latest = useRef({ onHeight, onReady });
  latest.current = { onHeight, onReady };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each document is bound anew
  useLayoutEffect(() => {
    const frame = frameRef.current;
    if (!frame) return;
    let unbind = () => {};
    const onLoad = () => {
      unbind();
      const content = frame.contentDocument;
      if (content?.URL !== 'about:srcdoc' || content.readyState !== 'complete') return;
      unbind = bind(frame, content, (height) => latest.current.onHeight(height));
      latest.current.onReady?.(content);
    };
    frame.addEventListener('load', onLoad);
    onLoad();
    return () => {
      frame.removeEventListener('load', onLoad);
      unbind();
    };
  }, [srcdoc]);
}
