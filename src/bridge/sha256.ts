import { bytesToBase64 } from './base64';
import { callHost } from './hostCall';

/** The SHA-256 of bytes, or of a text in UTF-8, as 64 lower-case hex digits. The host works it out: the page's own is asynchronous. */
export function sha256Hex(content: string | Uint8Array): string {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  return callHost('host.sha256', [bytesToBase64(bytes)]);
}
