/** Between something opening and the end of a tap that still belongs to the one before. */
const secondTapMs = 350;
const samePlacePx = 24;

interface Tap {
  readonly x: number;
  readonly y: number;
  readonly at: number;
}

let guard = new AbortController();
let lastTap: Tap | null = null;

/** Remembers the last tap, for `ignoreSecondTap`. */
export function startWatchingTaps(): void {
  const onTouchEnd = ({ changedTouches: [touch], timeStamp }: TouchEvent) => {
    if (touch) lastTap = { x: touch.clientX, y: touch.clientY, at: timeStamp };
  };
  addEventListener('touchend', onTouchEnd, { capture: true, passive: true });
}

/**
 * Call it when something opens or closes. Many people tap twice, and the second click would hit what lies under the finger
 * by now: a menu's entry, the ring of a task. Where no first tap was seen, the app around the page had that.
 */
export function ignoreSecondTap(): void {
  const openedAt = performance.now();
  const first = lastTap && openedAt - lastTap.at < 2 * secondTapMs ? lastTap : null;
  const isSecond = ({ x, y, at }: Tap) =>
    at - openedAt < secondTapMs && (!first || Math.hypot(x - first.x, y - first.y) < samePlacePx);
  const onMouse = (event: MouseEvent) => {
    // Neither a key nor a mouse has a touch just before it. The time is that of the finger, however long a screen took.
    const tap = event.detail > 0 && lastTap && event.timeStamp - lastTap.at < secondTapMs ? lastTap : null;
    if (!tap || !isSecond(tap)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  guard.abort();
  guard = new AbortController();
  const { signal } = guard;
  for (const type of ['mousedown', 'mouseup', 'click'] as const) {
    addEventListener(type, onMouse, { capture: true, signal });
  }
}
