/*
 * Draws the shares of a pie or donut as paths, each beginning at the angle where the one before it
 * ends. It divides by the sum of all sizes, so that must be above zero; `largestShares` has
 * already refused negative shares and rows that are all 0.
 */
import { escapeHtml } from '../escapeHtml';
import type { ChartTable } from './chartTable';
import { seriesAttributes, tag } from './markup';
import { outline, slicePath } from './slicePath';
import { tickTexts } from './valueScale';

/** A frame with the shares of a whole. In the middle of a donut stands the whole. */
export function roundPlot({ rows, series, unit }: ChartTable, isDonut: boolean): string {
  const sizes = rows.map(({ values: [value] }) => value ?? 0);
  const whole = sizes.reduce((sum, size) => sum + size, 0);
  // Sizes 1, 1 and 2 end at 0.25, 0.5 and 1 of the circle.
  const ends = sizes.map((_, index) => sizes.slice(0, index + 1).reduce((sum, size) => sum + size, 0) / whole);
  const slices = sizes.map((size, index) => {
    const [from, to] = [ends[index - 1] ?? 0, ends[index] ?? 1].map((share) => share * 2 * Math.PI);
    const attributes = {
      'data-i': index,
      ...seriesAttributes(index),
      'stroke-width': outline,
      'stroke-linejoin': 'round',
    };
    const d = slicePath(from ?? 0, to ?? 0, isDonut ? 34 : 0);
    // A size of 0 draws nothing but keeps its index, so `data-i` still fits the rows. `evenodd`
    // keeps the hole open when one share fills the donut.
    return size > 0 ? tag('path', { ...attributes, d, 'fill-rule': 'evenodd' }) : '';
  });
  const plot = tag('div', { class: 'orvu-chart-plot' }, tag('svg', { viewBox: '0 0 100 100' }, slices.join('')));
  const [sum = ''] = tickTexts([Number(whole.toPrecision(4))], unit);
  const total = tag('b', { style: `--letters: ${sum.length}` }, escapeHtml(sum));
  const middle = tag('p', { class: 'orvu-chart-whole' }, `${total} ${escapeHtml(series[0] ?? '')}`);
  return tag('div', { class: 'orvu-chart-frame', 'aria-hidden': 'true' }, (isDonut ? middle : '') + plot);
}
