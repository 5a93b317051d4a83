import type { Page } from 'playwright';

/** Milliseconds of the processor that a page's main thread spends on some work. Waiting doesn't count. */
export async function mainThreadTime(page: Page, work: () => Promise<unknown>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const spent = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  };
  const before = await spent();
  await work();
  const time = (await spent()) - before;
  await session.detach();
  return time;
}
