/*
 * Checks the small windows that show a link's target: what opens them, where they are placed, how
 * they are pinned and reused, and what closes them. Some tests click in the page, others call the
 * peek functions directly, and both end up in the shared `peeks` signal that the tests read.
 * Opening `Start.md` before each test also ends the peeks of the one before, as a new screen does.
 * Timers are faked after the page is ready, because finding elements needs real ones.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { dismissOverlay } from '../../src/shell/overlays';
import { renamePath } from '../../src/state/files/moveFiles';
import { cancelPeekClose, scheduleHoverPeek, schedulePeekClose } from '../../src/state/peeks/hoverPeeks';
import { openPeek, peeks, resizePeek, setPeekPinned } from '../../src/state/peeks/peeks';
import { placePeek } from '../../src/state/peeks/placePeek';
import { openText, startPage } from '../support/testPage';

beforeAll(() => {
  host.files.write('Start.md', 'Plain words\n\nSee [[Soil]] and [[Missing]].\n\nhttps://example.org/a\n');
  host.files.write('Soil.md', 'Loam');
  startPage();
});

beforeEach(() => openText('Start.md'));
afterEach(() => void vi.useRealTimers());

const anchor = new DOMRect(20, 20, 10, 10);
const targets = () => peeks.value.map(({ target }) => target);
const button = (name: string) => page.getByRole('button', { name, exact: true });
const rightClick = (text: string) => page.getByText(text).first().click({ button: 'right' });

test('only a link to something opens a peek, which fits the phone', async () => {
  await rightClick('Plain words');
  await rightClick('Missing');
  expect(targets()).toEqual([]);
  await userEvent.click(page.getByText('Plain words'));
  const told = host.events.next('peek');
  await rightClick('Soil');
  expect(await told).toEqual({ kind: 'note', target: 'Soil.md' });
  await expect.element(page.getByText('Loam')).toBeVisible();
  // A margin of 6 pixels stays on both sides, which makes 12 off the window's width.
  expect(peeks.value).toMatchObject([{ x: 6, w: innerWidth - 12 }]);
  await userEvent.keyboard('{Escape}');
  expect(targets()).toEqual([]);
});

test('a web address shows its card, and opens as a screen', async () => {
  await rightClick('example.org');
  await expect.element(button('Open in browser')).toBeVisible();
  const told = host.events.next('navigate');
  await button('Open as pane').click();
  expect(await told).toEqual({ target: 'https://example.org/a', kind: 'web' });
  // The address has become a screen of its own, so its peek has nothing left to show.
  expect(targets()).toEqual([]);
});

test('a peek stays though the pointer has only just come to its link', async () => {
  // Waits while the clock is still real, so that the element can be taken at once afterwards.
  await expect.element(page.getByText('example.org').first()).toBeVisible();
  const link = page.getByText('example.org').first().element();
  // A close that was scheduled earlier could otherwise end the peek this test opens.
  cancelPeekClose();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  // The pointer reaches the link and the menu is asked for in the same instant, so whatever the
  // movement schedules must not close the peek within the next 200 ms.
  for (const type of ['pointermove', 'contextmenu']) link.dispatchEvent(new PointerEvent(type, { bubbles: true }));
  vi.advanceTimersByTime(200);
  expect(targets()).toEqual(['https://example.org/a']);
  dismissOverlay();
});

test('writing in a peek pins it; the text follows a rename and is saved when the window closes', async () => {
  host.files.write('Clay.md', 'Heavy');
  openPeek('note', 'Clay.md', anchor);
  await page.getByText('Heavy').click();
  await userEvent.keyboard('{End} and wet{Escape}');
  // Escape came after the typing, and the window is still there because writing had pinned it.
  expect(peeks.value).toMatchObject([{ pinned: true }]);
  await renamePath('Clay.md', 'Marl.md');
  await expect.element(page.getByText('Marl', { exact: true })).toBeVisible();
  await page.getByText('Heavy and wet').click();
  await userEvent.keyboard('{End}!');
  // Closing is the last chance to save the `!`, and it has to go to the new name; a write to the
  // old path would bring `Clay.md` back.
  dismissOverlay();
  await expect.poll(() => host.files.read('Marl.md')).toBe('Heavy and wet!');
  expect(host.files.exists('Clay.md')).toBe(false);
});

test('an unpinned window is used again; of five pinned ones the oldest goes; a new screen ends all', async () => {
  // Equal ids mean that the second address took over the first window.
  expect(openPeek('url', 'https://a.test', anchor)).toBe(openPeek('url', 'https://b.test', anchor));
  for (const name of 'bcdef') setPeekPinned(openPeek('url', `https://${name}.test`, anchor), true);
  // The window showing `b` is reused and pinned, then `c`, `d` and `e` get their own. Opening `f`
  // makes five, so `b` goes and four are left.
  expect(targets()).toEqual([...'cdef'].map((name) => `https://${name}.test`));
  await openText('Soil.md');
  expect(targets()).toEqual([]);
});

test('hovering opens after the delay, and the earliest wish to close holds', async () => {
  await userEvent.hover(page.getByText('Plain words'));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  scheduleHoverPeek('note', 'Soil.md', new DOMRect(20, 400, 10, 10));
  // One millisecond short of the delay of 600 ms.
  vi.advanceTimersByTime(599);
  expect(targets()).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(targets()).toEqual(['Soil.md']);
  for (const delay of [200, 120, 200]) schedulePeekClose(delay);
  // The wish for 120 ms is neither put off by the later one for 200 nor by the earlier one.
  vi.advanceTimersByTime(120);
  expect(targets()).toEqual([]);
});

test('a size stops at the least, and is the size of the next window', () => {
  const id = openPeek('note', 'Soil.md', anchor);
  resizePeek(id, 10, 300.4);
  setPeekPinned(id, true);
  openPeek('note', 'Start.md', anchor);
  // The width of 10 is raised to 280 and the height of 300.4 rounded to 300. Pinning the first
  // window forces a second one, which takes over that size.
  expect(peeks.value.map(({ w, h }) => [w, h])).toEqual([
    [280, 300],
    [280, 300],
  ]);
});

// The gap to the link is 6 pixels. Below: the link ends at 20 + 10, so y is 36. Above: 800 - 6 -
// 220 gives 574, and x is 90 because 90 + 280 is the link's right edge, 370. The last link reaches
// from 100 to 800, which leaves less than 220 above it, so the window lies over it.
test.each([
  ['below its link', anchor, { x: 20, y: 36 }],
  ['above a link in the lower right corner', new DOMRect(350, 800, 20, 20), { x: 90, y: 574 }],
  ['inside the screen when no side has room', new DOMRect(200, 100, 20, 700), { x: 104, y: 618 }],
])('a window is placed %s', (_, link, place) => {
  expect(placePeek(link, { w: 280, h: 220 })).toEqual(place);
});
