/** Opens an app link that stands in the note at `notePath`. False when it leads nowhere. */
type OpenAppLink = (url: string, notePath: string) => boolean;

const openers = new Map<string, OpenAppLink>();

/** Called by the start function of a feature that has links of its own: "orvu://mail/", "orvu://voice/". */
export function registerAppLink(prefix: string, open: OpenAppLink): void {
  openers.set(prefix, open);
}

/** Opens a link into a feature of the app. False for any other link, and for one that leads nowhere. */
export function openAppLink(url: string, notePath: string): boolean {
  for (const [prefix, open] of openers) {
    if (url.startsWith(prefix)) return open(url, notePath);
  }
  return false;
}
