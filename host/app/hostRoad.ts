import type { WatchEvent } from '../../src/bridge/records/vault';
import type { InitOptions } from './contentPage';

const noAnswer = 'The preview does not answer. Is it still running?';

let session: Promise<InitOptions> | undefined;

/** The connection of this window, which the page uses too. */
export function hostSession(): Promise<InitOptions> {
  session ??= openSession();
  return session;
}

/** Asks the host as the page does, but without holding up the browser. */
export async function callHost<Answer>(method: string, ...args: readonly unknown[]): Promise<Answer> {
  const { bridgeToken: token } = await hostSession();
  const response = await ask('/host/call', { method: 'POST', body: JSON.stringify({ token, method, args }) });
  const answer = await response.json();
  if ('err' in answer) throw new Error(answer.err);
  return answer.ok;
}

/** Where browsers find a file of the vault. */
export function fileAddress({ assetOrigin, vaultRoot }: InitOptions, path: string): string {
  return `${assetOrigin}${vaultRoot}/${path.split('/').map(encodeURIComponent).join('/')}`;
}

/** Tells of changed files until the returned function is called. */
export function watchFiles(onChange: (events: readonly WatchEvent[]) => void): () => void {
  let stream: EventSource | undefined;
  let isOver = false;
  // Each connection has one stream, and the page reads that of ours.
  void openSession().then(({ bridgeToken }) => {
    if (isOver) return;
    stream = new EventSource(`/host/pushes?token=${encodeURIComponent(bridgeToken)}`);
    stream.onmessage = ({ data }) => {
      const { member, value } = JSON.parse(data);
      if (member === 'applyWatchEvents') onChange(value);
    };
  });
  return () => {
    isOver = true;
    stream?.close();
  };
}

/** The address names the scene: who is signed in, and the like. */
async function openSession(): Promise<InitOptions> {
  const response = await ask(`/host/session${location.search}`);
  return response.json();
}

async function ask(address: string, request?: RequestInit): Promise<Response> {
  const response = await fetch(address, request).catch(() => null);
  if (!response) throw new Error(noAnswer);
  return response;
}
