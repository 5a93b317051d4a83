import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { sendLongPresses } from './longPress';

const seen: string[] = [];
const button = document.body.appendChild(document.createElement('button'));
button.style.cssText = 'position: fixed; inset: 0; width: 300px; height: 300px';
button.addEventListener('contextmenu', (event) => {
  seen.push('menu');
  event.preventDefault();
});
button.addEventListener('touchend', (event) => seen.push(event.defaultPrevented ? 'no tap' : 'tap'));
sendLongPresses();

beforeEach(() => {
  seen.length = 0;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => vi.useRealTimers());

async function touch(type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number): Promise<void> {
  const { left = 0, top = 0 } = window.frameElement?.getBoundingClientRect() ?? {};
  const touchPoints = x === undefined ? [] : [{ x: left + x, y: top + 100 }];
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
}

test.each([
  ['rests opens a menu, and taps nothing when it lifts', 104, 500, ['menu', 'no tap']],
  ['lifts soon taps', 104, 400, ['tap']],
  ['moves away does neither', 130, 500, []],
])('a finger that %s', async (_, x, ms, expected) => {
  await touch('touchStart', 100);
  await touch('touchMove', x);
  vi.advanceTimersByTime(ms);
  await touch('touchEnd');
  vi.advanceTimersByTime(500);
  expect(seen.slice(0, expected.length)).toEqual(expected);
  expect(seen.includes('menu')).toBe(expected.includes('menu'));
});
