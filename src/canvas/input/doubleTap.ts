import { distance } from '../edges/polylines';
import type { Point } from '../geometry/rects';
import type { BoardSession } from '../session';

/** The longest tap, and the longest time between the ends of two. */
export const doubleTapMs = 300;
/** Pixels that a finger may slip during a tap, and between two. */
const doubleTapSlop = 10;
/** For so long after a finger was lifted, the browser's own double click comes from the same taps. */
const nativeDoubleClickGuardMs = 500;

interface Moment extends Point {
  readonly time: number;
}

function momentOf({ clientX, clientY, timeStamp }: PointerEvent): Moment {
  return { x: clientX, y: clientY, time: timeStamp };
}

function isClose(earlier: Moment | null | undefined, later: Moment): boolean {
  return !!earlier && later.time - earlier.time <= doubleTapMs && distance(earlier, later) <= doubleTapSlop;
}

/** What lies under a pointer on the board, whoever has captured it. */
export function elementUnder(root: Element, { clientX, clientY }: MouseEvent): Element | null {
  const element = document.elementFromPoint(clientX, clientY);
  return root.contains(element) ? element : null;
}

function dispatchDoubleClick(target: Element | null, cause: MouseEvent): void {
  const { clientX, clientY, screenX, screenY, altKey, ctrlKey, metaKey, shiftKey } = cause;
  const copied = { clientX, clientY, screenX, screenY, altKey, ctrlKey, metaKey, shiftKey };
  target?.dispatchEvent(
    new MouseEvent('dblclick', { ...copied, bubbles: true, cancelable: true, composed: true, detail: 2 }),
  );
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/** Makes one double click of two taps, whether or not the browser makes one too. Lasts until the signal. */
export function synthesiseTouchDoubleTap(root: HTMLElement, signal: AbortSignal): void {
  /** Null for a finger that has had company. */
  const fingers = new Map<number, Moment | null>();
  let lastTap: Moment | null = null;
  let lastTouchEnd = Number.NEGATIVE_INFINITY;
  const options = { capture: true, signal };
  const onFinger = (type: 'pointerdown' | 'pointerup' | 'pointercancel', handle: (event: PointerEvent) => void) =>
    root.addEventListener(type, (event) => event.pointerType === 'touch' && handle(event), options);

  onFinger('pointerdown', (event) => {
    // The first finger of a new touch: any other was lifted where the board didn't hear of it.
    if (event.isPrimary) fingers.clear();
    fingers.set(event.pointerId, momentOf(event));
    if (fingers.size === 1) return;
    for (const id of fingers.keys()) fingers.set(id, null);
    lastTap = null;
  });
  onFinger('pointerup', (event) => {
    const now = momentOf(event);
    const isTap = isClose(fingers.get(event.pointerId), now);
    const isSecond = isTap && isClose(lastTap, now);
    fingers.delete(event.pointerId);
    lastTouchEnd = now.time;
    lastTap = isTap && !isSecond ? now : null;
    if (isSecond) dispatchDoubleClick(elementUnder(root, event), event);
  });
  onFinger('pointercancel', ({ pointerId }) => {
    fingers.delete(pointerId);
    lastTap = null;
  });
  const guard = (event: MouseEvent) => {
    const isEcho = event.isTrusted && event.timeStamp - lastTouchEnd <= nativeDoubleClickGuardMs;
    if (isEcho && event.target instanceof Node && root.contains(event.target)) swallow(event);
  };
  document.addEventListener('dblclick', guard, options);
}

/** The board captures the pointer of a press, and so gets its clicks: a double click goes on to what was meant. */
export function retargetDoubleClick(session: BoardSession, root: HTMLElement, signal: AbortSignal): void {
  const retarget = (event: MouseEvent) => {
    if (!event.isTrusted || event.target !== root || session.mode.peek() === 'embed') return;
    const meant = elementUnder(root, event);
    if (!meant || meant === root) return;
    swallow(event);
    dispatchDoubleClick(meant, event);
  };
  root.addEventListener('dblclick', retarget, { capture: true, signal });
}
