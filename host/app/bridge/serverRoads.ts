import { fromBase64 } from '../../core/base64';
import { sha256Hex } from '../../core/contentHash';
import { knownAnswer, wholeAnswer } from './largeAnswers';
import { isHostAway } from './listenToHost';

/** Long texts travel many times faster as a blob. */
const textLimit = 50_000;
/** Browsers send this much for pages that are gone, all their last requests together. */
const lastBytesLimit = 65_536;

const noAnswer = 'ORVU_ERROR: the preview does not answer. Is it still running?';

let isLeaving = false;
let lastBytes = 0;

/** Browsers refuse blocking requests while a page goes away, which is when editors save. */
export function watchLeaving(): void {
  for (const name of ['beforeunload', 'pagehide']) {
    addEventListener(
      name,
      () => {
        isLeaving = true;
        // A page that stays gets to run this.
        setTimeout(() => {
          isLeaving = false;
          lastBytes = 0;
        });
      },
      { capture: true },
    );
  }
}

/** Asks the server and blocks until it answers. Gives the answer's envelope. */
export function callServer(token: string, method: string, argsJson: string): string {
  const request = new XMLHttpRequest();
  request.open('POST', '/host/call', false);
  try {
    request.send(bodyOf(token, method, argsJson, `,"known":${knownAnswer(method, argsJson)}`));
    return wholeAnswer(method, argsJson, request);
  } catch {
    const isLastWrite = isLeaving && method === 'write' && !isHostAway();
    return isLastWrite ? sendLastWrite(token, argsJson) : JSON.stringify({ err: noAnswer });
  }
}

/** The answer comes with the pushes. Settles false when the server can't be reached. */
export async function requestServer(token: string, id: number, method: string, argsJson: string): Promise<void> {
  const body = bodyOf(token, method, argsJson, `,"id":${id}`);
  const response = await fetch('/host/request', { method: 'POST', body }).catch(() => null);
  if (!response) throw new Error(noAnswer);
  if (!response.ok) throw new Error((await response.json()).err);
}

/** Nobody waits for the answer any more: the page gets the hash that the file will have. */
function sendLastWrite(token: string, argsJson: string): string {
  const body = new Blob([bodyOf(token, 'write', argsJson, ',"leaving":true')]);
  lastBytes += body.size;
  void fetch('/host/call', { method: 'POST', body, keepalive: lastBytes <= lastBytesLimit });
  const [, content] = JSON.parse(argsJson);
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : fromBase64(content.base64);
  return JSON.stringify({ ok: { hash: sha256Hex(bytes) } });
}

function bodyOf(token: string, method: string, argsJson: string, more = ''): string | Blob {
  const text = `{"token":${JSON.stringify(token)},"method":${JSON.stringify(method)},"args":${argsJson}${more}}`;
  return text.length > textLimit ? new Blob([text]) : text;
}
