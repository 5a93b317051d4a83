import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';

/**
 * The app can't look into the frame of a vault page. So the page tells it where a link has led, and whether a picture lies
 * over all of it. When asked to, it closes that, or loads itself again, unless somebody has filled something in. What that
 * is the app keeps for whoever comes back: the page has no place of its own to store it.
 */
const script = `
<script>
{
  let isFilledIn = false;
  const fields = () =>
    [...document.querySelectorAll('form :is(input, select, textarea)')].filter(
      ({ type }) => !/^(file|hidden|password)$/.test(type),
    );
  const keep = () => {
    isFilledIn = true;
    parent.postMessage({ orvuFields: fields().map(({ value, checked }) => ({ value, checked })) }, '*');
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
    parent.postMessage({ orvuPage: location.pathname, isOverlaid }, '*');
  };
  addEventListener('message', ({ source, data }) => {
    if (source !== parent) return;
    if (data.orvuFields) fillIn(data.orvuFields);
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
