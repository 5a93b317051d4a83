import { bytesToBase64 } from './base64';
import { requestHost } from './hostRequest';

/** The page's clipboard. A web view may not reach the system's one, so everything goes through the host. */
export const hostClipboard = {
  async writeText(text: string): Promise<void> {
    await requestHost('host.copyText', [text]);
  },

  /** Copies the first item that is a picture or a text, as a picture when it is both. */
  async write(items: readonly ClipboardItem[]): Promise<void> {
    for (const item of items) {
      if (item.types.includes('image/png')) {
        const picture = await (await item.getType('image/png')).arrayBuffer();
        await requestHost('host.copyImage', [bytesToBase64(new Uint8Array(picture))]);
        return;
      }
      if (item.types.includes('text/plain')) {
        return hostClipboard.writeText(await (await item.getType('text/plain')).text());
      }
    }
  },

  readText(): Promise<string> {
    return requestHost('host.readClipboardText');
  },
};

/** Called as the page loads, before anything can copy. */
export function installHostClipboard(): void {
  Object.defineProperty(navigator, 'clipboard', { value: hostClipboard, configurable: true });
}
