import type { MailBodyContent } from '../../../src/bridge/records/mail';
import { toBase64 } from '../base64';
import { quoteOffset } from './messageText';
import { partType } from './partType';
import type { StoredMessage, StoredPart } from './storedMail';

/** Stands in for a remote picture: hills in a colour of the address, as large as a "600x240" in it says. */
export function drawnPicture(address: string): string {
  const hue = [...address].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 0);
  const [, width = '600', height = '240'] = /(\d{1,4})x(\d{1,4})/.exec(address) ?? [];
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 60 24" preserveAspectRatio="xMidYMid slice">` +
    `<path d="M0 0h60v24H0z" fill="hsl(${hue} 55% 88%)"/><circle cx="38" cy="8" r="3.5" fill="hsl(45 90% 72%)"/>` +
    `<path d="M0 17q14-10 29-2t31-3v12H0z" fill="hsl(${hue} 35% 66%)"/>` +
    `<path d="M0 21q20-6 36-1t24-2v6H0z" fill="hsl(${hue} 35% 46%)"/></svg>`;
  return `data:image/svg+xml;base64,${btoa(svg)}`;
}

/** In the text itself: what stands at an address of its own, others could ask for. */
function inlinePicture(part: StoredPart | undefined): string {
  const type = part?.inline ? partType(part.filename) : undefined;
  return part && type?.startsWith('image/') ? `data:${type};base64,${toBase64(part.bytes())}` : '';
}

/**
 * A body for the page. Stored HTML is taken as clean, with remote pictures as `data-orvu-src` and inline ones as
 * `src="cid:<part>"`; a store with real mail would have to make it so.
 */
export function messageBody({ bodyState, text, html, parts }: StoredMessage, remoteImages: boolean): MailBodyContent {
  if (bodyState !== 'ready') return { state: bodyState, text: '', remote: [] };
  if (html === undefined) {
    const quoteAt = quoteOffset(text);
    return { state: 'ready', text, remote: [], ...(quoteAt !== undefined && { quoteAt }) };
  }
  const remote = new Set<string>();
  const shown = html
    .replace(/ src="cid:(\d+)"/g, (_, part) => ` src="${inlinePicture(parts[Number(part) - 1])}"`)
    .replace(/ data-orvu-src="([^"]*)"/g, (attribute, written: string) => {
      const address = written.replaceAll('&amp;', '&');
      if (remoteImages) return ` src="${drawnPicture(address)}"`;
      remote.add(address);
      return attribute;
    });
  return { state: 'ready', text, html: shown, remote: [...remote] };
}
