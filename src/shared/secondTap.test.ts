import { expect, test } from 'vitest';
import { ignoreSecondTap, startWatchingTaps } from './secondTap';

/** Whether a tap there clicks. */
function tapClicks(clientX: number, clientY: number): boolean {
  const touch = new Touch({ identifier: 0, target: document.body, clientX, clientY });
  document.body.dispatchEvent(new TouchEvent('touchend', { changedTouches: [touch], bubbles: true }));
  return document.body.dispatchEvent(new MouseEvent('click', { detail: 1, cancelable: true, bubbles: true }));
}

test('a second tap clicks nothing that the first one has opened', () => {
  startWatchingTaps();
  ignoreSecondTap();
  expect(tapClicks(10, 10)).toBe(true);

  ignoreSecondTap();
  expect(tapClicks(12, 12)).toBe(false);
  expect(tapClicks(12, 90)).toBe(true);
});
