import { batch } from '@preact/signals';
import type { CanvasFile } from '../../bridge/records/boards';
import { openCoveringGroups } from '../commands/editBoard';
import type { Point } from '../geometry/rects';
import { boardGestures } from '../gestures/boardGestures';
import type { GestureInput, GestureSession } from '../gestures/gesture';
import type { CollapseIndex } from '../scene/collapsedGroups';
import { type BoardSession, type BoardTool, boardPoint } from '../session';
import type { CanvasSelection } from '../store/CanvasStore';
import { pressedItem } from './boardHitTest';
import { onBoardWheel } from './boardWheel';
import { boardHasFocus, focusBoard, isIdleEmbed } from './focusBoard';

/** Two fingers of a pinch land within this time. */
const pinchStartMs = 300;

interface Press {
  readonly pointerId: number;
  readonly pointerType: string;
  readonly gesture: GestureSession;
  readonly before: {
    readonly time: number;
    readonly doc: CanvasFile;
    readonly selection: CanvasSelection;
    readonly hidden: CollapseIndex;
  };
}

interface Pinch {
  readonly distance: number;
  readonly middle: Point;
}

const controls = "a[href], button, input, select, textarea, [contenteditable='true'], [data-canvas-interactive]";
/** What these do begins on a link as well. */
const inkTools: readonly BoardTool[] = ['pen', 'highlighter', 'eraser', 'lasso'];
/** Gestures whose taps leave or take something themselves. */
const dottingGestures: readonly (string | undefined)[] = ['draw', 'erase', 'laser'];
/** What a card offers only while it is selected. */
const selectedCardControls = '.orvu-canvas-card :is(button, [data-canvas-interactive])';

/** Controls of the board, and those on cards and labels. The editor around an embedded board is none of them. */
function takesOwnInput({ target, clientX, clientY }: PointerEvent, root: Element, tool: BoardTool): boolean {
  if (!(target instanceof Element)) return false;
  if (target.closest('[data-canvas-chrome]')) return true;
  const control = target.closest(controls);
  // Chromium gives a finger to links nearby, but beside them it drags the card. A tap still opens them.
  const isLeft = () => inkTools.includes(tool) || !control?.contains(document.elementFromPoint(clientX, clientY));
  if (control?.matches('a') && isLeft()) return false;
  return root.contains(control) && target.closest('.orvu-canvas-card, .orvu-canvas-edge-label') !== null;
}

function claim(input: GestureInput): GestureSession | null {
  for (const gesture of boardGestures) {
    const claimed = gesture.start(input);
    if (claimed) return claimed;
  }
  return null;
}

function showGrabbing(isGrabbing: boolean): void {
  document.documentElement.classList.toggle('is-grabbing', isGrabbing);
}

/** The pointers on one board. There is one press or one pinch, never both. */
class BoardPointers {
  private press: Press | null = null;
  private pinch: Pinch | null = null;
  /** The name of the gesture that the last press started. */
  private lastGesture: string | undefined;
  private readonly touches = new Map<number, Point>();

  constructor(
    private readonly session: BoardSession,
    private readonly root: HTMLElement,
  ) {}

  down(event: PointerEvent): void {
    const { session } = this;
    const { screen, world } = this.pointsOf(event);
    session.pointer.value = world;
    session.held.pointer = true;
    this.lastGesture = undefined;
    if (event.pointerType === 'touch') {
      const isPalm = this.press?.pointerType === 'pen';
      if (isPalm || isIdleEmbed(session)) return;
      // The first finger of a new touch: any other was lifted where the board didn't hear of it.
      if (event.isPrimary) for (const id of this.touches.keys()) this.lift(id);
      this.touches.set(event.pointerId, screen);
      if (this.touches.size === 2) this.startPinch(event.timeStamp);
    }
    if (this.press || this.pinch) return;
    const hit = pressedItem(session, event);
    if (hit.kind !== 'handle' && takesOwnInput(event, this.root, session.tool.peek())) return;

    const { store, scene } = session;
    const before = {
      time: event.timeStamp,
      doc: store.doc.peek(),
      selection: store.selection.peek(),
      hidden: scene.collapse.peek(),
    };
    const gesture = claim({ session, event, hit, screen, world });
    if (!gesture) return;
    this.press = { pointerId: event.pointerId, pointerType: event.pointerType, gesture, before };
    this.lastGesture = gesture.name;
    this.capture(event.pointerId);
    if (gesture.name === 'pan') {
      showGrabbing(gesture.grabbing === true);
      session.gesture.value = 'pan';
    }
    // The press won't move the focus itself, and labels, the prompt and the panel's fields finish when they lose it.
    if (!boardHasFocus(session) || document.activeElement instanceof HTMLInputElement) focusBoard(session);
    event.preventDefault();
  }

  move(event: PointerEvent): void {
    const { screen, world } = this.pointsOf(event);
    if (this.touches.has(event.pointerId)) {
      this.touches.set(event.pointerId, screen);
      if (this.pinch && this.touches.size === 2) {
        this.followPinch(this.pinch);
        return;
      }
    }
    this.session.pointer.value = world;
    if (this.press?.pointerId !== event.pointerId) return;
    const { gesture } = this.press;
    // Web views offer coalesced events to secure origins only.
    const steps = event.getCoalescedEvents?.() ?? [];
    // Measured before the first step: after one, it would lay the page out again.
    const corner = { x: event.clientX - screen.x, y: event.clientY - screen.y };
    for (const step of steps.length > 0 ? steps : [event]) {
      const point = { x: step.clientX - corner.x, y: step.clientY - corner.y };
      gesture.move?.(step, point, this.session.camera.toWorld(point));
    }
    if (gesture.grabbing && this.session.gesture.peek() === 'move') showGrabbing(true);
  }

  up(event: PointerEvent): void {
    this.session.held.pointer = false;
    if (event.pointerType === 'touch' && isIdleEmbed(this.session)) focusBoard(this.session);
    this.lift(event.pointerId);
    if (this.press?.pointerId === event.pointerId) this.finishPress(event);
  }

  /** A finger's click goes to what lies there after its release: the tap that selects a card, or dots it, must not also work it. */
  click(event: MouseEvent): void {
    const isOfGesture = this.lastGesture !== undefined && event.detail > 0;
    const taken = dottingGestures.includes(this.lastGesture)
      ? `a[href], ${selectedCardControls}`
      : selectedCardControls;
    if (!isOfGesture || !(event.target instanceof Element) || !event.target.closest(taken)) return;
    event.preventDefault();
    event.stopPropagation();
  }

  /** Who writes a colon on a card doesn't open it. */
  doubleClick(event: MouseEvent): void {
    if (dottingGestures.includes(this.lastGesture)) event.stopPropagation();
  }

  /**
   * Chromium 156 flings after a quick stroke even where nothing may scroll, and takes the next tap for stopping that: it
   * would make no click. Moves that are prevented start no fling. Remove once "a tap right after a quick stroke …" in
   * boardInk.test.ts passes without it.
   */
  touchMove(event: TouchEvent): void {
    if ((this.press || this.pinch) && event.cancelable) event.preventDefault();
  }

  cancel({ pointerId }: PointerEvent): void {
    this.session.held.pointer = false;
    this.lift(pointerId);
    if (this.press?.pointerId === pointerId) this.finishPress(null);
  }

  /** A card loses the implicit capture of a finger when the board takes it: that ends nothing. */
  lostCapture({ pointerId, target }: PointerEvent): void {
    if (target === this.root && this.press?.pointerId === pointerId) this.finishPress(null);
  }

  /** Ends the press with its release; without one it is cancelled. */
  finishPress(release: PointerEvent | null): void {
    if (!this.press) return;
    const { pointerId, gesture, before } = this.press;
    this.press = null;
    if (this.root.hasPointerCapture(pointerId)) this.root.releasePointerCapture(pointerId);
    showGrabbing(false);
    try {
      if (release) {
        const { screen, world } = this.pointsOf(release);
        gesture.end?.(release, screen, world);
      } else gesture.cancel?.();
      openCoveringGroups(this.session, before.hidden);
    } finally {
      this.session.gesture.value = null;
    }
  }

  private pointsOf(event: PointerEvent): { screen: Point; world: Point } {
    const screen = boardPoint(this.session, event);
    return { screen, world: this.session.camera.toWorld(screen) };
  }

  private capture(pointerId: number): void {
    try {
      this.root.setPointerCapture(pointerId);
    } catch {
      // The pointer is up already, and its release is on the way.
    }
  }

  private measurePinch(): Pinch | null {
    const [a, b] = this.touches.values();
    if (!a || !b) return null;
    return { distance: Math.hypot(b.x - a.x, b.y - a.y), middle: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 } };
  }

  private startPinch(now: number): void {
    const { store } = this.session;
    const before = this.press?.before;
    const wasMeant = !before || now - before.time > pinchStartMs;
    // What the first finger has erased, moved or selected before the other one came.
    if (!wasMeant) store.takeBack(before.doc);
    this.finishPress(null);
    if (!wasMeant) store.select(before.selection);
    this.pinch = this.measurePinch();
    this.session.gesture.value = 'pinch';
    // Both fingers: the card under one of them may go while the zoom changes.
    for (const id of this.touches.keys()) this.capture(id);
  }

  private followPinch(before: Pinch): void {
    const now = this.measurePinch();
    if (!now) return;
    this.pinch = now;
    const { camera } = this.session;
    batch(() => {
      camera.panBy(now.middle.x - before.middle.x, now.middle.y - before.middle.y);
      if (before.distance > 0) camera.zoomAt(now.middle, now.distance / before.distance);
    });
  }

  /** When one of three fingers goes, the pinch goes on from where the other two are. */
  private lift(pointerId: number): void {
    if (!this.touches.delete(pointerId) || !this.pinch) return;
    this.pinch = this.measurePinch();
    if (!this.pinch) this.session.gesture.value = null;
  }
}

/** Turns presses into gestures, and two fingers and the wheel into camera moves. Answers what ends that. */
export function installBoardPointer(session: BoardSession, root: HTMLElement): () => void {
  const pointers = new BoardPointers(session, root);
  const listening = new AbortController();
  const options = { signal: listening.signal, passive: false };
  root.addEventListener('pointerdown', (event) => pointers.down(event), options);
  root.addEventListener('pointermove', (event) => pointers.move(event), options);
  root.addEventListener('pointerup', (event) => pointers.up(event), options);
  root.addEventListener('pointercancel', (event) => pointers.cancel(event), options);
  // Lifting the finger after a long press is none of the menu's business.
  root.addEventListener('contextmenu', () => pointers.finishPress(null), { ...options, capture: true });
  root.addEventListener('lostpointercapture', (event) => pointers.lostCapture(event), options);
  root.addEventListener('click', (event) => pointers.click(event), { ...options, capture: true });
  root.addEventListener('dblclick', (event) => pointers.doubleClick(event), { ...options, capture: true });
  root.addEventListener('touchmove', (event) => pointers.touchMove(event), options);
  root.addEventListener('wheel', (event) => onBoardWheel(session, root, event), options);
  return () => {
    listening.abort();
    pointers.finishPress(null);
  };
}
