import { effect, type ReadonlySignal } from '@preact/signals';
import { isPhone } from './isPhone';
import { isTypingTarget } from './keyboard';
import { isSecondTap } from './secondTap';

interface OpenOverlay {
  readonly open: ReadonlySignal<boolean>;
  /** Whether a press there belongs to the overlay. */
  readonly holds: (target: Element) => boolean;
  readonly close: () => void;
  /** Places the overlay again, when the room for it has changed. */
  readonly refresh: () => void;
}

/**
 * Closes a menu or popover when a person turns to something else: a press beside it, Escape, another window, a window
 * of another size. While a field in it has the focus, only the first two do. Gives the function that ends this.
 */
export function closeFromOutside({ open, holds, close, refresh }: OpenOverlay): () => void {
  const listeners = new AbortController();
  const { signal } = listeners;
  let { innerWidth: width, innerHeight: height } = window;
  let isTapTaken = false;

  const onPress = (event: PointerEvent) => {
    isTapTaken = false;
    if (!open.peek() || (event.target instanceof Element && holds(event.target))) return;
    const isTouch = event.pointerType === 'touch';
    // Many people tap twice on what opens something.
    if (!isTouch || !isSecondTap(event)) close();
    // A finger that taps something away doesn't mean what lies under it.
    if (isTouch) {
      isTapTaken = true;
      event.preventDefault();
      event.stopPropagation();
    }
  };

  const onClick = (event: MouseEvent) => {
    const isFromTap = isTapTaken && event.detail > 0;
    isTapTaken = false;
    if (!isFromTap) return;
    event.preventDefault();
    event.stopPropagation();
  };

  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented || !open.peek()) return;
    event.preventDefault();
    close();
  };

  // Whoever looks something up in another app goes on typing. A picker of the system takes the focus, too.
  const isInField = () => {
    const { activeElement } = document;
    return activeElement !== null && isTypingTarget(activeElement) && holds(activeElement);
  };
  const onBlur = () => {
    if (!isInField()) close();
  };

  // On a phone a window that only changes its height makes room for the keyboard or takes it back. That happens just
  // because the overlay, or a field in it, took the focus.
  const onResize = () => {
    const isKeyboard = isPhone() && window.innerWidth === width && window.innerHeight !== height;
    ({ innerWidth: width, innerHeight: height } = window);
    if (isKeyboard || isInField()) refresh();
    else close();
  };

  window.addEventListener('pointerdown', onPress, { capture: true, signal });
  window.addEventListener('click', onClick, { capture: true, signal });
  window.addEventListener('keydown', onKey, { signal });
  window.addEventListener('blur', onBlur, { signal });
  window.addEventListener('resize', onResize, { signal });
  const stopBlocking = blockSliderTouches(open, () => isTapTaken);
  return () => {
    stopBlocking();
    listeners.abort();
  };
}

/**
 * Sliders follow the touch itself, which is told after the press. Refusing it takes a non-passive listener, for which
 * Chromium holds back all scrolling, so there is one only while the overlay is open.
 */
function blockSliderTouches(open: ReadonlySignal<boolean>, isTapTaken: () => boolean): () => void {
  return effect(() => {
    if (!open.value) return;
    const onTouch = (event: TouchEvent) => {
      const isOnSlider = event.target instanceof Element && event.target.matches('input[type="range"]');
      if (isOnSlider && isTapTaken()) event.preventDefault();
    };
    window.addEventListener('touchstart', onTouch, { capture: true, passive: false });
    // The touch that belongs to the closing press is still to come.
    return () => setTimeout(() => window.removeEventListener('touchstart', onTouch, { capture: true }));
  });
}
