import type { Point } from '../geometry/rects';
import type { BoardHit } from '../input/boardHitTest';
import type { BoardSession } from '../session';

/** A press, as gestures are offered it. `screen` is in pixels from the board's top left corner. */
export interface GestureInput {
  readonly session: BoardSession;
  readonly event: PointerEvent;
  readonly hit: BoardHit;
  readonly screen: Point;
  readonly world: Point;
}

/** A press that a gesture has claimed. It ends with one call of `end` or of `cancel`; the board's `gesture` is cleared after it. */
export interface GestureSession {
  readonly name: string;
  /** Whether the cursor grabs: from the press on for a pan, else once the board's `gesture` is "move". */
  readonly grabbing?: boolean;
  move?(event: PointerEvent, screen: Point, world: Point): void;
  end?(event: PointerEvent, screen: Point, world: Point): void;
  cancel?(): void;
}

/** Something that a press can start. */
export interface BoardGesture {
  readonly name: string;
  /** Null leaves the press to the next gesture. */
  start(input: GestureInput): GestureSession | null;
}

/** Screen pixels that a pointer travels before a press counts as a drag. */
const dragThreshold = 3;

/** Tells a drag from a tap. Once the pointer has been far enough, the board's `gesture` is `name`, and all moves count. */
export function dragFrom({ session, screen: press }: GestureInput, name: string) {
  const drag = {
    hasStarted: false,
    /** Whether this move counts. */
    follow(screen: Point): boolean {
      drag.hasStarted ||= Math.hypot(screen.x - press.x, screen.y - press.y) >= dragThreshold;
      if (drag.hasStarted) session.gesture.value = name;
      return drag.hasStarted;
    },
  };
  return drag;
}

/** Whether it is the primary button on a board that can be changed. */
export function isEditingPress({ session, event }: GestureInput): boolean {
  return event.button === 0 && !session.readOnly.peek();
}

let dragCount = 0;

/** A coalescing key of its own, under which all changes of one drag are one undo step. */
export function dragKey(name: string): string {
  return `${name}:${++dragCount}`;
}

/** Takes the snap guides away and closes the undo step. What the drag has reached stays. */
export function finishGuidedDrag({ guides, store }: BoardSession): void {
  guides.value = [];
  store.endCoalesce();
}
