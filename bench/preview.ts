import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';

export interface Preview {
  /** Ends in "/". */
  readonly address: string;
  close(): void;
}

/** Starts the built preview over a folder, and waits until it knows every note. */
export async function startPreview(project: string, folder: string): Promise<Preview> {
  const server = spawn(process.execPath, [`${project}dist-host/main.js`, folder, '--no-open'], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const close = () => {
    process.off('exit', close);
    server.kill();
  };
  process.once('exit', close);
  for await (const line of createInterface(server.stdout)) {
    const [, address] = /^Preview: (\S+)/.exec(line) ?? [];
    if (!address) continue;
    await notesKnown(address);
    return { address, close };
  }
  throw new Error('The preview did not start');
}

/** Whoever asks for all tags waits for all notes. */
async function notesKnown(address: string): Promise<void> {
  const { bridgeToken: token } = await (await fetch(`${address}host/session`)).json();
  await fetch(`${address}host/call`, { method: 'POST', body: JSON.stringify({ token, method: 'tags', args: [] }) });
}
