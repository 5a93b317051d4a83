/*
 * Puts sample mails into the real page and measures in the browser how they come out: words broken
 * or too faint, overflow, scrolling areas inside the mail, the places of pictures, and the height
 * of a very long mail. Every test goes through showMail, which replaces the mailbox by a single
 * thread, opens it and returns the mail's frame, whose document is then measured. The page is
 * started once and shared, so each call of showMail also puts an end to what the one before it
 * showed.
 */
import { beforeAll, expect, test } from 'vitest';
import { cdp } from 'vitest/browser';
import '../support/pageHost';
import { longMail, realMails } from '../../host/app/gallery/realMails';
import { mailFrame, openThread } from '../support/mailScreen';
import { giveMailbox } from '../support/testMailbox';
import { startPage } from '../support/testPage';

beforeAll(async () => {
  await giveMailbox();
  startPage();
});

async function showMail(html: string) {
  await giveMailbox({ threads: [{ key: 't_a', subject: 'Mail', messages: [{ text: 'x', html }] }] });
  await openThread('t_a');
  return mailFrame();
}

/**
 * The weights add up to 1000, so the result runs from 0 for black to 1 for white; pure red gives
 * 255 * 299 / 255,000, about 0.3. An alpha value would be a fourth number and is left out.
 */
const brightness = (colour: string) => {
  const [red = 0, green = 0, blue = 0] = colour.match(/[\d.]+/g)?.map(Number) ?? [];
  return (red * 299 + green * 587 + blue * 114) / 255_000;
};

/** What stands behind an element; the card around the frame is white. */
function ground(element: Element | null): string {
  if (!element) return 'rgb(255, 255, 255)';
  const { backgroundColor } = getComputedStyle(element);
  return /, 0\)$|^transparent$/.test(backgroundColor) ? ground(element.parentElement) : backgroundColor;
}

/** Words that stand on two lines though they would fit on one, and those that can't be told from what is behind them. */
function unreadableWords(content: Document): string[] {
  const found: string[] = [];
  const walker = content.createTreeWalker(content.body, NodeFilter.SHOW_TEXT);
  const range = content.createRange();
  for (let text = walker.nextNode(); text; text = walker.nextNode()) {
    const parent = text.parentElement;
    if (!parent?.checkVisibility() || parent.closest('style')) continue;
    const contrast = Math.abs(brightness(getComputedStyle(parent).color) - brightness(ground(parent)));
    for (const { 0: word, index } of (text.nodeValue ?? '').matchAll(/[\p{L}\p{N}$€₪.,]+/gu)) {
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      const lines = new Set(Array.from(range.getClientRects(), ({ top }) => Math.round(top)));
      // Runs of kana or Chinese characters have no spaces between words, so one match may be a
      // whole sentence that has to break.
      const isLong = word.length > 25 || /[\u3040-\u9fff]/.test(word);
      // A word without any rectangle is not drawn at all and counts as unreadable too.
      if (lines.size === 0 || (lines.size > 1 && !isLong) || contrast < 0.35) found.push(word);
    }
  }
  return found;
}

const scrollsWithin = (element: Element) =>
  /auto|scroll/.test(getComputedStyle(element).overflowY) && element.scrollHeight > element.clientHeight + 1;

test.each(['light', 'dark'])('mails as others write them can be read whole on a %s phone', async (scheme) => {
  const features = [{ name: 'prefers-color-scheme', value: scheme }];
  await cdp().send('Emulation.setEmulatedMedia', { features });
  const problems: Record<string, unknown> = {};
  for (const [name, html] of Object.entries(realMails)) {
    const { frame, content } = await showMail(html);
    const { documentElement: root, body } = content;
    const found = {
      words: unreadableWords(content).slice(0, 5),
      sideways: Math.max(0, root.scrollWidth - root.clientWidth),
      hidden: Math.max(0, root.scrollHeight - frame.clientHeight),
      within: [...body.querySelectorAll('*')].filter(scrollsWithin).length,
    };
    // Gathered by name, so that one run tells of each mail that fails.
    if (found.words.length + found.sideways + found.hidden + found.within > 0) problems[name] = found;
  }
  // Ends the emulation before the comparison, since a failed expect would leave the next tests in
  // this scheme.
  await cdp().send('Emulation.setEmulatedMedia', { features: [] });
  expect(problems).toEqual({});
});

test('pictures keep the shape that they were given, and slices their places', async () => {
  const images = async (name: string) => {
    const { content } = await showMail(realMails[name] ?? '');
    return Array.from(content.images, (image) => image.getBoundingClientRect());
  };
  for (const { height } of await images('Lines of one pixel')) expect(height).toBeLessThan(3);
  const [left, right, below] = await images('A picture in slices, in cells');
  expect(right?.top).toBe(left?.top);
  // Zero digits let the edges differ by less than half a pixel.
  expect(right?.left).toBeCloseTo(left?.right ?? 0, 0);
  expect(below?.top).toBeCloseTo(left?.bottom ?? 0, 0);
  const tops = new Set((await images('A picture in slices, in one line')).map(({ top }) => top));
  expect(tops.size).toBe(1);
});

test('a mail of three megabytes opens', async () => {
  const { frame } = await showMail(longMail());
  expect(frame.clientHeight).toBeGreaterThan(100_000);
});
