import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';

/**
 * The app can't look into the frame of a vault page. So the page tells it where a link has led, and loads itself again when
 * asked to, unless somebody has filled something in.
 */
const script = `
<script>
{
  let isFilledIn = false;
  addEventListener('input', () => {
    isFilledIn = true;
  });
  addEventListener('message', ({ source, data }) => {
    if (source === parent && data === 'orvu-reload' && !isFilledIn) location.reload();
  });
  parent.postMessage({ orvuPage: location.pathname }, '*');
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
