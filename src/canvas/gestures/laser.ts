import type { Point } from '../geometry/rects';
import type { BoardGesture } from './gesture';

/** Milliseconds for which a point stays in the laser's trail. */
export const laserTrailMs = 400;

/** The laser tool leaves a trail. Without it, a click during a presentation does nothing at all. */
export const laser: BoardGesture = {
  name: 'laser',
  start({ session, event, world }) {
    if (event.button !== 0) return null;
    if (session.tool.peek() !== 'laser') {
      return session.presentation.peek() && event.pointerType !== 'touch' ? { name: 'present' } : null;
    }
    const extend = ({ x, y }: Point) => {
      const now = performance.now();
      session.laser.value = [...session.laser.peek().filter(({ t }) => now - t < laserTrailMs), { x, y, t: now }];
    };
    extend(world);
    return { name: 'laser', move: (_event, _screen, point) => extend(point) };
  },
};
