import { signal } from '@preact/signals';
import { assetOriginUrl } from '../bridge/fileUrl';
import type { LinkPreview } from '../bridge/records/linkPreview';
import { linkPreview } from '../bridge/services/files';
import { preferences } from './settings/preferences';

/** What is known of the page behind a web address. */
export interface LinkPreviewInfo extends Omit<LinkPreview, 'iconPath' | 'cardPath'> {
  /** Addresses of pictures that the page can load. */
  readonly iconUrl: string | null;
  readonly cardUrl: string | null;
}

/** A note may hold hundreds of addresses, and the host has other work too. */
const concurrencyLimit = 4;
const announceDelay = 100;

const linkPreviewCache = new Map<string, LinkPreviewInfo>();
/** Sent to the host; each address once, whatever comes of it. */
const linkPreviewPending = new Set<string>();
const waiting = new Set<string>();
let underWay = 0;
let isAnnouncing = false;

/** Goes up when previews have arrived, so that whoever shows a link draws it again. */
export const linkPreviewGen = signal(0);

/** What is known of an address so far, or null. Asks nobody. */
export function linkPreviewOf(url: string): LinkPreviewInfo | null {
  return linkPreviewCache.get(url) ?? null;
}

/** Asks the host about an address that is being shown, once, unless the user wants no previews. */
export function requestLinkPreview(url: string): void {
  if (!preferences.peek().linkPreviews || linkPreviewPending.has(url)) return;
  waiting.delete(url);
  waiting.add(url);
  askNext();
}

function askNext(): void {
  if (!preferences.peek().linkPreviews) waiting.clear();
  // What was drawn last is the most likely to be still on the screen.
  const url = [...waiting].at(-1);
  if (url === undefined || underWay >= concurrencyLimit) return;
  waiting.delete(url);
  linkPreviewPending.add(url);
  underWay += 1;
  void ask(url).finally(() => {
    underWay -= 1;
    askNext();
  });
}

async function ask(url: string): Promise<void> {
  try {
    const preview = await linkPreview(url);
    linkPreviewCache.set(url, preview ? readPreview(preview) : noPreview(url));
    announce();
  } catch {
    // The link stays a plain chip.
  }
}

function readPreview({ iconPath, cardPath, ...preview }: LinkPreview): LinkPreviewInfo {
  return { ...preview, iconUrl: assetOriginUrl(iconPath), cardUrl: assetOriginUrl(cardPath) };
}

function noPreview(url: string): LinkPreviewInfo {
  return { url, title: null, description: null, siteName: null, iconUrl: null, cardUrl: null, status: 'error' };
}

/** Every open note looks at its links again, so answers that come close together count as one. */
function announce(): void {
  if (isAnnouncing) return;
  isAnnouncing = true;
  setTimeout(() => {
    isAnnouncing = false;
    linkPreviewGen.value += 1;
  }, announceDelay);
}
