/*
 * Tests what the editor suggests for links, commands and files, with keys, touch and an input
 * method. Each test gets an empty note of its own, types until the list opens, picks something,
 * and then looks at the text on screen or in the saved file. Time matters to the list: a key
 * pressed right after it opened goes to the text, so several tests stop the clock or move it on
 * themselves.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { orvuContent } from '../../src/shell/orvuContent';
import { patchPreferences } from '../../src/state/settings/preferences';
import { openText, restingPlace, startPage, tap, textbox, typeAtStart } from '../support/testPage';

// These files are there for all tests, since the reset before each test leaves files alone. They
// are what the lists have to offer.
beforeAll(() => {
  host.files.write('Garden/Soil notes.md', '');
  host.files.write('Garden/Pictures/Soil.svg', '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
  host.files.write('Garden/Beds.md', '');
  startPage();
  patchPreferences({ motion: 'reduce' });
});

/**
 * Counting up gives `Tea 1.md`, `Tea 2.md` and so on, so no test meets text or an editor that an
 * earlier one has left.
 */
let tests = 0;
let path = '';

beforeEach(async () => {
  host.reset();
  tests += 1;
  path = `Tea ${tests}.md`;
  host.files.write(path, '');
  await openText(path);
});

const list = page.getByRole('listbox', { name: 'Completions' });
const option = (name: string) => list.getByRole('option', { name, exact: true });

async function tapOption(name: string): Promise<void> {
  await expect.element(option(name)).toBeVisible();
  await tap(option(name));
}

/** A finger that pulls what lies under it upwards. */
async function swipeUp(element: Element): Promise<void> {
  // The tests run in an iframe, but touch events count from the corner of the outer window.
  // Without the offset of the frame the finger would land beside the list.
  const frame = window.frameElement?.getBoundingClientRect() ?? { left: 0, top: 0 };
  const { left, bottom } = await restingPlace(() => element);
  const touch = (type: 'touchStart' | 'touchMove', way: number) =>
    cdp().send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [{ x: frame.left + left + 80, y: frame.top + bottom - 20 - way }],
    });
  await touch('touchStart', 0);
  // Ten steps of 15 pixels, 150 in all. One big jump would be less like a finger that drags.
  for (let way = 15; way <= 150; way += 15) await touch('touchMove', way);
  // A finger that rests before it lifts doesn't throw the list on, and the next tap isn't taken for stopping it.
  for (let frame = 0; frame < 15; frame += 1) await new Promise(requestAnimationFrame);
  await cdp().send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

/**
 * Flushing writes the pending text at once, so the file can be read without waiting for the save.
 */
function saved(): string {
  orvuContent.flush();
  return host.files.read(path);
}

test('a link is completed with the keyboard', async () => {
  // In typed text `[[` stands for one bracket, because a single one begins the name of a key.
  // `[[[[gar` therefore types `[[gar`.
  await typeAtStart('See [[[[gar');
  await expect.element(option('Beds Garden')).toHaveAttribute('aria-selected', 'true');
  // Keys that were on their way when the list opened are meant for the text.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 100 });
  onTestFinished(() => void vi.useRealTimers());
  // Beds is selected first, so one step down reaches Soil notes. The full stop shows that the
  // caret ends up behind the closing brackets.
  await userEvent.keyboard('{ArrowDown}{Enter}.');
  await expect.element(textbox()).toHaveTextContent('See [[Garden/Soil notes]].');
  await userEvent.keyboard(' /');
  await expect.element(list).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(list).not.toBeInTheDocument();
});

test('Tab takes what is suggested in a table, and then leads to the next cell', async () => {
  // The clock stands still from here on, so that only the step of 100 ms below makes the list old
  // enough to take Tab.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  await typeAtStart('|a|b|{Enter}|-|-|{Enter}|[[[[gar');
  await expect.element(option('Beds Garden')).toHaveAttribute('aria-selected', 'true');
  vi.setSystemTime(Date.now() + 100);
  await userEvent.keyboard('{Tab}');
  await expect.element(list).not.toBeInTheDocument();
  // Tab has completed the link in the first cell of the last row. Shift+Tab goes back from there
  // to the cell before it, past the row of dashes, so `x` ends up behind `b` in the header.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}x');
  expect(saved()).toBe('|a|bx|\n|-|-|\n|[[Garden/Beds]]');
});

test('Enter is meant for the text when the list has only just opened, and leaves a link whole', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  await typeAtStart('See [[[[gar');
  await expect.element(option('Beds Garden')).toHaveAttribute('aria-selected', 'true');
  // The clock hasn't moved since the list opened, so Enter breaks the line instead of taking Beds.
  // The break comes after the closing brackets, not between `gar` and them.
  await userEvent.keyboard('{Enter}Tea');
  expect(saved()).toBe('See [[gar]]\nTea');
});

test('a finger scrolls the menu and picks from it, while the keyboard stays up', async () => {
  await typeAtStart('/');
  await expect.element(option('Heading 1 #')).toBeVisible();
  await swipeUp(list.element());
  await expect.poll(() => list.element().scrollTop).toBeGreaterThan(100);
  // The slash is still the whole text: the swipe has scrolled the list without picking the option
  // under the finger.
  await expect.element(textbox()).toHaveTextContent(/^\/$/);
  await tapOption('Body text plain paragraph');
  await expect.element(list).not.toBeInTheDocument();
  await expect.element(textbox()).toHaveFocus();
});

test('a tap completes a word that an input method is still composing', async () => {
  await typeAtStart('See [[[[');
  // Each call replaces the text being composed, so the note has `gar` in the end and not `ggagar`.
  // Nothing commits it before the tap, which has to replace the unfinished word and leave the
  // caret behind the link for the full stop.
  for (const text of ['g', 'ga', 'gar']) {
    await cdp().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  }
  await tapOption('Soil notes Garden');
  await cdp().send('Input.insertText', { text: '.' });
  expect(saved()).toBe('See [[Garden/Soil notes]].');
});

test('a picture is chosen by touch, and stands in the note', async () => {
  await typeAtStart('Tea /image');
  await tapOption('Image… ![[file]]');
  const field = page.getByRole('searchbox', { name: 'Search files' });
  await expect.element(field).toHaveFocus();
  expect(host.events.all).toContainEqual({ name: 'overlay', payload: { open: true } });
  await userEvent.keyboard('soil');
  const files = page.getByRole('dialog', { name: 'Choose a file' }).getByRole('button', { name: /^Soil/ });
  await expect.element(files).toHaveTextContent('Soil.svgGarden/Pictures/Soil.svg');
  await tap(files);
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(textbox()).toHaveFocus();
  // The typed `/image` is gone, the space before it stays, and the picture gets a line to itself.
  expect(saved()).toBe('Tea \n![[Garden/Pictures/Soil.svg]]');
});

test('whoever goes back from choosing a file has inserted nothing', async () => {
  await typeAtStart('/filelink');
  await tapOption('File link… [[file]]');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  orvuContent.dismissOverlay();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The command that was typed is taken out as well, so the note is empty again and not left with
  // `/filelink`.
  await expect.element(textbox()).toHaveTextContent(/^$/);
});

test('the host inserts files', async () => {
  expect(orvuContent.insertFile('Garden/Pictures/Soil.svg', true)).toBe(true);
  expect(orvuContent.insertFile('Garden/Beds.md', false)).toBe(true);
  // A path with `|` in it is refused, and the saved text below shows no trace of it. The flag of
  // the other two calls decides between `![[…]]` and `[[…]]`.
  expect(orvuContent.insertFile('Garden/a|b.md', false)).toBe(false);
  expect(saved()).toBe('![[Garden/Pictures/Soil.svg]][[Garden/Beds.md]]');
});

test('what is suggested stays above a keyboard that covers the window', async () => {
  const view = window.visualViewport;
  if (!view) throw new Error('No visual viewport');
  // Eight line breaks move the caret down, so there is room for the list above it once the space
  // below is gone.
  await typeAtStart('{Enter}{Enter}{Enter}{Enter}{Enter}{Enter}{Enter}{Enter}/');
  await expect.element(option('Heading 1 #')).toBeVisible();
  const caret = document.querySelector('.cm-cursor')?.getBoundingClientRect();
  // Leaves 40 pixels below the caret, too few for the list, as if a keyboard covered the rest.
  const height = (caret?.bottom ?? 0) + 40;
  const mock = vi.spyOn(view, 'height', 'get').mockReturnValue(height);
  onTestFinished(() => {
    mock.mockRestore();
    view.dispatchEvent(new Event('resize'));
  });
  // Replacing the getter tells nobody, so the event has to be sent by hand, here and again when
  // the true height is restored.
  view.dispatchEvent(new Event('resize'));
  const isInSight = () => {
    const { top, bottom } = list.element().getBoundingClientRect();
    return top > 0 && bottom < height;
  };
  await expect.poll(isInSight).toBe(true);
});
