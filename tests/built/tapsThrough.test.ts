import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltPage, openBuiltPage } from './builtPage';

let built: BuiltPage;
beforeAll(async () => {
  built = await openBuiltPage();
  await built.page.getByLabel('Back').tap();
});
afterAll(() => built?.close());

/** How far the open screen is scrolled. */
function place(): Promise<number> {
  return built.frame.evaluate(() => {
    const tops = Array.from(document.querySelectorAll('#surface *'), ({ scrollTop }) => scrollTop);
    return Math.round(Math.max(...tops));
  });
}

test.each([
  ['Files', 'Kitchen'],
  ['Tasks', 'Today'],
  ['Tasks', 'Eisenhower matrix'],
  ['Calendar', 'Day'],
  ['Calendar', 'Year'],
  ['Calendar', 'Journal'],
  ['Mail', 'All mail'],
  ['Meetings', 'History'],
])('%s, %s: opened by a tap, it scrolls, and is found again as it was left', async (tab, row) => {
  const { page, frame } = built;
  await page.locator('.phone-tabs').getByText(tab).tap();
  await page.locator('#surface .orvu-list-row', { hasText: row }).first().tap();
  await frame.locator('[data-leaf] > *').first().waitFor();
  await page.mouse.move(195, 600);
  const before = await place();
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 150);
      return place();
    })
    .toBeGreaterThan(before + 50);
  let left = await place();
  const hasMoved = async () => {
    const last = left;
    left = await place();
    return left !== last;
  };
  await expect.poll(hasMoved, { interval: 200 }).toBe(false);

  await page.goBack();
  await page.goForward();
  await expect.poll(place).toBe(left);
  await page.getByLabel('Back').first().tap();
  await expect.poll(() => page.title()).toBe('Vault');
});
