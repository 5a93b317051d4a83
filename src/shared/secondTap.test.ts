/*
 * Sends made-up touches through the real listeners of `secondTap.ts` and checks which clicks get
 * through. That module keeps its last tap, last change and last pressed control between tests, so
 * each test taps more than 24 px away from where the others do. Otherwise a quick run could take
 * one test's tap for the second half of another's.
 */
import { h, render } from 'preact';
import { expect, test, vi } from 'vitest';
import { IconButton } from './controls/IconButton';
import { MenuHost } from './menu/MenuHost';
import { menuOpen, openMenu } from './menu/menuState';
import { ignoreSecondTap, startWatchingTaps } from './secondTap';
import { ShownToast } from './toast/ToastHost';
import { currentToast, toast } from './toast/toast';

/** Whether a tap there clicks. */
function tapClicks(
  clientX: number,
  clientY: number,
  whilePressed = () => {},
  target: Element = document.body,
): boolean {
  const place = { clientX, clientY, bubbles: true, cancelable: true };
  // It has to be a touch: a mouse pointer would clear the remembered tap, and nothing would be
  // ignored.
  target.dispatchEvent(new PointerEvent('pointerdown', { ...place, pointerType: 'touch' }));
  whilePressed();
  target.dispatchEvent(new PointerEvent('pointerup', { ...place, pointerType: 'touch' }));
  // `detail` is 1 because 0 stands for a click by key, which is let through. `dispatchEvent`
  // answers false once a listener has prevented the click.
  return target.dispatchEvent(new MouseEvent('click', { ...place, detail: 1 }));
}

startWatchingTaps();

test('a second tap clicks nothing that the first one has opened', () => {
  ignoreSecondTap();
  expect(tapClicks(10, 10)).toBe(true);

  ignoreSecondTap();
  // About 3 px from the first tap and within 350 ms, so it is a second half. The next one is 80 px
  // away and counts as a tap of its own.
  expect(tapClicks(12, 12)).toBe(false);
  expect(tapClicks(12, 90)).toBe(true);
});

test('a finger clicks nothing that its long press has opened, however long it stays', () => {
  const openAndStay = () => {
    // Dates the opening five seconds back, far beyond the 350 ms. The click is still stopped,
    // because the finger's tap is one object from touch to click and is recognised by identity,
    // not by time.
    const now = vi.spyOn(performance, 'now').mockReturnValue(performance.now() - 5000);
    ignoreSecondTap();
    now.mockRestore();
  };
  expect(tapClicks(200, 200, openAndStay)).toBe(false);
  expect(tapClicks(200, 200)).toBe(true);
});

test('a double tap on a button leaves its menu open, and one beside the menu clicks nothing below', async () => {
  render(h(MenuHost, {}), document.body.appendChild(document.createElement('div')));
  const button = document.body.appendChild(document.createElement('button'));
  button.onclick = () => openMenu(button, [{ label: 'Rename' }]);
  // The host listens from its first effect on.
  await new Promise((resolve) => setTimeout(resolve, 100));
  const doubleTap = (x: number) => [1, 2].map(() => tapClicks(x, 300, undefined, button));
  expect([...doubleTap(10), menuOpen.value]).toEqual([true, false, true]);
  expect([...doubleTap(90), menuOpen.value]).toEqual([false, false, false]);
});

test.each([
  ['is ignored on another button that has taken its place', 'Send', false],
  ['counts on one that looks the same', 'Reply', true],
])('the second half of a double tap %s', (_, label, clicks) => {
  const place = document.body.appendChild(document.createElement('div'));
  place.style.cssText = 'position: fixed; inset: 0';
  const tapButton = () => tapClicks(50, 50, undefined, place.firstElementChild ?? place);
  // The random key makes Preact build a new button even for the same text. With the old element
  // still there, the check would end at "same control" and never compare the looks.
  const show = (text: string) =>
    render(h('button', { key: Math.random(), style: 'height: 100%; width: 100%' }, text), place);
  show('Reply');
  tapButton();
  show(label);
  expect(tapButton()).toBe(clicks);
  expect(tapButton()).toBe(true);
  // It covers the whole window, so it would be what `elementFromPoint` finds in later tests.
  place.remove();
});

test('a double tap on a bin removes one thing, although the next bin moves up', () => {
  const place = document.body.appendChild(document.createElement('div'));
  const removed = vi.fn();
  render(h(IconButton, { icon: 'trash-2', label: 'Remove', onClick: removed }), place);
  const bin = place.querySelector('button') ?? place;
  // Both taps hit the same element, so the check for a control that has come under the finger
  // can't stop the second one.
  expect([1, 2].map(() => tapClicks(300, 20, undefined, bin))).toEqual([true, false]);
  expect(removed).toHaveBeenCalledOnce();
});

test('a double tap on "Undo" leaves alone what is offered next', () => {
  const place = document.body.appendChild(document.createElement('div'));
  // Each run offers itself again, so a second click that got through would undo twice.
  const undone = vi.fn(() => toast('Moved back', { label: 'Undo', run: undone }));
  toast('Moved', { label: 'Undo', run: undone });
  render(h(ShownToast, { text: 'Moved', tone: 'success', action: currentToast.value?.action }), place);
  const button = place.querySelector('button') ?? place;
  expect([1, 2].map(() => tapClicks(300, 400, undefined, button))).toEqual([true, false]);
  expect(undone).toHaveBeenCalledOnce();
});
