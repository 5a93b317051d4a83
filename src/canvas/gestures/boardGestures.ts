import type { BoardGesture } from './gesture';
import { pan } from './pan';

/** All that a press can start. The first one that claims it has it. */
export const boardGestures: readonly BoardGesture[] = [pan];
