import type { BoardGesture, GestureInput, GestureSession } from './gesture';

const middleButton = 1;

/** Has the board follow the pointer. */
export function startPan({ session, screen }: GestureInput): GestureSession {
  let last = screen;
  return {
    name: 'pan',
    grabbing: true,
    move(_event, now) {
      session.camera.panBy(now.x - last.x, now.y - last.y);
      last = now;
    },
  };
}

function wantsPan({ session, event }: GestureInput): boolean {
  if (event.button === middleButton || session.held.space || session.tool.peek() === 'hand') return true;
  if (event.pointerType === 'touch') return session.readOnly.peek();
  return event.button === 0 && session.mode.peek() === 'embed';
}

/** The middle button, Space, the hand tool, a finger on a board that can't be changed, the mouse on an embedded one. */
export const pan: BoardGesture = { name: 'pan', start: (input) => (wantsPan(input) ? startPan(input) : null) };
