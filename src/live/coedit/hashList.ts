import { fromHexString, toHexString } from 'lib0/buffer';

const hashListLimit = 64;
const digestBytes = 32;

/** The last 64 well-formed SHA-256 hashes of a list, as their bytes one after the other. */
export function encodeHashList(hashes: readonly string[]): Uint8Array {
  const kept = hashes.filter((hash) => /^[0-9a-f]{64}$/.test(hash)).slice(-hashListLimit);
  return fromHexString(kept.join(''));
}

/** The hashes in a payload; none when its length is no length that `encodeHashList` can give. */
export function decodeHashList(payload: Uint8Array): string[] {
  if (payload.length % digestBytes !== 0 || payload.length > hashListLimit * digestBytes) return [];
  return toHexString(payload).match(/.{64}/g) ?? [];
}

/** Hashes of the texts that a room has held lately. A file with one of them brings nothing new. */
export class RecentHashes {
  #order: readonly string[] = [];
  /** Hashes that are added with another one. */
  readonly #followers = new Map<string, string>();

  /** Makes a hash the newest. False when it is that already. */
  add(hash: string): boolean {
    if (this.#order.at(-1) === hash) return false;
    this.#order = [...this.#order.filter((other) => other !== hash), hash].slice(-hashListLimit);
    for (const [follower, leader] of this.#followers) {
      if (leader === hash && this.#followers.delete(follower)) this.add(follower);
    }
    return true;
  }

  /** Adds a hash as soon as another one is here. */
  addWith(leader: string, hash: string): void {
    if (this.has(leader)) this.add(hash);
    else this.#followers.set(hash, leader);
  }

  /** With `since`, only when it was added after that one. */
  has(hash: string, since = ''): boolean {
    return this.#order.includes(hash) && this.#order.indexOf(hash) > this.#order.indexOf(since);
  }

  /** Oldest first. */
  list(): readonly string[] {
    return this.#order;
  }
}
