/** Between something opening and the end of a tap that still belongs to the one before. */
const secondTapMs = 350;
const samePlacePx = 24;

/** One object from the touch to its click. */
interface Tap {
  x: number;
  y: number;
  /** When the finger left. Infinity while it is there. */
  at: number;
}

let guard = new AbortController();
let lastTap: Tap | null = null;

/** Remembers the last tap, for `ignoreSecondTap`. */
export function startWatchingTaps(): void {
  const onTouch = ({ type, changedTouches: [touch], timeStamp }: TouchEvent) => {
    if (!touch) return;
    const isStart = type === 'touchstart';
    const tap = { x: touch.clientX, y: touch.clientY, at: isStart ? Infinity : timeStamp };
    lastTap = isStart || !lastTap ? tap : Object.assign(lastTap, tap);
  };
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
    addEventListener(type, onTouch, { capture: true, passive: true });
  }
}

/**
 * Call it when something opens or closes. Many people tap twice, and the second click would hit what lies under the finger
 * by now: a menu's entry, the ring of a task. So would that of a finger whose long press has opened it, whenever it lifts.
 * A first tap outside the page is the app's own matter.
 */
export function ignoreSecondTap(): void {
  const openedAt = performance.now();
  const first = lastTap;
  guard.abort();
  if (!first || openedAt - first.at > 2 * secondTapMs) return;
  const isSecond = ({ x, y, at }: Tap) =>
    at - openedAt < secondTapMs && Math.hypot(x - first.x, y - first.y) < samePlacePx;
  const onMouse = (event: MouseEvent) => {
    // Neither a key nor a mouse has a touch just before it. The time is that of the finger, however long a screen took.
    const tap = event.detail > 0 && lastTap && event.timeStamp - lastTap.at < secondTapMs ? lastTap : null;
    if (!tap || (tap !== first && !isSecond(tap))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // The end of a touch is not heard where its element is gone, and a mouse may come next.
    if (event.type === 'click') guard.abort();
  };
  guard = new AbortController();
  const { signal } = guard;
  for (const type of ['mousedown', 'mouseup', 'click'] as const) {
    addEventListener(type, onMouse, { capture: true, signal });
  }
}
