import { newElement } from '../../shared/html/newElement';

/** WebKit calls no listener in a frame without scripts, not even one of the page around it. */
export function callsListeners(content: Document): boolean {
  let isCalled = false;
  const listen = () => {
    isCalled = true;
  };
  content.addEventListener('orvu-try', listen, { once: true });
  content.dispatchEvent(new Event('orvu-try'));
  return isCalled;
}

/**
 * Lays something over each link in a frame that takes its presses. All else there can still be touched, and its text
 * selected. Answers the function that ends this.
 */
export function coverLinks(frame: HTMLIFrameElement, content: Document, onPress: (link: Element) => void): () => void {
  const layer = newElement('div', { className: 'orvu-mail-links', ariaHidden: 'true' });
  layer.addEventListener('click', ({ clientX, clientY }) => {
    const { left, top } = frame.getBoundingClientRect();
    const link = content.elementFromPoint(clientX - left, clientY - top)?.closest('a');
    if (link) onPress(link);
  });
  const coverOf = ({ left, top, width, height }: DOMRect) => {
    const cover = document.createElement('div');
    cover.style.cssText = `left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`;
    return cover;
  };
  const place = () => {
    const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = frame;
    layer.style.cssText = `left: ${offsetLeft}px; top: ${offsetTop}px; width: ${offsetWidth}px; height: ${offsetHeight}px`;
    // A picture is higher than the line of its link.
    const boxes = [...content.querySelectorAll('a, a img')].flatMap((element) => [...element.getClientRects()]);
    layer.replaceChildren(...boxes.map(coverOf));
  };
  const observer = new ResizeObserver(place);
  for (const element of [frame, content.documentElement, ...content.body.children]) observer.observe(element);
  frame.parentElement?.append(layer);
  return () => {
    observer.disconnect();
    layer.remove();
  };
}
