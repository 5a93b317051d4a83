/**
 * What an app puts on the page before its script runs, here for a browser: `orvuHost` over requests to the preview's
 * server. Runs before the page's own script, in the same document.
 *
 * Events of the page go to the window around it, as messages `{ orvuEvent: name, payload }`.
 */
import type { PickedFileCalls } from '../../src/bridge/records/device';
import { errorText } from '../../src/shared/errorText';
import { envelope } from '../core/envelope';
import type { Answers } from '../core/host';
import { browserRequests } from './bridge/browserRequests';
import { type HostMessage, listenToHost } from './bridge/listenToHost';
import { readPickedFile } from './bridge/pickedFiles';
import { callServer, requestServer } from './bridge/serverRoutes';

// For addresses without the key, such as an old bookmark. Other ports don't see it, as they would a cookie.
localStorage.setItem('orvu-preview-key', location.pathname.split('/')[1] ?? '');

const assetOrigin = document.querySelector<HTMLElement>('script[data-asset-origin]')?.dataset.assetOrigin ?? '';
let isListening = false;

/** Answers to requests come with the pushes, so it listens from the first token on that the page uses. */
function listen(token: string): void {
  if (isListening || token === '') return;
  isListening = true;
  listenToHost(token, handOver, tellOfBreak);
}

/**
 * A break takes the page out of its live rooms. At every status it asks how things stand, which brings it back in. What it
 * asked for during the break it reads again: a change of the vault's root may be anything.
 */
function tellOfBreak(isOver: boolean): void {
  handOver({ member: 'liveEvent', value: { type: 'status', state: isOver ? 'connecting' : 'stopped' } });
  if (!isOver) return;
  handOver({ member: 'applyWatchEvents', value: [{ path: '', kind: 'modify' }] });
  handOver({ member: 'mailEvent', value: { t: 'changed', threads: null } });
}

function handOver(message: HostMessage): void {
  if ('id' in message) answerPage(message.id, message.ok, message.result);
  else Reflect.get(Reflect.get(window, 'orvuContent'), message.member)(message.value);
}

/** Answers a request of the page. `result` is JSON text. */
function answerPage(id: number, ok: boolean, result: string): void {
  Reflect.get(window, '__orvuResolve')(id, ok, result);
}

/** Calls that only a browser can answer. */
const browserCalls = { 'host.readPickedFile': readPickedFile } satisfies Answers<PickedFileCalls>;

function methodIn(table: object, name: string): ((...args: unknown[]) => unknown) | undefined {
  return Object.hasOwn(table, name) ? Reflect.get(table, name) : undefined;
}

function call(token: string, method: string, argsJson: string): string {
  const inBrowser = methodIn(browserCalls, method);
  if (inBrowser) return envelope(() => inBrowser(...JSON.parse(argsJson)));
  listen(token);
  return callServer(token, method, argsJson);
}

async function request(token: string, id: number, method: string, argsJson: string): Promise<void> {
  const inBrowser = methodIn(browserRequests({ assetOrigin, call: (asked, args) => ask(token, asked, args) }), method);
  try {
    if (!inBrowser) {
      listen(token);
      await requestServer(token, id, method, argsJson);
      return;
    }
    const answer = await inBrowser(...JSON.parse(argsJson));
    answerPage(id, true, JSON.stringify(answer ?? null));
  } catch (error) {
    answerPage(id, false, JSON.stringify(errorText(error)));
  }
}

function ask(token: string, method: string, args: readonly unknown[]) {
  const answer = JSON.parse(callServer(token, method, JSON.stringify(args)));
  if ('err' in answer) throw new Error(answer.err);
  return answer.ok;
}

Object.defineProperty(window, 'orvuHost', {
  value: Object.freeze({
    call,
    request: (token: string, id: number, method: string, argsJson: string) => void request(token, id, method, argsJson),
    event: (_token: string, name: string, payloadJson: string) =>
      window.parent.postMessage({ orvuEvent: name, payload: JSON.parse(payloadJson) }, location.origin),
  }),
});
