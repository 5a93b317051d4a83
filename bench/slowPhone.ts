import type { Page } from 'playwright';

/** How much longer phones that people really have take than the machines of those who build for them. */
const slowness = 4;

/** Lets the processor of a page be that of a phone. */
export async function slowDown(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowness });
}
