import { sha256 } from '@noble/hashes/sha2.js';

/** Larger files are told apart by size and time: nobody edits them here, and reading them whole takes long. */
export const hashedBytesLimit = 8 * 1024 * 1024;

/** SHA-256 in lower-case hex. */
export function sha256Hex(bytes: Uint8Array): string {
  return Array.from(sha256(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
