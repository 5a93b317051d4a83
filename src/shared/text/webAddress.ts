import { withFallback } from '../withFallback';

const scheme = /^[a-z][a-z\d+.-]*(?=:)/i;

/** Whether a text is an address rather than the path of a file: "https://…", "mailto:…", "//host". */
export function isAbsoluteUrl(text: string): boolean {
  return text.startsWith('//') || scheme.test(text);
}

/** Where an address leads that stands in a text as people write it: "www.example.org", "//example.org", "me@example.org". */
export function linkedAddress(text: string): string {
  if (text.startsWith('//')) return `https:${text}`;
  if (isAbsoluteUrl(text)) return text;
  return /^www\./i.test(text) ? `https://${text}` : `mailto:${text}`;
}

/** The host of an address without "www."; the text itself when it has none. */
export function urlHost(text: string): string {
  return withFallback(() => new URL(text).host.replace(/^www\./, ''), '') || text;
}

/** What someone typed as an address: "example.org/a" gives "https://example.org/a". Null for other texts. */
export function normaliseWebAddress(text: string): string | null {
  const trimmed = text.trim();
  if (/^[a-z][a-z\d+.-]*:\/\//i.test(trimmed)) return trimmed;
  return /^[^\s/]+\.[^\s/]/.test(trimmed) ? `https://${trimmed}` : null;
}

/** These run what the address says, or read the device. */
const refusedSchemes: ReadonlySet<string> = new Set(['javascript', 'vbscript', 'data', 'blob', 'file']);

/** Whether an address from a note, a card or a mail may be handed on to be opened. */
export function mayOpenAddress(address: string): boolean {
  // Chromium's URL parser skips blanks and control characters in front of and inside a scheme.
  const read = address.replace(/[\p{Cc}\s]/gu, '');
  return !refusedSchemes.has(scheme.exec(read)?.[0].toLowerCase() ?? '');
}
