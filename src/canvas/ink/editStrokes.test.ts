/*
 * Checks the geometry of strokes: scaling, erasing, hit testing, lasso selection, shape
 * recognition and the round trip through a drawing file. Most cases share one horizontal pen
 * stroke, 100 long with a nib of 4, so the expected numbers can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { board } from '../../../tests/support/boardRecords';
import { drawingRect, readDrawingSvg, writeDrawingSvg } from './drawingFile';
import { makeStroke, resamplePoints, scaleStroke, splitStrokeAt } from './editStrokes';
import type { InkPoint } from './pointCodec';
import { recogniseShape } from './recogniseShape';
import { hitStroke, lassoSelect } from './strokeHits';
import { absoluteStrokePoints } from './strokes';

const style = { tool: 'pen', color: '', size: 4, pen: true } as const;
/**
 * Reads the numbers as x, y pairs and gives each point a pressure of 0.6.
 */
const way = (...numbers: number[]) =>
  numbers.flatMap((x, index): InkPoint[] => (index % 2 === 0 ? [[x, numbers[index + 1] ?? 0, 0.6]] : []));
/**
 * Corners alone are too sparse to resemble a drawn stroke, so points are filled in at most 5
 * apart.
 */
const traced = (...numbers: number[]) => resamplePoints(way(...numbers), 5);
/**
 * Sixty equal steps along an ellipse with radii 100 and 80; one full turn ends where it began.
 */
const arc = (turns: number) =>
  Array.from({ length: 61 }, (_, step): InkPoint => {
    const angle = (2 * Math.PI * turns * step) / 60;
    return [100 * Math.cos(angle), 80 * Math.sin(angle), 0.5];
  });
const line = makeStroke('s', way(0, 0, 30, 0, 70, 0, 100, 0), style, { opacity: 0.5 });

test('scaling mirrors, widens the nib and keeps other keys', () => {
  const scaled = scaleStroke(line, { x: 10, y: 0 }, -2, 2);
  // The nib grows by the root of 2 × 2, from 4 to 8. A point at x 30 lies 20 right of the origin
  // at 10, so the factor -2 puts it at -30.
  expect(scaled).toMatchObject({ id: 's', size: 8, opacity: 0.5 });
  expect(absoluteStrokePoints(scaled)).toEqual(way(30, 0, -30, 0, -110, 0, -170, 0));
});

test('scaling leaves points that can not be read as they are', () => {
  // With x at 5, a scaling that moved the stroke without reading its points would show up.
  const unreadable = { ...line, x: 5, points: 'another code' };
  expect(scaleStroke(unreadable, { x: 0, y: 0 }, 2, 2)).toEqual(unreadable);
});

// Radius 8 plus half the nib reaches 10, so at x 50 the samples from 40 to 60 go and two pieces
// remain. At the end just one piece is left, radius 60 covers the whole stroke, and a distance of
// 11 misses it.
test.each([
  [50, 0, 8, ['s', 'new']],
  [100, 0, 8, ['s']],
  [50, 0, 60, []],
  [50, 11, 8, undefined],
])('an eraser at %i, %i of radius %i leaves %j', (x, y, radius, ids) => {
  expect(splitStrokeAt(line, { x, y }, radius, () => 'new')?.map(({ id }) => id)).toEqual(ids);
});

test('a stroke is hit on its ink and within the tolerance, a broken one never', () => {
  expect([0, 7, 9].map((y) => hitStroke(line, { x: 50, y }, 5))).toEqual([true, true, false]);
  // The stroke itself serves as the point here, since its x and y are where its ink begins.
  expect(hitStroke({ ...line, points: '!' }, line, 5)).toBe(false);
});

// The points lie at 0, 30, 70 and 100. A loop up to 50 holds two of four, exactly half and so too
// few; up to 80 it holds three.
test.each([
  [50, []],
  [80, ['s']],
])('a lasso needs more than half of the points: up to %i it takes %j', (x, ids) => {
  const loop = way(-5, -5, x, -5, x, 5, -5, 5).map(([x, y]) => ({ x, y }));
  expect(lassoSelect(board([], [], [line]), loop).strokes).toEqual(ids);
});

test.each([
  ['a dot', traced(0, 0, 5, 0, 5, 5), undefined],
  ['a slight wobble', traced(0, 0, 50, 3, 100, 0), 'line'],
  ['a bend', traced(0, 0, 50, 5, 100, 0), undefined],
  ['a C', arc(0.7), undefined],
  ['a ring', arc(1), 'ellipse'],
  ['a box begun in the middle of a side', traced(50, 0, 100, 0, 100, 100, 0, 100, 0, 0, 45, 0), 'rect'],
  ['a box on its tip', traced(70, 0, 140, 70, 70, 140, 0, 70, 70, 0), 'diamond'],
])('the shape of %s', (_, points, kind) => {
  expect(recogniseShape(points, 4)?.kind).toBe(kind);
});

test('a drawing file gives its strokes back, and holds no markup of theirs', () => {
  // The note contains the closing tag that the reader looks for, so it would cut the records short
  // if it were written unescaped.
  const strokes = [
    { ...line, note: '</orvu-ink><b>&' },
    makeStroke('h', way(0, 40, 90, 40), { ...style, tool: 'highlighter', color: '#f00' }),
  ];
  const rect = drawingRect(strokes) ?? expect.unreachable();
  const svg = writeDrawingSvg(strokes, rect, ({ color }) => color || null);
  expect(svg).not.toMatch(/<b>|&/);
  // The highlighter is painted first although it comes second in the list, while the records keep
  // the order of the list.
  expect(svg).toMatch(
    /<\/style>\n<path fill="#f00" opacity="0.35" .*\n<path class="orvu-ink-default" opacity="0.5" .*\n<\/svg>\n$/,
  );
  const placed = strokes.map((stroke) => ({ ...stroke, x: stroke.x - rect.x, y: stroke.y - rect.y }));
  expect(readDrawingSvg(svg)).toEqual({ strokes: placed, width: rect.width, height: rect.height });
});

// An object is no list of strokes and a lone bracket is no JSON, so both give null. A valid list
// merely loses its bad entries, and without a viewBox the size is 0.
test.each([
  ['{}', null],
  ['[', null],
  ['[null, {"x": 1, "y": 2}]', { strokes: [], width: 0, height: 0 }],
])('the records %s read as %j', (json, read) => {
  expect(readDrawingSvg(`<svg width="9"><orvu-ink version="1" >${json}</orvu-ink></svg>`)).toEqual(read);
});
