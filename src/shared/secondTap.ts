/** Between something opening and the end of a tap that still belongs to the one before. */
const secondTapMs = 350;
const samePlacePx = 24;
const mouseEvents = ['mousedown', 'mouseup', 'click'] as const;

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

/** What a tap presses. In a text, the second tap selects a word. */
const pressable = 'button, a[href], summary, select, input:is([type="checkbox"], [type="radio"]), [role="option"]';

/** What the last tap pressed, and whether it was a second half that had to be ignored. */
let pressed: { readonly tap: Tap; readonly control: Element; readonly isStray: boolean } | null = null;

/**
 * Remembers taps, and ignores the second half of a double tap where something else lies under the finger by now. "Reply"
 * would give way to "Send".
 */
export function startWatchingTaps(): void {
  const onPointer = ({ type, pointerType, clientX, clientY, timeStamp }: PointerEvent) => {
    const isStart = type === 'pointerdown';
    const tap = { x: clientX, y: clientY, at: isStart ? Infinity : timeStamp };
    if (pointerType === 'mouse') lastTap = null;
    else lastTap = isStart || !lastTap ? tap : Object.assign(lastTap, tap);
  };
  for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const) {
    addEventListener(type, onPointer, { capture: true });
  }
  const onMouse = (event: MouseEvent) => {
    const tap = tapOf(event);
    if (!tap || !(event.target instanceof Element)) return;
    const control = event.target.closest(pressable) ?? event.target;
    if (pressed?.tap !== tap) pressed = { tap, control, isStray: hasComeUnder(tap, control) };
    if (pressed.isStray) stop(event);
  };
  for (const type of mouseEvents) addEventListener(type, onMouse, { capture: true });
}

/** Whether it lies where a tap pressed something else just now. What looks the same is meant: one "×" after the other. */
function hasComeUnder(tap: Tap, control: Element): boolean {
  if (!pressed || pressed.control === control) return false;
  const { tap: first, control: before } = pressed;
  if (tap.at - first.at > secondTapMs || !isSamePlace(tap, first)) return false;
  const isText = !control.matches(pressable) && !before.matches(pressable);
  if (isText || before.innerHTML === control.innerHTML) return false;
  return !before.contains(document.elementFromPoint(first.x, first.y));
}

/** The tap that a mouse event comes from: none for a key, nor for a mouse. */
function tapOf({ detail, timeStamp }: MouseEvent): Tap | null {
  return detail > 0 && lastTap && timeStamp - lastTap.at < secondTapMs ? lastTap : null;
}

function stop(event: MouseEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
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
    // The time is that of the finger, however long a screen took.
    const tap = tapOf(event);
    if (!tap || (tap !== first && !isSecond(tap))) return;
    stop(event);
  };
  guard = new AbortController();
  const { signal } = guard;
  for (const type of mouseEvents) addEventListener(type, onMouse, { capture: true, signal });
}

/** Whether a press there and then is the second half of the tap that has just opened something. */
export function isSecondTap({ clientX, clientY, timeStamp }: MouseEvent): boolean {
  return isSecond({ x: clientX, y: clientY, at: timeStamp });
}

function isSecond(tap: Tap): boolean {
  return change !== null && tap.at - change.at < secondTapMs && isSamePlace(tap, change.tap);
}

function isSamePlace(one: Tap, other: Tap): boolean {
  return Math.hypot(one.x - other.x, one.y - other.y) < samePlacePx;
}
