import { createHmac, randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/*
 * Every program of this machine reaches the preview's ports, those of other people too. So each address begins with a key,
 * as in `http://localhost:4600/<key>/`, and nothing else lets anybody in. A cookie would go to all ports of the machine.
 */

/** What opens one preview. From none of them another can be told. */
export interface PreviewKeys {
  /** The app and its host, which can do all that a person can. */
  readonly app: string;
  /** The files that the app's pages show. */
  readonly files: string;
  /** What pages of the vault are made of. They read it in their own address, and may tell anybody. */
  readonly pages: string;
}

/** The keys of a port: what serves pages there another day learns of no other preview. */
export function previewKeys(secret: string, port: number): PreviewKeys {
  const keyTo = (part: string) => createHmac('sha256', secret).update(`${part} ${port}`).digest('hex').slice(0, 32);
  return { app: keyTo('app'), files: keyTo('files'), pages: keyTo('pages') };
}

/** What stands in a path behind the key. Null without the key. */
export function pathBehind(key: string, pathname: string): string | null {
  return pathname.startsWith(`/${key}/`) ? pathname.slice(key.length + 1) : null;
}

const secretForm = /^[\da-f]{32}$/;

/** What this person's keys are made of. It stays the same, so that open pages go on with a server that was started anew. */
export function personalSecret(folder = homedir()): string {
  const place = join(folder, '.orvu-preview-secret');
  const kept = attempt(() => readFileSync(place, 'utf8'));
  if (kept && secretForm.test(kept)) return kept;
  const secret = randomBytes(16).toString('hex');
  // Where nothing can be kept, the keys count until the server stops.
  attempt(() => writeFileSync(place, secret, { mode: 0o600 }));
  return secret;
}

function attempt<Value>(read: () => Value): Value | null {
  try {
    return read();
  } catch {
    return null;
  }
}
