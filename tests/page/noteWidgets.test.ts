import { beforeAll, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { tapMiddle } from '../support/tapAt';
import { openText, startPage } from '../support/testPage';

beforeAll(startPage);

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
