import type { IncomingMessage, ServerResponse } from 'node:http';

interface Introduction {
  /** Which file of the vault the page is, and the proof of it. */
  readonly path: string;
  readonly proof: string;
  /** The origin of the app. No other page around this one is told anything. */
  readonly app: string;
}

/**
 * The app can't look into the frame of a vault page. So the page tells it which one it is, and whether a picture lies over
 * all of it. When asked to, it closes that, or loads itself again, unless somebody has filled something in. What that is the
 * app keeps for whoever comes back: the page has no place of its own to store it. Links that lead out of the frame open in a
 * tab. All this goes through a port that the two share: what other pages say or hear in their place is nothing to it.
 */
const script = ({ path, proof, app }: Introduction) => `
<script>
{
  const { port1: port, port2 } = new MessageChannel();
  let isFilledIn = false;
  const fields = () =>
    [...document.querySelectorAll('form :is(input, select, textarea)')].filter(
      ({ type }) => !/^(file|hidden|password)$/.test(type),
    );
  const keep = () => {
    isFilledIn = true;
    port.postMessage({ fields: fields().map(({ value, checked }) => ({ value, checked })) });
  };
  const fillIn = (contents) => {
    const found = fields();
    if (contents.length !== found.length) return;
    isFilledIn = true;
    for (const [index, field] of found.entries()) Object.assign(field, contents[index]);
  };
  addEventListener('input', keep);
  addEventListener('reset', () => setTimeout(keep));
  const tell = () => {
    const isOverlaid = document.querySelector('dialog[open], [data-orvu-role="diagram-overlay"]') !== null;
    port.postMessage({ isOverlaid });
  };
  port.onmessage = ({ data }) => {
    if (data.fields) fillIn(data.fields);
    if (data === 'reload' && !isFilledIn) location.reload();
    if (data !== 'close') return;
    document.querySelector('dialog[open]')?.close();
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  };
  document.addEventListener('orvu-overlay', tell);
  // The app lets no site into its frame, and notes are no part of a page.
  addEventListener('click', (event) => {
    const link = event.target.closest?.('a[href]');
    const isOutside = link?.host && (link.host !== location.host || /\\.(md|pdf)$/i.test(link.pathname));
    if (!isOutside || link.target || event.defaultPrevented || parent !== top) return;
    event.preventDefault();
    port.postMessage({ link: link.href });
  });
  parent.postMessage(${inScript({ orvuPage: path, proof })}, ${inScript(app)}, [port2]);
  tell();
}
</script>
`;

function inScript(value: unknown): string {
  return JSON.stringify(value).replaceAll('<', '\\u003c');
}

/** Whether a request is for the page of a frame, and not for a file that it shows. */
export function isForFrame({ method, headers }: IncomingMessage): boolean {
  return method === 'GET' && headers['sec-fetch-dest'] === 'iframe';
}

/** Answers with a page of the vault for a frame of the app. */
export function sendFramedPage(response: ServerResponse, page: Uint8Array, introduction: Introduction): void {
  const isWide = [0xfe, 0xff].includes(page[0] ?? 0);
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'X-Content-Type-Options': 'nosniff' };
  response.writeHead(200, { ...headers, 'Cache-Control': 'no-store' });
  response.end(isWide ? page : Buffer.concat([page, Buffer.from(script(introduction))]));
}
