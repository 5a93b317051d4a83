import { expect, test } from 'vitest';
import { stroke } from '../../../tests/support/boardRecords';
import { decodeInkPoints, encodeInkPoints, type InkPoint, StrokeCodecError } from './pointCodec';
import { outlinePath, strokeBounds } from './strokes';

test('points are stored as steps in tenths', () => {
  const points: InkPoint[] = [
    [0, 0, 0.5],
    [1.25, -0.3, 1],
    [21.25, -0.3, 0.25],
  ];
  expect(encodeInkPoints(points, true)).toBe('AACAGgX/kAMAQA==');
  expect(decodeInkPoints('AACAGgX/kAMAQA==', true).at(-1)).toEqual([21.3, -0.3, 64 / 255]);
  expect(decodeInkPoints(encodeInkPoints([[-1e12, 1e12, 1]], false), false)).toEqual([[-1e12, 1e12, 0.5]]);
});

test.each([
  [btoa('\x00\x80'), 'the stream ends inside a number'],
  [btoa('\x00\x00'), 'the stream ends before a pressure byte'],
  [btoa(`${'\x80'.repeat(8)}\x01`), 'a number is longer than 53 bits'],
  ['*', 'atob'],
])('the broken stream %s is drawn as nothing', (points, message) => {
  expect(() => decodeInkPoints(points, true)).toThrow(StrokeCodecError);
  expect(() => decodeInkPoints(points, true)).toThrow(message);
  expect(strokeBounds(stroke('s', { points, x: 5, y: 6 }))).toEqual({ x: 5, y: 6, width: 0, height: 0 });
});

test('a highlighter is four times as wide as its size, which is 4 when it makes no sense', () => {
  expect(strokeBounds(stroke('s', { tool: 'highlighter', size: -1 })).height).toBeCloseTo(16, -0.5);
});

test('an outline is a closed curve through the middles of its sides', () => {
  expect(
    outlinePath([
      [0, 0],
      [1, 0],
      [2, 1],
      [3, 3],
    ]),
  ).toBe('M0.00,0.00 Q1.00,0.00 1.50,0.50 T2.50,2.00 Z');
});
