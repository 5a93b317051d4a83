import { beforeAll, expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { openText, startPage } from '../support/testPage';

beforeAll(startPage);

/** A finger, where it would be in the page that holds the tested one. */
async function tapMiddle(element: Element): Promise<void> {
  const { left = 0, top = 0 } = window.frameElement?.getBoundingClientRect() ?? {};
  const { x, y, width, height } = element.getBoundingClientRect();
  const touchPoints = [{ x: left + x + width / 2, y: top + y + height / 2 }];
  await cdp().send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await cdp().send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('a finger ticks a box without calling the keyboard or scrolling the note', async () => {
  host.files.write('Tasks.md', `${'- [ ] one\n'.repeat(30)}- [ ] feed the cat\n${'- [ ] more\n'.repeat(40)}`);
  await openText('Tasks.md');
  // Lines change their height when the font arrives, and nobody taps a thing that moves.
  await new Promise(requestAnimationFrame);
  await document.fonts.ready;
  await new Promise(requestAnimationFrame);
  const scroller = document.querySelector('.orvu-note-scroll') ?? document.body;
  const line = page.getByText('feed the cat');
  await expect.element(line).toBeInTheDocument();
  line.element().scrollIntoView({ block: 'center' });
  const { scrollTop } = scroller;
  expect(scrollTop).toBeGreaterThan(100);
  const written = host.written('Tasks.md');
  await tapMiddle(line.element().querySelector('input') ?? document.body);
  expect(await written).toContain('- [x] feed the cat');
  expect(scroller.scrollTop).toBe(scrollTop);
  expect(document.activeElement?.closest('.cm-content')).toBeNull();
});
