import { cdp } from 'vitest/browser';
import type { BoardSession } from '../../src/canvas/session';
import { openBoard, touch } from './testBoard';
import { withoutPause } from './withoutPause';

/** In the page's pixels, which on a board from `openAtOrigin` are its world units. A pen presses so hard. */
export type Spot = readonly [x: number, y: number, force?: number];

/** The bits of the DevTools protocol. */
export const keyBits = { alt: 1, ctrl: 2, shift: 8 } as const;

const nextFrame = () => new Promise(requestAnimationFrame);

/** Opens a board whose world units are the page's pixels. */
export async function openAtOrigin(board: object, editable = true): Promise<BoardSession> {
  const session = await openBoard(board, { editable });
  const { x = 0, y = 0 } = session.root?.getBoundingClientRect() ?? {};
  session.camera.set({ x, y, zoom: 1 });
  await nextFrame();
  return session;
}

/** Puts a finger down on the first spot and leads it over the others. It stays down. */
export async function fingerAlong(...spots: Spot[]): Promise<void> {
  for (const [index, [x, y]] of spots.entries()) await touch(index === 0 ? 'touchStart' : 'touchMove', { x, y });
  await nextFrame();
}

/** Leads a finger over some spots, and lifts it. One spot is a tap. */
export async function swipe(...spots: Spot[]): Promise<void> {
  await withoutPause(async () => {
    await fingerAlong(...spots);
    await touch('touchEnd');
  });
  await nextFrame();
}

/** By a clock of their own, so that a busy machine changes nothing. */
async function fingersAt(type: 'touchStart' | 'touchMove', spots: readonly Spot[], time: number): Promise<void> {
  const touchPoints = spots.map((spot, id) => ({ ...inWindow(spot), id }));
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: time / 1000 });
}

const elsewhere: Spot = [300, 600];

/** A second after the finger on this spot another one comes down. Both lift. */
export async function secondFinger(first: Spot): Promise<void> {
  await fingersAt('touchStart', [first, elsewhere], Date.now() + 1000);
  await touch('touchEnd');
}

/** Two fingers come down for a pinch, the first of them 100 ms earlier and moving. Both lift. */
export async function pinchFrom(from: Spot, to: Spot): Promise<void> {
  const start = Date.now();
  await fingersAt('touchStart', [from], start);
  await fingersAt('touchMove', [to], start + 50);
  await nextFrame();
  await fingersAt('touchStart', [to, elsewhere], start + 100);
  await touch('touchEnd');
}

export async function cancelTouch(): Promise<void> {
  await cdp().send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
}

function inWindow([x, y]: Spot) {
  const { left = 0, top = 0 } = window.frameElement?.getBoundingClientRect() ?? {};
  return { x: left + x, y: top + y };
}

let tapClock = 0;

/** Taps by a clock of their own, so that a busy machine doesn't stretch them: each lasts 40 ms and ends `gapMs` after the last. */
export async function taps(spots: readonly Spot[], gapMs = 150): Promise<void> {
  tapClock = Math.max(Date.now(), tapClock + 1000);
  for (const spot of spots) {
    const touchPoints = [inWindow(spot)];
    await cdp().send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp: tapClock / 1000 });
    await cdp().send('Input.dispatchTouchEvent', {
      type: 'touchEnd',
      touchPoints: [],
      timestamp: (tapClock + 40) / 1000,
    });
    tapClock += gapMs;
  }
  await nextFrame();
}

/** A finger that leaves while it moves fast, by a clock of its own. */
export async function flick(...spots: Spot[]): Promise<void> {
  const start = Date.now();
  for (const [index, spot] of [...spots, null].entries()) {
    const type = !spot ? 'touchEnd' : index === 0 ? 'touchStart' : 'touchMove';
    const touchPoints = spot ? [inWindow(spot)] : [];
    await cdp().send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: (start + index * 16) / 1000 });
  }
}

interface StylusOptions {
  readonly pointerType?: 'pen' | 'mouse';
  readonly modifiers?: number;
  readonly clickCount?: number;
  /** The time until the release counts: a stroke may be taken for a shape. */
  readonly rests?: boolean;
  /** Runs before the release. */
  readonly meanwhile?: () => Promise<unknown>;
}

/** Presses a real pen or mouse on the first spot, leads it over the others and releases it. */
export async function stylus(spots: readonly Spot[], options: StylusOptions = {}): Promise<void> {
  const { pointerType = 'pen', modifiers = 0, clickCount = 1, meanwhile, rests } = options;
  const send = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', spot: Spot) => {
    const buttons = type === 'mouseReleased' ? 0 : 1;
    const press = { button: 'left', buttons, force: spot[2] ?? 0.5, clickCount } as const;
    return cdp().send('Input.dispatchMouseEvent', { type, ...inWindow(spot), ...press, pointerType, modifiers });
  };
  const stroke = async () => {
    for (const [index, spot] of spots.entries()) await send(index === 0 ? 'mousePressed' : 'mouseMoved', spot);
    await meanwhile?.();
    await send('mouseReleased', spots.at(-1) ?? [0, 0]);
  };
  await (rests ? stroke() : withoutPause(stroke));
  await nextFrame();
}

/** Takes back all steps, and answers their labels, the last one first. */
export function undoAll({ store }: BoardSession): string[] {
  const labels: string[] = [];
  for (let label = store.undo(); label !== null; label = store.undo()) labels.push(label);
  return labels;
}
