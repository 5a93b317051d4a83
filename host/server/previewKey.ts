import { createHash, randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import { homedir } from 'node:os';
import { join } from 'node:path';

/*
 * Every program of this machine reaches the preview's ports, those of other people too. So an address begins with a key,
 * as in `http://localhost:4600/<key>/`, and the browser keeps that as a cookie for the addresses that lack it.
 */

const keyForm = /^[\da-f]{32}$/;

/** This person's own key. It stays the same, so that open pages go on with a server that was started anew. */
export function personalKey(folder = homedir()): string {
  const place = join(folder, '.orvu-preview-key');
  const kept = attempt(() => readFileSync(place, 'utf8'));
  if (kept && keyForm.test(kept)) return kept;
  const key = randomBytes(16).toString('hex');
  // Where nothing can be kept, the key counts until the server stops.
  attempt(() => writeFileSync(place, key, { mode: 0o600 }));
  return key;
}

function attempt<Value>(read: () => Value): Value | null {
  try {
    return read();
  } catch {
    return null;
  }
}

/** The key to the files of the vault. Pages of the vault see it in their own address, so it opens nothing else. */
export function assetKey(key: string): string {
  return createHash('sha256').update(`assets ${key}`).digest('hex').slice(0, 32);
}

/** What stands in a path behind the key. Null without the key. */
export function pathBehind(key: string, pathname: string): string | null {
  return pathname.startsWith(`/${key}/`) ? pathname.slice(key.length + 1) : null;
}

/** Cookies count for all ports of a machine, so each preview has a name of its own. */
export function keyCookie(key: string, pagePort: number): string {
  return `orvu-preview-${pagePort}=${key}`;
}

export function hasKeyCookie({ headers }: IncomingMessage, key: string, pagePort: number): boolean {
  return headers.cookie?.split('; ').includes(keyCookie(key, pagePort)) ?? false;
}
