import { penModeActive, sensePen } from '../ink/penMode';
import type { BoardGesture } from './gesture';
import { startPan } from './pan';

/** Only looks at a press: the gestures after it depend on whether a pen is in use. */
export const penSense: BoardGesture = {
  name: 'pen-sense',
  start({ event }) {
    sensePen(event);
    return null;
  },
};

/** In pen mode it takes every finger, so that none reaches the ink tools after it. */
export const touchPan: BoardGesture = {
  name: 'touch-pan',
  start: (input) => (input.event.pointerType === 'touch' && penModeActive.peek() ? startPan(input) : null),
};
