/*
 * Drags sides of one rectangle of 200 by 100 and compares the whole result.
 */
import { expect, test } from 'vitest';
import { resizeRect } from './resizeRect';

// The fourth row drags the width to 50, so the height would be 25; a scale of 1.2 makes them 60
// and 30.
test.each([
  [{ left: true, top: true }, 500, 500, null, [160, 70, 40, 30]],
  [{ right: true, bottom: true }, 100, 10, 2, [0, 0, 300, 150]],
  [{ left: true, top: true }, -10, -100, 2, [-200, -100, 400, 200]],
  [{ right: true }, -150, 0, 2, [0, 0, 60, 30]],
  [{ bottom: true }, 99, 50, 2, [0, 0, 300, 150]],
])('the sides %j by %i, %i with the ratio %s', (sides, dx, dy, ratio, [x, y, width, height]) => {
  expect(resizeRect({ x: 0, y: 0, width: 200, height: 100 }, sides, dx, dy, ratio)).toEqual({ x, y, width, height });
});
