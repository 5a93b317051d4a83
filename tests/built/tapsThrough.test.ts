import type { CDPSession } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltPage, openBuiltPage } from './builtPage';

let built: BuiltPage;
let finger: CDPSession;
beforeAll(async () => {
  built = await openBuiltPage();
  finger = await built.page.context().newCDPSession(built.page);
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
  ['Tasks', 'All'],
  ['Tasks', 'Eisenhower matrix'],
  ['Calendar', 'Day'],
  ['Calendar', 'Journal'],
  ['Mail', 'All mail'],
  ['Meetings', 'History'],
])('%s, %s: opened by a tap, it scrolls, and is found again as it was left', async (tab, row) => {
  const { page, frame } = built;
  await page.locator('.phone-tabs').getByText(tab).tap();
  await page.locator('#surface .orvu-list-row', { hasText: row }).first().tap();
  await frame.locator('[data-leaf] > *').first().waitFor();
  const before = await place();
  // A finger's: Chromium has ways of its own to leave a part out of what that scrolls.
  await expect
    .poll(async () => {
      await finger.send('Input.synthesizeScrollGesture', { x: 195, y: 600, yDistance: -150 });
      return place();
    })
    .toBeGreaterThan(before + 50);
  const left = await place();

  await page.goBack();
  await page.goForward();
  await expect.poll(place).toBe(left);
  await page.getByLabel('Back').first().tap();
  await expect.poll(() => page.title()).toBe('Vault');
});

test('"Back" stores the title that is being typed, and leads back', async () => {
  const { page, frame } = built;
  await page.locator('.phone-tabs').getByText('Meetings').tap();
  await page.locator('#surface .orvu-list-row', { hasText: 'All meetings' }).tap();
  await frame.getByText('Allotment committee').first().tap();
  await frame.getByLabel('Meeting title').tap();
  await frame.getByLabel('Meeting title').fill('Fence talks');
  await page.getByLabel('Back').first().tap();
  await frame.getByText('Fence talks').first().waitFor();
  // Long enough for the page to ask for the renamed meeting.
  await page.waitForTimeout(500);
  expect(await frame.locator('[data-surface]').getAttribute('data-surface')).toBe('voice');
});
