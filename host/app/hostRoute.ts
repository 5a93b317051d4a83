import type { AnswerOf, ArgumentsOf, HostCalls, HostPushes, HostRequests } from '../../src/bridge/records/contract';
import type { InitOptions } from '../../src/bridge/records/page';
import type { WatchEvent } from '../../src/bridge/records/vault';
import type { AppCalls } from '../core/search/searchNotes';
import { listenToHost } from './bridge/listenToHost';

const noAnswer = 'The preview does not answer. Is it still running?';

let session: Promise<InitOptions> | undefined;

/** The connection of this window, which the page uses too. */
export function hostSession(): Promise<InitOptions> {
  session ??= openSession().catch((error) => {
    // The next one who asks tries again.
    session = undefined;
    throw error;
  });
  return session;
}

/** What our host answers at once, though the page awaits it. */
type Asked = HostCalls & AppCalls & Pick<HostRequests, 'host.calendarSyncStatus'>;

/** Asks the host as the page does, but without holding up the browser. */
export async function callHost<Name extends keyof Asked>(
  method: Name,
  ...args: ArgumentsOf<Asked[Name]>
): Promise<AnswerOf<Asked[Name]>> {
  const { bridgeToken: token } = await hostSession();
  const response = await ask('./host/call', { method: 'POST', body: JSON.stringify({ token, method, args }) });
  const answer = await response.json();
  if ('err' in answer) throw new Error(answer.err);
  return answer.ok;
}

/** Where browsers find a file of the vault. */
export function fileAddress({ assetOrigin, vaultRoot }: InitOptions, path: string): string {
  return `${assetOrigin}${vaultRoot ?? ''}/${path.split('/').map(encodeURIComponent).join('/')}`;
}

/** Tells of changed files from now on. */
export function watchFiles(onChange: (events: readonly WatchEvent[]) => void): Promise<void> {
  return watchPushes('applyWatchEvents', onChange);
}

/** Tells from now on what the host pushes to all pages through one member. */
export async function watchPushes<Value>(member: keyof HostPushes, onPush: (value: Value) => void): Promise<void> {
  // Each connection has one listener, and the page is that of ours.
  const { bridgeToken } = await openSession();
  listenToHost(bridgeToken, (message) => {
    if ('member' in message && message.member === member) onPush(message.value as Value);
  });
}

/** The address names the scene: who is signed in, and the like. */
async function openSession(): Promise<InitOptions> {
  const response = await ask(`./host/session${location.search}`);
  return response.json();
}

async function ask(address: string, request?: RequestInit): Promise<Response> {
  const response = await fetch(address, request).catch(() => null);
  if (!response) throw new Error(noAnswer);
  return response;
}
