import type { Page } from 'playwright';

declare global {
  /** Settles when the next frame has been painted. */
  var painted: () => Promise<void>;
}

/** Lets scripts in a page wait for its frames. */
export async function installPaintHook(page: Page): Promise<void> {
  await page.addInitScript(() => {
    globalThis.painted = () =>
      new Promise((resolve) => {
        // The task that a frame sets off comes when it is painted.
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => resolve();
        requestAnimationFrame(() => port2.postMessage(null));
      });
  });
}
