import { sha256Hex } from '../contentHash';
import { escapeHtml } from '../escapeHtml';
import type { Vault } from '../vault';
import { barPlot } from './barPlot';
import { ChartProblem, type ChartSource, type ChartType, isRound, readChartSource } from './chartSource';
import { type ChartTable, chartTable } from './chartTable';
import { linePlot } from './linePlot';
import { seriesAttributes, tag } from './markup';
import { roundPlot } from './roundPlot';

const plots: Readonly<Record<ChartType, (table: ChartTable) => string>> = {
  bar: barPlot,
  line: (table) => linePlot(table, false),
  area: (table) => linePlot(table, true),
  pie: (table) => roundPlot(table, false),
  donut: (table) => roundPlot(table, true),
};

/**
 * The chart that a source describes, as an `orvu-chart` element with its data. A file it names lies beside the note; for
 * a base, which has no note, `notePath` is "". What can't be drawn comes back with a sentence that says what to change.
 */
export function chartHtml(vault: Vault, source: string, notePath: string): string {
  try {
    const read = readChartSource(vault, source, notePath);
    return chart(read, chartTable(read), sha256Hex(new TextEncoder().encode(`${notePath}\0${source}`)).slice(0, 8));
  } catch (error) {
    return failedChart(reasonOf(error), source);
  }
}

function chart({ type, title }: ChartSource, table: ChartTable, hash: string): string {
  const id = `orvu-chart-${hash}`;
  const attributes = {
    class: 'orvu-chart',
    'data-kind': type,
    role: 'img',
    'aria-label': `${title || `${table.series.join(', ')} by ${table.x}`} (${type} chart)`,
    'aria-describedby': id,
  };
  return tag(
    'orvu-chart',
    attributes,
    [
      title && tag('p', { class: 'orvu-chart-title' }, escapeHtml(title)),
      plots[type](table),
      legend(type, table),
      table.leftOut && tag('p', { class: 'orvu-chart-note' }, escapeHtml(table.leftOut)),
      data(table, id),
    ].join(''),
  );
}

function legend(type: ChartType, table: ChartTable): string {
  const items = isRound(type) ? shares(table) : table.series.map((name) => tag('span', {}, escapeHtml(name)));
  return tag(
    'ul',
    { class: 'orvu-chart-legend' },
    items.map((item, index) => tag('li', seriesAttributes(index), item)).join(''),
  );
}

/** The name of each slice and its part of the whole. */
function shares({ rows }: ChartTable): readonly string[] {
  const sizes = rows.map(({ values: [value] }) => value ?? 0);
  const whole = sizes.reduce((sum, size) => sum + size, 0);
  return rows.map(({ label }, index) => {
    const share = ((sizes[index] ?? 0) / whole) * 100;
    const text = share > 0 && share < 0.5 ? '<1' : share > 99.5 && share < 100 ? '>99' : Math.round(share);
    return `${tag('span', {}, escapeHtml(label))}<b>${escapeHtml(`${text}%`)}</b>`;
  });
}

/** The numbers as they are written: for screen readers, and for whoever wants to copy them. */
function data({ x, series, rows }: ChartTable, id: string): string {
  const cells = (name: string, texts: readonly string[]) =>
    texts.map((text) => tag(name, {}, escapeHtml(text))).join('');
  const head = tag('tr', {}, cells('th', [x, ...series]));
  const body = rows.map(({ label, texts }) =>
    tag('tr', {}, tag('th', { scope: 'row' }, escapeHtml(label)) + cells('td', texts)),
  );
  const table = tag('table', {}, tag('thead', {}, head) + tag('tbody', {}, body.join('')));
  return tag('details', { class: 'orvu-chart-data', id }, `<summary>Data</summary>${table}`);
}

/** What the vault says of a file is told as well. Anything else is a fault of ours and must be seen as one. */
function reasonOf(error: unknown): string {
  if (error instanceof ChartProblem) return error.message;
  const [, reason] = /^ORVU_[A-Z_]+: (.*)/s.exec(error instanceof Error ? error.message : '') ?? [];
  if (!reason) throw error;
  return `${reason.charAt(0).toUpperCase()}${reason.slice(1)}.`;
}

function failedChart(reason: string, source: string): string {
  const parts = tag('p', {}, escapeHtml(reason)) + tag('pre', {}, escapeHtml(source));
  return tag('div', { class: 'orvu-chart orvu-chart-failed' }, parts);
}
