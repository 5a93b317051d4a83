import { escapeHtml } from '../escapeHtml';
import type { ChartTable } from './chartTable';
import { type Attributes, frame, percent, seriesAttributes, tag } from './markup';
import { type ValueScale, valueScale } from './valueScale';
import { evenAxis } from './xAxis';
import { baseLine, yAxis } from './yAxis';

/** A frame with the bars of each row side by side. */
export function barPlot(table: ChartTable): string {
  const { rows, series } = table;
  const values = rows.flatMap((row) => row.values).filter((value) => value !== null);
  const sayNumbers = canSayNumbers(table);
  const scale = sayNumbers ? fullScale(values) : valueScale(values, true);
  const { places, html } = evenAxis(table);
  // Two bars on a wide screen should still be bars, not blocks.
  const barSpacing = Math.min(60 / rows.length, 10 * series.length) / series.length;

  const bars = series.flatMap((_, index) =>
    rows.map((row, number) => {
      const middle = (places[number] ?? 0) + (index - (series.length - 1) / 2) * barSpacing;
      const width = series.length > 1 ? barSpacing * 0.92 : barSpacing;
      const attributes = {
        'data-i': number,
        ...seriesAttributes(index),
        x: percent(middle - width / 2),
        width: percent(width),
      };
      return bar(row.values[index] ?? null, scale, attributes);
    }),
  );
  const numbers = rows.map(({ texts, values }, number) =>
    numberAtBar(texts[0] ?? '', values[0] ?? null, scale, places[number] ?? 0),
  );
  const axis = sayNumbers ? baseLine(scale) : yAxis(scale, table.unit);
  return frame({ x: html, ...axis }, [...bars, ...(sayNumbers ? numbers : [])].join(''));
}

function bar(value: number | null, { place }: ValueScale, attributes: Attributes): string {
  if (value === null) return '';
  const [low, high] = [place(Math.min(value, 0)), place(Math.max(value, 0))];
  return tag('rect', { ...attributes, y: percent(100 - high), height: percent(high - low), 'data-below': value < 0 });
}

/** Few bars say their numbers themselves: no axis is as easy to read. */
function canSayNumbers({ rows, series }: ChartTable): boolean {
  return series.length === 1 && rows.every(({ texts: [text = ''] }) => text.length * rows.length <= 40);
}

/** Not a mark of its own: it goes with its series, and is passed over by whoever walks along the bars. */
function numberAtBar(text: string, value: number | null, { place }: ValueScale, at: number): string {
  if (value === null) return '';
  const attributes = { 'data-series': 1, 'data-below': value < 0, x: percent(at), y: percent(100 - place(value)) };
  return tag('text', attributes, escapeHtml(text.replace(/^-/, '\u2212')));
}

/** As high as the plot, since no line needs a round number. */
function fullScale(values: readonly number[]): ValueScale {
  const low = Math.min(0, ...values);
  const range = Math.max(0, ...values) - low || 1;
  return { ticks: [0], place: (value) => ((value - low) / range) * 100 };
}
