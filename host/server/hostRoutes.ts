import { constants } from 'node:buffer';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { InitOptions } from '../../src/bridge/records/page';
import { callEnvelope, requestAnswer } from '../core/envelope';
import { failure } from '../core/failures';
import type { Connection, Json } from '../core/host';
import { setUpAreas } from '../core/host';
import type { OpenPages } from './openPages';
import { vaultRoot } from './vaultRoot';

/** A request of a page, and what it takes to answer it. */
export interface RouteContext {
  readonly request: IncomingMessage;
  readonly response: ServerResponse;
  readonly url: URL;
  readonly pages: OpenPages;
  /** Where our pages find their own files, and those of the vault. Both with the key. */
  readonly bundleOrigin: string;
  readonly assetOrigin: string;
}

/** What the bridge sends. */
interface HostCall {
  readonly token: string;
  readonly method: string;
  readonly args: readonly Json[];
  /** Of a request: names its answer. */
  readonly id?: number;
  /** The page is going away and won't read the answer. */
  readonly leaving?: boolean;
  /** The number of a large answer that the page still has. */
  readonly known?: number;
}

const largestCall = constants.MAX_STRING_LENGTH;

/** How pages reach the host, by method and path. */
export const hostRoutes: ReadonlyMap<string, (context: RouteContext) => void | Promise<void>> = new Map([
  ['GET /host/session', openSession],
  ['POST /host/call', answerCall],
  ['POST /host/request', answerRequest],
]);

/** Opens a connection and answers what `orvuContent.init` is given. `as` names who is signed in. */
function openSession({ response, url, pages, bundleOrigin, assetOrigin }: RouteContext): void {
  const as = url.searchParams.get('as');
  const notSetUp = setUpAreas.filter((area) => url.searchParams.get(area) === 'new');
  const { token, connection } = pages.open(as === 'first' || as === 'second' ? as : null, notSetUp);
  const options: InitOptions = {
    bridgeToken: token,
    bundleOrigin,
    vaultRoot,
    assetOrigin,
    userId: connection.userId,
    deviceOverrides: {},
  };
  sendJson(response, 200, JSON.stringify(options));
}

async function answerCall({ request, response, pages }: RouteContext): Promise<void> {
  const { token, method, args, leaving, known } = await readCall(request);
  const { connection, answers } = pages.get(token);
  if (leaving) keepLastText(connection, args);
  const answer = leaving ? '{"ok":null}' : callEnvelope(connection, method, args);
  const large = answers.shorten(answer, known);
  if (large) response.setHeader('Large-Answer', `${large.number} ${large.start} ${large.end}`);
  sendJson(response, 200, large?.text ?? answer);
}

async function answerRequest({ request, response, pages }: RouteContext): Promise<void> {
  const { token, id, method, args } = await readCall(request);
  const { connection, messages } = pages.get(token);
  response.writeHead(204).end();
  messages.send({ id, ...(await requestAnswer(connection, method, args)) });
}

/** The last text of a page that goes away. Where it can't take the file's place, it is kept beside it, whatever the reason. */
function keepLastText(connection: Connection, args: readonly Json[]): void {
  try {
    connection.call('write', args);
  } catch (error) {
    const [path = null, text] = args;
    if (typeof text !== 'string') throw error;
    connection.call('conflictSidecar', [path, text, null, 'editor']);
  }
}

async function readCall(request: IncomingMessage): Promise<HostCall> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    // The rest is read all the same: Chromium reads the response only once it has sent the whole body.
    if (size <= largestCall) chunks.push(chunk);
  }
  if (size > largestCall) throw failure('this is too large to be saved here');
  const call: HostCall = JSON.parse(Buffer.concat(chunks).toString('utf8'));
  if (!Array.isArray(call.args)) throw failure('a call needs a list of arguments');
  return call;
}

export function sendJson(response: ServerResponse, status: number, json: string): void {
  response.writeHead(status, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' }).end(json);
}
