import type { HTMLAttributes } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { CleanHtml } from './cleanHtml';

interface HtmlContentProps extends HTMLAttributes<HTMLDivElement> {
  readonly html: CleanHtml;
}

/** A `div` that shows cleaned HTML. It is drawn anew only when the HTML changes. */
export function HtmlContent({ html, ...attributes }: HtmlContentProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (element.current) showHtml(element.current, html);
  }, [html]);
  return <div {...attributes} ref={element} />;
}

/**
 * Puts cleaned HTML into an element that no component draws, such as a widget of the editor. It may look like any part of
 * the app, also like those that lie over the page, but stays within the element.
 */
export function showHtml(element: HTMLElement, html: CleanHtml): void {
  element.innerHTML = html;
  element.dataset.orvuHtml = '';
  element.addEventListener('submit', preventSubmit);
}

/** A form in a note sends by script or not at all: a default submit would replace the app. */
function preventSubmit(event: Event): void {
  event.preventDefault();
}
