import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';

/**
 * The app can't look into the frame of a vault page. So the page tells it where a link has led, and whether a picture lies
 * over all of it. When asked to, it closes that, or loads itself again, unless somebody has filled something in.
 */
const script = `
<script>
{
  let isFilledIn = false;
  addEventListener('input', () => {
    isFilledIn = true;
  });
  const tell = () => {
    const isOverlaid = document.querySelector('dialog[open], [data-orvu-role="diagram-overlay"]') !== null;
    parent.postMessage({ orvuPage: location.pathname, isOverlaid }, '*');
  };
  addEventListener('message', ({ source, data }) => {
    if (source !== parent) return;
    if (data === 'orvu-reload' && !isFilledIn) location.reload();
    if (data !== 'orvu-close') return;
    document.querySelector('dialog[open]')?.close();
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  });
  document.addEventListener('orvu-overlay', tell);
  tell();
}
</script>
`;

/** Whether a request is for the page of a frame, and not for a file that it shows. */
export function isForFrame({ method, headers }: IncomingMessage): boolean {
  return method === 'GET' && headers['sec-fetch-dest'] === 'iframe';
}

/** Answers with a page of the vault for a frame of the app. */
export function sendFramedPage(response: ServerResponse, place: string): void {
  const page = readFileSync(place);
  const isWide = [0xfe, 0xff].includes(page[0] ?? 0);
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'X-Content-Type-Options': 'nosniff' };
  response.writeHead(200, { ...headers, 'Cache-Control': 'no-store' });
  response.end(isWide ? page : Buffer.concat([page, Buffer.from(script)]));
}
