import { sha256Hex } from '../sha256';
import { unavailableOnMobile } from './desktopOnly';

class Sha256Hash {
  readonly #parts: Uint8Array[] = [];

  /** A text counts as its bytes in UTF-8. */
  update(part: string | Uint8Array): this {
    this.#parts.push(typeof part === 'string' ? new TextEncoder().encode(part) : part);
    return this;
  }

  digest(encoding: string): string {
    if (encoding !== 'hex') return unavailableOnMobile(`digest(${encoding})`);
    return sha256Hex(Uint8Array.from(this.#parts.flatMap((part) => [...part])));
  }
}

/** What code of the desktop build asks of Node.js's `crypto`. The page's own code calls `sha256Hex`. */
export const cryptoShim = {
  createHash: (algorithm: string): Sha256Hash =>
    algorithm === 'sha256' ? new Sha256Hash() : unavailableOnMobile(`createHash(${algorithm})`),
  randomBytes: (count: number): Uint8Array => crypto.getRandomValues(new Uint8Array(count)),
} as const;
