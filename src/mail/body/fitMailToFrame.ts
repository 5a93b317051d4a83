/** Below this, text is too small to read: what is still too wide then scrolls sideways. */
const smallestZoom = 0.8;

function force(element: HTMLElement, styles: Readonly<Record<string, string>>): void {
  for (const [property, value] of Object.entries(styles)) element.style.setProperty(property, value, 'important');
}

/**
 * Makes a mail that was laid out for a wide window fit its frame. Fixed widths give way, so that the text breaks anew
 * and keeps its size; scaling alone would halve it. A mail that fits is left as it is.
 */
export function fitMailToFrame({ documentElement: root, body }: Document): void {
  const isTooWide = () => root.scrollWidth > root.clientWidth;
  if (root.clientWidth === 0 || !isTooWide()) return;
  force(root, { padding: '8px' });
  force(body, { padding: '0', 'min-width': '0', zoom: '1' });
  const room = body.clientWidth;
  const blocks = [...body.querySelectorAll<HTMLElement>(':not(img, svg, svg *)')];
  for (const element of blocks.filter(({ offsetWidth }) => offsetWidth > room)) {
    const isTable = element.localName === 'table';
    force(element, {
      width: isTable ? '100%' : 'auto',
      'min-width': '0',
      'max-width': '100%',
      'box-sizing': 'border-box',
    });
    if (element.localName === 'pre') force(element, { 'white-space': 'pre-wrap' });
  }
  if (isTooWide()) force(body, { zoom: String(Math.max(smallestZoom, room / root.scrollWidth)) });
}

/**
 * How high the content is. Measured in a frame without height, since a document is never lower than its window, and one
 * that is styled as "100vh" would grow with its frame for ever.
 */
export function contentHeight(frame: HTMLIFrameElement, root: HTMLElement): number {
  const { height } = frame.style;
  // The margin holds the frame's place, or whatever scrolls around it would jump.
  frame.style.marginBottom = `${frame.offsetHeight}px`;
  frame.style.height = '0';
  const measured = root.scrollHeight;
  frame.style.height = height;
  frame.style.marginBottom = '';
  return measured;
}
