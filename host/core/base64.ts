import { failure } from './failures';

const alphabet = new TextEncoder().encode('ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/');
const values = new Uint8Array(128).fill(255);
alphabet.forEach((code, value) => {
  values[code] = value;
});
const padding = 61;
const ascii = new TextDecoder('latin1');

/** Standard base64 with padding. */
export function toBase64(bytes: Uint8Array): string {
  const codes = new Uint8Array(Math.ceil(bytes.length / 3) * 4).fill(padding);
  let at = 0;
  for (let i = 0; i < bytes.length; i += 3) {
    const left = bytes.length - i;
    const group = (byte(bytes, i) << 16) | (byte(bytes, i + 1) << 8) | byte(bytes, i + 2);
    codes[at++] = byte(alphabet, group >> 18);
    codes[at++] = byte(alphabet, (group >> 12) & 63);
    if (left > 1) codes[at] = byte(alphabet, (group >> 6) & 63);
    if (left > 2) codes[at + 1] = byte(alphabet, group & 63);
    at += 2;
  }
  return ascii.decode(codes);
}

/** The bytes of a base64 text. Any other text fails. */
export function fromBase64(text: string): Uint8Array {
  const length = text.length - (text.endsWith('==') ? 2 : text.endsWith('=') ? 1 : 0);
  if (text.length % 4 !== 0) throw failure('the bytes are not valid base64');
  const bytes = new Uint8Array(Math.floor((length * 3) / 4));
  let at = 0;
  let held = 0;
  let bits = 0;
  for (let i = 0; i < length; i++) {
    const value = values[text.charCodeAt(i)] ?? 255;
    if (value === 255) throw failure('the bytes are not valid base64');
    held = ((held << 6) | value) & 0xffff;
    bits += 6;
    if (bits < 8) continue;
    bits -= 8;
    bytes[at++] = held >> bits;
  }
  return bytes;
}

function byte(bytes: Uint8Array, index: number): number {
  return bytes[index] ?? 0;
}
