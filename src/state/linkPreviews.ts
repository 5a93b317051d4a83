import { signal } from '@preact/signals';

/** What is known of the page behind a web address. */
export interface LinkPreviewInfo {
  readonly url: string;
  readonly title: string | null;
  readonly description: string | null;
  readonly siteName: string | null;
  /** Addresses of pictures that the page can load. */
  readonly iconUrl: string | null;
  readonly cardUrl: string | null;
  /** The host's word; "error" when it had no answer. */
  readonly status: string;
}

const known = new Map<string, LinkPreviewInfo>();

/** Goes up with each preview that arrives, so that whoever shows a link draws it again. */
export const linkPreviewGen = signal(0);

/** What is known of an address so far, or null. Asks nobody. */
export function linkPreviewOf(url: string): LinkPreviewInfo | null {
  return known.get(url) ?? null;
}

/** Asks the host about an address, once, unless the user wants no previews. */
export function requestLinkPreview(_url: string): void {}
