/*
 * Turns the rows of a table into the drawing of a line or area chart. Values become points in
 * percent of the plot, each series is cut into pieces where a number is missing, and every piece
 * gives a line, its dots and, if asked for, an area. Lines and areas share an inner SVG that
 * stretches with the plot, while dots lie beside it.
 */
import type { ChartRow, ChartTable } from './chartTable';
import { frame, percent, seriesAttributes, tag } from './markup';
import { valueScale } from './valueScale';
import { evenAxis, scaledAxis } from './xAxis';
import { yAxis } from './yAxis';

interface Point {
  /** The number of its row. */
  readonly row: number;
  /** In percent of the plot, from the top left. */
  readonly x: number;
  readonly y: number;
}

/** More dots than this make a chain of a line. They are still there for whoever points at them. */
const mostDots = 24;

/** A frame with a line for each series, broken where numbers are missing. An area reaches down to zero. */
export function linePlot(table: ChartTable, isArea: boolean): string {
  const { rows, series, axisKind, unit } = table;
  const scale = valueScale(
    rows.flatMap((row) => row.values).filter((value) => value !== null),
    isArea,
  );
  const axis = axisKind ? scaledAxis(table) : evenAxis(table);
  // Scales count from the bottom and SVG from the top, so a place of 80 becomes a y of 20.
  const pieces = series.map((_, index) => piecesOf(rows, index, axis.places, (value) => 100 - scale.place(value)));
  const zeroY = 100 - scale.place(0);
  // Missing values count too: 12 rows of two series show their dots, 13 don't.
  const hasDots = rows.length * series.length <= mostDots;

  const shapes = pieces.flatMap((own, index) =>
    own.map((piece) => (isArea ? area(piece, index, zeroY) : '') + line(piece, index)),
  );
  // A single point makes no visible line, so its dot is shown however many there are.
  const dots = pieces.flatMap((own, index) =>
    own.flatMap((piece) => piece.map((point) => dot(point, index, hasDots || piece.length === 1))),
  );
  // `none` lets the box take any shape. Circles inside would become ellipses.
  const stretched = { viewBox: '0 0 100 100', preserveAspectRatio: 'none', width: '100%', height: '100%' };
  return frame({ x: axis.html, ...yAxis(scale, unit) }, tag('svg', stretched, shapes.join('')) + dots.join(''));
}

function piecesOf(
  rows: readonly ChartRow[],
  series: number,
  places: readonly number[],
  height: (value: number) => number,
): readonly (readonly Point[])[] {
  const pieces: Point[][] = [[]];
  for (const [row, { values }] of rows.entries()) {
    const value = values[series] ?? null;
    // Each gap opens a new piece: 1, null, null, 2 gives [1], [], [2], and the empty one is
    // dropped below.
    if (value === null) pieces.push([]);
    else pieces.at(-1)?.push({ row, x: places[row] ?? 0, y: height(value) });
  }
  return pieces.filter((piece) => piece.length > 0);
}

const written = (points: readonly { readonly x: number; readonly y: number }[]) =>
  points.map(({ x, y }) => `${x.toFixed(2)},${y.toFixed(2)}`).join(' ');

/**
 * Without `non-scaling-stroke` the stretched box would make lines thicker in one direction than in
 * the other.
 */
function line(piece: readonly Point[], series: number): string {
  return tag('polyline', {
    ...seriesAttributes(series),
    points: written(piece),
    'vector-effect': 'non-scaling-stroke',
  });
}

function area(piece: readonly Point[], series: number, zeroY: number): string {
  // Below the last point, then below the first: the polygon closes along zero.
  const corners = [piece.at(-1), piece[0]].map((point) => ({ x: point?.x ?? 0, y: zeroY }));
  return tag('polygon', { ...seriesAttributes(series), points: written([...piece, ...corners]) });
}

function dot({ row, x, y }: Point, series: number, isShown: boolean): string {
  const attributes = { 'data-i': row, ...seriesAttributes(series), cx: percent(x), cy: percent(y), r: 3 };
  return tag('circle', { ...attributes, 'data-quiet': !isShown });
}
