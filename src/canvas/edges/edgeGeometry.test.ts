/*
 * Pins down which side an edge leaves by, the exact path data for each line style, and how routes
 * avoid cards. The routing cases call the grid search directly first, then go through the whole
 * edge geometry, including the fallback to elbows.
 */
import { expect, test } from 'vitest';
import { card, edge } from '../../../tests/support/boardRecords';
import { inflateRect, rectsOverlap, unionRect } from '../geometry/rects';
import { edgeGeometry, edgeSides } from './edgeGeometry';
import { routeOrthogonal } from './routeAroundCards';

const a = card('a');
const styled = (pathfindingMethod: string) => edge('a', 'b', { styleAttributes: { pathfindingMethod } });

// A side that is unknown or floating gives way to the one facing the other card, while a stored
// side holds even when it faces away.
test.each([
  [{ x: 300, y: 300 }, {}, 'right'],
  [{ y: 300 }, {}, 'bottom'],
  [{ x: -300 }, { fromSide: 'middle' }, 'left'],
  [{ y: -300 }, { fromSide: 'left', fromFloating: true }, 'top'],
  [{ y: -300 }, { fromSide: 'left' }, 'left'],
])('towards %j an edge with %j leaves at the %s', (place, fields, side) => {
  expect(edgeSides(edge('a', 'b', fields), a, card('b', place)).from).toBe(side);
});

// The tip lies at x 500 and the head is 12 long, so lines end at 488. The box adds the same 12
// around the end points: 100 - 12 = 88.
test.each([
  ['unknown', 'M100 50 C250 50 338 150 488 150'],
  ['direct', 'M100 50 L488 150'],
  ['square', 'M100 50 L290 50 Q300 50 300 60 L300 140 Q300 150 310 150 L488 150'],
])('a line of the style %s stops at the base of its head', (style, d) => {
  expect(edgeGeometry(styled(style), a, card('b', { x: 500, y: 100 }))).toMatchObject({
    d,
    fromArrow: null,
    toArrow: { d: 'M500 150 L488 156 L488 144 Z', fill: true },
    bbox: { x: 88, y: 38, width: 424, height: 124 },
  });
});

test('a route keeps clear of what lies in its way', () => {
  const wall = { x: 200, y: -100, width: 100, height: 240 };
  const region = inflateRect(wall, 400);
  const route =
    routeOrthogonal({ x: 0, y: 0 }, { x: 1, y: 0 }, { x: 500, y: 0 }, { x: -1, y: 0 }, [wall], region) ?? [];
  expect([route[0], route.at(-1)]).toEqual([
    { x: 0, y: 0 },
    { x: 500, y: 0 },
  ]);
  const spots = route.map((point) => ({ ...point, width: 0, height: 0 }));
  // Each step runs along one axis, so the box around two neighbouring points is the segment
  // itself.
  expect(spots.filter((spot, index) => rectsOverlap(wall, unionRect(spots[index - 1] ?? null, spot)))).toEqual([]);
  // The wall's top at -100 is itself a blocked grid row, and the next free one is 20 higher.
  // Passing below would mean going down to 160, which is longer.
  expect(Math.min(...route.map(({ y }) => y))).toBe(-120);
});

test('a routed edge follows the cards around it, and is drawn with elbows where there is no way', () => {
  const b = card('b', { x: 600 });
  const routed = (to: typeof b, ...others: (typeof b)[]) => edgeGeometry(styled('a-star'), a, to, [a, to, ...others]);
  expect(routed(b, card('c', { x: 300 })).bbox.height).toBeGreaterThan(routed(b).bbox.height + 40);
  // This wall spans the whole search region, so no route exists. The distant card below fails
  // earlier, because its grid would exceed the cell limit.
  expect(routed(b, card('wall', { x: 300, y: -5000, height: 10_000 }))).toEqual(edgeGeometry(styled('square'), a, b));
  const far = card('b', { x: 1e7, y: 1e7 });
  expect(routed(far)).toEqual(edgeGeometry(styled('square'), a, far));
});
