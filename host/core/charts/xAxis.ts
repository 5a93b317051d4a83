import { escapeHtml } from '../escapeHtml';
import type { ChartTable } from './chartTable';
import { percent, tag } from './markup';
import { noUnit } from './readAmounts';
import { detailOf, timeText, timeTicks } from './timeScale';
import { tickTexts, valueScale } from './valueScale';

/** What stands below a plot, and where the rows lie in it, in percent from the left. */
export interface XAxis {
  readonly places: readonly number[];
  readonly html: string;
}

/** Text can't be measured here. These hold for plots on a phone and on a tablet, in pixels. */
const plots = { narrow: 290, wide: 520 };
const letter = 6.2;
const gap = 8;
const widthOf = (text: string) => text.length * letter;

/** Every row takes the same room: bars, and lines over names. */
export function evenAxis(table: ChartTable): XAxis {
  const count = table.rows.length;
  const places = table.rows.map((_, index) => ((index + 0.5) / count) * 100);
  const { texts, isOrdered } = labelsOf(table);
  const [narrow, wide] = [plots.narrow, plots.wide].map((width) => layout(texts, isOrdered, width / count));
  if (!narrow || !wide || narrow.every === 1) {
    const turned = narrow?.isTurned ? (wide?.isTurned ? 'always' : 'narrow') : null;
    const labels = texts.map((text) => tag('span', {}, escapeHtml(text)));
    return {
      places,
      html: tag('div', { class: 'orvu-chart-x', 'data-turned': turned, style: `--n: ${count}` }, labels.join('')),
    };
  }
  const marks = texts.flatMap((text, index) => {
    const [isNarrow, isWide] = [narrow, wide].map(({ every }) => index % every === 0);
    if (!isNarrow && !isWide) return [];
    return { text, place: places[index] ?? 0, only: isNarrow && isWide ? null : isWide ? 'wide' : 'narrow' };
  });
  return { places, html: marksHtml(marks) };
}

/** Rows lie as far apart as their times or numbers do. They come in order. */
export function scaledAxis(table: ChartTable): XAxis {
  const { rows, along } = table;
  const [from = 0, to = 1] = [rows[0]?.at, rows.at(-1)?.at];
  // Room for half a label at the end.
  const placeOf = (at: number) => 2 + ((at - from) / (to - from)) * 94;
  const places = rows.map(({ at }) => placeOf(at));
  const own = labelsOf(table).texts.map((text, index) => ({ text, place: places[index] ?? 0 }));
  const haveRoom = own.every(({ text, place }, index) => {
    const before = own[index - 1];
    const room = ((place - (before?.place ?? Number.NEGATIVE_INFINITY)) / 100) * plots.narrow;
    return room >= (widthOf(text) + widthOf(before?.text ?? '')) / 2 + gap;
  });
  if (haveRoom) return { places, html: marksHtml(own) };
  const ticks = along === 'time' ? timeLabels(from, to) : numberLabels(from, to);
  return { places, html: marksHtml(ticks.map(({ text, at }) => ({ text, place: placeOf(at) }))) };
}

interface Mark {
  readonly text: string;
  readonly place: number;
  /** Shown in plots of this width only. */
  readonly only?: string | null;
}

function marksHtml(marks: readonly Mark[]): string {
  const spans = marks.map(({ text, place, only }) =>
    tag('span', { 'data-only': only, style: `--at: ${percent(place)}` }, escapeHtml(text)),
  );
  return tag('div', { class: 'orvu-chart-x mod-marks' }, spans.join(''));
}

interface Label {
  readonly text: string;
  readonly at: number;
}

function timeLabels(from: number, to: number): readonly Label[] {
  const { times, detail } = timeTicks(from, to);
  const hasYears = new Date(from).getUTCFullYear() !== new Date(to).getUTCFullYear();
  return times.map((at) => ({ at, text: timeText(at, detail, hasYears) }));
}

function numberLabels(from: number, to: number): readonly Label[] {
  const ticks = valueScale([from, to], false).ticks.filter((tick) => tick >= from && tick <= to);
  return tickTexts(ticks, noUnit).map((text, index) => ({ text, at: ticks[index] ?? 0 }));
}

const calendarNames =
  /^(?:(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|January|February|March|April|May|June|July|August|September|October|November|December)$/;

/** The names of the rows as an axis shows them. Those with an order can be told from their neighbours when some are left out. */
function labelsOf({ rows, along }: ChartTable): { readonly texts: readonly string[]; readonly isOrdered: boolean } {
  const labels = rows.map(({ label }) => label);
  if (along === 'time') {
    const detail = detailOf(labels.reduce((longest, label) => (label.length > longest.length ? label : longest), ''));
    const hasYears = new Set(labels.map((label) => label.slice(0, 4))).size > 1;
    return { texts: rows.map(({ at }) => timeText(at, detail, hasYears)), isOrdered: true };
  }
  if (!labels.every((label) => calendarNames.test(label))) return { texts: labels, isOrdered: along === 'number' };
  const hasRoom = labels.every((label) => widthOf(label) + gap <= plots.narrow / rows.length);
  return { texts: hasRoom ? labels : labels.map((label) => label.slice(0, 3)), isOrdered: true };
}

interface Layout {
  /** Every how manyth label is shown. */
  readonly every: number;
  readonly isTurned: boolean;
}

/** Names wrap, stand upright where they are many, and are left out only where even that has no room. */
function layout(texts: readonly string[], isOrdered: boolean, slot: number): Layout {
  const longest = Math.max(...texts.map(widthOf));
  const longestWord = Math.max(...texts.flatMap((text) => text.split(/[\s-]/)).map(widthOf));
  const wraps = !isOrdered && (longestWord + gap / 2 <= slot || slot >= 48);
  if (wraps || longest + gap / 2 <= slot) return { every: 1, isTurned: false };
  if (!isOrdered && slot >= 14) return { every: 1, isTurned: true };
  return { every: Math.ceil((longest + gap) / slot), isTurned: false };
}
