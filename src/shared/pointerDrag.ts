import { closeMenu } from './menu/menuState';

const thresholdPx = 4;
/** A finger that rests this long has picked the thing up. One that leaves earlier scrolls. */
const holdMs = 300;
/** How far a resting finger may wobble. */
const restPx = 10;

let isJustDragged = false;
let fingersHolding = 0;

/** True during the click that follows a drag, which must not open anything. */
export function justDragged(): boolean {
  return isJustDragged;
}

/**
 * The `touchmove` handler of a scroller in which things are dragged: it stands still while a finger holds something.
 * It has to be there before the touch begins, or Chromium and WebKit scroll without asking.
 */
export function holdScrolling(event: TouchEvent): void {
  if (fingersHolding > 0 && event.cancelable) event.preventDefault();
}

/**
 * Follows a pressed pointer over the whole window, so the pressed element may be drawn anew meanwhile. Moves are told
 * once it is 4 px away. `onEnd` gets the release, or null after a cancel. A finger may be scrolling, so it must rest first:
 * then it is held, `onHold` is called, and the pressed element has `data-held`.
 */
export function trackPointerDrag(
  press: PointerEvent,
  onMove: (event: PointerEvent) => void,
  onEnd: (release: PointerEvent | null, moved: boolean, held: boolean) => void,
  onHold?: () => void,
): void {
  const listeners = new AbortController();
  const element = press.currentTarget instanceof Element ? press.currentTarget : null;
  let phase: 'resting' | 'held' | 'free' = press.pointerType === 'touch' ? 'resting' : 'free';
  let moved = false;
  const hold = phase === 'resting' ? setTimeout(pickUp, holdMs) : undefined;

  function pickUp(): void {
    phase = 'held';
    fingersHolding++;
    element?.setAttribute('data-held', '');
    onHold?.();
  }

  function end(release: PointerEvent | null): void {
    listeners.abort();
    clearTimeout(hold);
    if (phase === 'held') fingersHolding--;
    element?.removeAttribute('data-held');
    if (moved) {
      isJustDragged = true;
      setTimeout(() => (isJustDragged = false));
    }
    onEnd(release, moved, phase === 'held');
  }

  function move(event: PointerEvent): void {
    const distance = Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY);
    if (phase === 'resting') {
      if (distance >= restPx) end(null);
      return;
    }
    if (!moved && distance < thresholdPx) return;
    // A long rest has opened the context menu.
    if (!moved) closeMenu();
    moved = true;
    onMove(event);
  }

  const listen = (type: 'pointermove' | 'pointerup' | 'pointercancel', handle: (event: PointerEvent) => void) =>
    addEventListener(type, (event) => event.pointerId === press.pointerId && handle(event), {
      signal: listeners.signal,
    });
  listen('pointermove', move);
  listen('pointerup', end);
  listen('pointercancel', () => end(null));
}
