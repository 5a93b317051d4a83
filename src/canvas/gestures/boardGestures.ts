/*
 * Ranks the board's gestures in a single list; a gesture passes a press on by returning null from
 * its start.
 */
import { connect, reconnectEdge } from './connect';
import { groupTool, textTool } from './dragToSize';
import { draw } from './draw';
import { erase, penEraser } from './erase';
import type { BoardGesture } from './gesture';
import { laser } from './laser';
import { lasso } from './lasso';
import { move } from './move';
import { pan } from './pan';
import { resize } from './resize';
import { scaleInk } from './scaleInk';
import { marquee, pickEdge } from './select';
import { penSense, touchPan } from './touchPan';

/**
 * The order matters: penEraser comes before draw, which with the pen tool would claim a press of
 * the blunt end as well.
 */
const inkGestures = [penSense, penEraser, touchPan, draw, erase, lasso, scaleInk];

/** All that a press can start. The first one that claims it has it. */
export const boardGestures: readonly BoardGesture[] = [
  laser,
  ...inkGestures,
  pan,
  resize,
  connect,
  reconnectEdge,
  textTool,
  groupTool,
  move,
  pickEdge,
  marquee,
];
