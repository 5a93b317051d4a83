import { bytesToBase64 } from './base64';
import { callHost } from './hostCall';

/** The SHA-256 of bytes, or of a text as UTF-8, in hexadecimal digits. The host computes it: the page's own way is asynchronous. */
export function sha256Hex(content: string | Uint8Array): string {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  return callHost('host.sha256', [bytesToBase64(bytes)]);
}
