import { sendHostEvent } from '../bridge/hostCall';

type Direction = 'right' | 'left';

/**
 * Whether a sideways swipe that starts on this node belongs to the page, so that the app's own edge gestures leave
 * it alone: selecting text, scrolling a table, moving a card.
 */
function touchOwned(node: EventTarget | null, direction: Direction): boolean {
  if (window.getSelection()?.toString() || window.scrollX > 0) return true;
  const start = node instanceof Element ? node : node instanceof Node ? node.parentElement : null;
  for (let element = start; element; element = element.parentElement) {
    if (element.matches('[role="grid"], [draggable="true"]')) return true;
    const style = getComputedStyle(element);
    if (style.touchAction.includes('none') || style.touchAction.includes('pan-y')) return true;
    if ((style.overflowX === 'auto' || style.overflowX === 'scroll') && canScroll(element, direction)) return true;
  }
  return false;
}

function canScroll({ scrollLeft, clientWidth, scrollWidth }: Element, direction: Direction): boolean {
  if (scrollWidth <= clientWidth + 1) return false;
  return direction === 'right' ? scrollLeft > 0 : scrollLeft + clientWidth < scrollWidth - 1;
}

/** Tells the host at each touch who owns a swipe, and keeps a finger from starting Chromium's own drag and drop. */
export function startTouchEvents(): void {
  let lastPointerWasTouch = false;
  document.addEventListener(
    'touchstart',
    ({ target }) => sendHostEvent('touch', { owns: touchOwned(target, 'right'), ownsLeft: touchOwned(target, 'left') }),
    { capture: true, passive: true },
  );
  document.addEventListener(
    'pointerdown',
    (event) => {
      lastPointerWasTouch = event.pointerType === 'touch';
    },
    { capture: true, passive: true },
  );
  document.addEventListener(
    'dragstart',
    (event) => {
      if (lastPointerWasTouch) event.preventDefault();
    },
    { capture: true },
  );
}
