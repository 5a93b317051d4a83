import { cdp } from 'vitest/browser';

/** A finger on a point of the tested page. */
export async function tapAt(x: number, y: number): Promise<void> {
  const { left = 0, top = 0 } = window.frameElement?.getBoundingClientRect() ?? {};
  // Commands keep their order once the first one has opened the session.
  await cdp().send('Runtime.getIsolateId');
  // It lifts without waiting for the page, or a busy one would make a long press of it.
  await Promise.all([
    cdp().send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: left + x, y: top + y }] }),
    cdp().send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ]);
}

/** A finger on the middle of an element. */
export function tapMiddle(element: Element): Promise<void> {
  const { x, y, width, height } = element.getBoundingClientRect();
  return tapAt(x + width / 2, y + height / 2);
}
