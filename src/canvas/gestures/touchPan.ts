import { penModeActive, sensePen } from '../ink/penMode';
import type { BoardGesture } from './gesture';
import { startPan } from './pan';

/** Notices whether a pen is in use, which the gestures after it depend on. It claims no press. */
export const penSense: BoardGesture = {
  name: 'pen-sense',
  start({ event }) {
    sensePen(event);
    return null;
  },
};

/** Pans by finger in pen mode. It takes every finger, so that none reaches the ink tools after it. */
export const touchPan: BoardGesture = {
  name: 'touch-pan',
  start: (input) => (input.event.pointerType === 'touch' && penModeActive.peek() ? startPan(input) : null),
};
