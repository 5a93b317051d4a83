import { expect, test, vi } from 'vitest';
import { ignoreSecondTap, startWatchingTaps } from './secondTap';

/** Whether a tap there clicks. */
function tapClicks(clientX: number, clientY: number, whilePressed = () => {}): boolean {
  const changedTouches = [new Touch({ identifier: 0, target: document.body, clientX, clientY })];
  document.body.dispatchEvent(new TouchEvent('touchstart', { changedTouches, bubbles: true }));
  whilePressed();
  document.body.dispatchEvent(new TouchEvent('touchend', { changedTouches, bubbles: true }));
  return document.body.dispatchEvent(new MouseEvent('click', { detail: 1, cancelable: true, bubbles: true }));
}

startWatchingTaps();

test('a second tap clicks nothing that the first one has opened', () => {
  ignoreSecondTap();
  expect(tapClicks(10, 10)).toBe(true);

  ignoreSecondTap();
  expect(tapClicks(12, 12)).toBe(false);
  expect(tapClicks(12, 90)).toBe(true);
});

test('a finger clicks nothing that its long press has opened, however long it stays', () => {
  const openAndStay = () => {
    const now = vi.spyOn(performance, 'now').mockReturnValue(performance.now() - 5000);
    ignoreSecondTap();
    now.mockRestore();
  };
  expect(tapClicks(200, 200, openAndStay)).toBe(false);
  expect(tapClicks(200, 200)).toBe(true);
});
