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
/** When something opened or closed last, and the tap before that. */
let change: { readonly at: number; readonly tap: Tap } | null = null;

/** Remembers the last tap, for `ignoreSecondTap`. */
export function startWatchingTaps(): void {
  const onPointer = ({ type, pointerType, clientX, clientY, timeStamp }: PointerEvent) => {
    if (pointerType === 'mouse') return;
    const isStart = type === 'pointerdown';
    const tap = { x: clientX, y: clientY, at: isStart ? Infinity : timeStamp };
    lastTap = isStart || !lastTap ? tap : Object.assign(lastTap, tap);
  };
  for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const) {
    addEventListener(type, onPointer, { capture: true });
  }
}

/**
 * Call it when something opens or closes. Many people tap twice, and the second click would hit what lies under the finger
 * by now: a menu's entry, the ring of a task. So would that of a finger whose long press has opened it, whenever it lifts.
 * A first tap outside the page is the app's own matter.
 */
export function ignoreSecondTap(): void {
  const at = performance.now();
  guard.abort();
  change = lastTap && at - lastTap.at <= 2 * secondTapMs ? { at, tap: lastTap } : null;
  if (!change) return;
  const first = change.tap;
  const onMouse = (event: MouseEvent) => {
    // Neither a key nor a mouse has a touch just before it. The time is that of the finger, however long a screen took.
    const tap = event.detail > 0 && lastTap && event.timeStamp - lastTap.at < secondTapMs ? lastTap : null;
    if (!tap || (tap !== first && !isSecond(tap))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // The end of a touch is not heard where its element is gone, and a mouse may come next.
    if (tap.at === Infinity) tap.at = event.timeStamp;
  };
  guard = new AbortController();
  const { signal } = guard;
  for (const type of ['mousedown', 'mouseup', 'click'] as const) {
    addEventListener(type, onMouse, { capture: true, signal });
  }
}

/** Whether a press there and then is the second half of the tap that has just opened something. */
export function isSecondTap({ clientX, clientY, timeStamp }: MouseEvent): boolean {
  return isSecond({ x: clientX, y: clientY, at: timeStamp });
}

function isSecond({ x, y, at }: Tap): boolean {
  return (
    change !== null && at - change.at < secondTapMs && Math.hypot(x - change.tap.x, y - change.tap.y) < samePlacePx
  );
}
