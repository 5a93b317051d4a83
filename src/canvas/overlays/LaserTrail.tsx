/*
 * Draws the laser as line segments between timed points in world coordinates, plus a dot at the
 * pointer while the tool is active. A frame loop drops old points from the shared laser signal,
 * and each write renders the trail again, a little fainter.
 */
import { useLayoutEffect } from 'preact/hooks';
import { laserTrailMs } from '../gestures/laser';
import type { BoardSession } from '../session';
import { screenPlace } from './screenPlace';

/** The laser's dot, and the trail that fades behind it. */
export function LaserTrail({ session: { laser, tool, pointer, camera } }: { readonly session: BoardSession }) {
  const points = laser.value;
  const hasTrail = points.length > 0;
  // It depends on whether there is a trail, not on the points, so one loop serves a whole trail
  // and stops when the last point is dropped.
  useLayoutEffect(() => {
    if (!hasTrail) return;
    let frame = requestAnimationFrame(function fade() {
      // The filter makes a new array even when nothing is dropped. That is what triggers a render
      // each frame and lets the opacity fall.
      laser.value = laser.peek().filter(({ t }) => performance.now() - t <= laserTrailMs);
      frame = requestAnimationFrame(fade);
    });
    return () => cancelAnimationFrame(frame);
  }, [laser, hasTrail]);

  const isPointing = tool.value === 'laser';
  if (!isPointing && !hasTrail) return null;
  const dot = isPointing && pointer.value ? screenPlace(camera, pointer.value) : null;
  const now = performance.now();
  const lines = points.slice(1).map((point, index) => {
    const [from, to] = [screenPlace(camera, points[index] ?? point), screenPlace(camera, point)];
    // At half of laserTrailMs the opacity is 0.5 and the line is 4 wide; a fresh one is 6.
    const opacity = Math.max(0, 1 - (now - point.t) / laserTrailMs);
    return (
      <line
        key={`${point.t} ${point.x} ${point.y}`}
        x1={from.x}
        y1={from.y}
        x2={to.x}
        y2={to.y}
        opacity={opacity}
        stroke-width={2 + 4 * opacity}
      />
    );
  });
  return (
    <svg class="orvu-canvas-laser" data-orvu-accent="" aria-hidden="true">
      {lines}
      {dot && <circle cx={dot.x} cy={dot.y} r={5} />}
    </svg>
  );
}
