import { useLayoutEffect, useRef } from 'preact/hooks';

/** What follows one drag. `move` is given the way from the press, in pixels. */
export interface DragFollower {
  readonly move: (dx: number, dy: number) => void;
  readonly end?: () => void;
}

/**
 * Handlers to spread on an element that is dragged with the primary button or one finger; other pointers are ignored
 * meanwhile. `start` answers null for a press that begins no drag.
 */
export function usePointerDrag(start: (press: PointerEvent) => DragFollower | null) {
  const drag = useRef<{ readonly press: PointerEvent; readonly follower: DragFollower } | null>(null);
  const end = ({ pointerId }: PointerEvent) => {
    if (drag.current?.press.pointerId !== pointerId) return;
    drag.current.follower.end?.();
    drag.current = null;
  };
  // An element that goes away is told nothing more of its pointer.
  useLayoutEffect(() => () => drag.current?.follower.end?.(), []);
  return {
    onPointerDown(press: PointerEvent): void {
      const follower = press.button === 0 && !drag.current ? start(press) : null;
      if (!follower) return;
      drag.current = { press, follower };
      if (press.currentTarget instanceof Element) press.currentTarget.setPointerCapture(press.pointerId);
    },
    onPointerMove({ pointerId, clientX, clientY }: PointerEvent): void {
      if (drag.current?.press.pointerId !== pointerId) return;
      const { press, follower } = drag.current;
      follower.move(clientX - press.clientX, clientY - press.clientY);
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
