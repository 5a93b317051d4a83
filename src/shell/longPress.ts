const restMs = 500;
/** A finger never rests on one spot. */
const slackPx = 10;

/**
 * A finger that rests sends a `contextmenu`, as a right click does. Whoever takes that, by preventing the default, has the
 * touch for themselves: nothing is clicked when the finger lifts. Answers the function that ends this.
 */
export function sendLongPresses(): () => void {
  const ended = new AbortController();
  const options = { capture: true, signal: ended.signal };
  let timer: ReturnType<typeof setTimeout> | undefined;
  let start: Touch | undefined;
  let isTaken = false;

  const send = ({ target, clientX, clientY }: Touch) => {
    const press = { clientX, clientY, pointerType: 'touch', bubbles: true, cancelable: true, composed: true };
    isTaken = !target.dispatchEvent(new PointerEvent('contextmenu', press));
  };
  const stopWaiting = () => clearTimeout(timer);

  document.addEventListener(
    'touchstart',
    ({ touches }) => {
      stopWaiting();
      isTaken = false;
      const [touch, second] = touches;
      if (!touch || second) return;
      start = touch;
      timer = setTimeout(() => send(touch), restMs);
    },
    { ...options, passive: true },
  );
  document.addEventListener(
    'touchmove',
    ({ touches: [touch] }) => {
      if (start && touch && Math.hypot(touch.clientX - start.clientX, touch.clientY - start.clientY) > slackPx)
        stopWaiting();
    },
    { ...options, passive: true },
  );
  document.addEventListener('touchcancel', stopWaiting, options);
  document.addEventListener(
    'touchend',
    (event) => {
      stopWaiting();
      if (isTaken && event.cancelable) event.preventDefault();
    },
    { ...options, passive: false },
  );
  return () => {
    stopWaiting();
    ended.abort();
  };
}

/** Only WebKit on iOS, which alone knows that property, tells of no long press (iOS 18). Remove this once it does. */
export function startLongPresses(): void {
  if (CSS.supports('-webkit-touch-callout', 'none')) sendLongPresses();
}
