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

/**
 * Text can't be measured here. These are the least widths of plots in pixels, where letters have their usual size: in a
 * card or with large type, in a note on a phone, on a tablet. The style sheet knows them by name.
 */
const plots = { small: 185, phone: 290, tablet: 520 };
const letter = 6.2;
const digit = 6.8;
const gap = 5;

function widthOf(text: string): number {
  const letters = text.replace(/\d/g, '').length;
  return letters * letter + (text.length - letters) * digit;
}

/** Every row takes the same room: bars, and lines over names. */
export function evenAxis(table: ChartTable): XAxis {
  const count = table.rows.length;
  const places = table.rows.map((_, index) => ((index + 0.5) / count) * 100);
  const { texts, isOrdered } = labelsOf(table);
  const isFull = isOrdered || plots.phone / count < 14;
  const html = isFull ? marks(texts.map((text, index) => ({ text, place: places[index] ?? 0 }))) : names(texts);
  return { places, html };
}

/** Rows lie as far apart as their times or numbers do. They come in order. */
export function scaledAxis(table: ChartTable): XAxis {
  const { rows, axisKind } = table;
  const [from = 0, to = 1] = [rows[0]?.at, rows.at(-1)?.at];
  // Room for half a label at the end.
  const placeOf = (at: number) => 2 + ((at - from) / (to - from)) * 94;
  const places = rows.map(({ at }) => placeOf(at));
  const own = labelsOf(table).texts.map((text, index) => ({ text, place: places[index] ?? 0 }));
  if (labelsFit(own, plots.phone)) return { places, html: marks(own) };
  const ticks = axisKind === 'time' ? timeLabels(from, to) : numberLabels(from, to);
  return { places, html: marks(ticks.map(({ text, at }) => ({ text, place: placeOf(at) }))) };
}

/** Names wrap; where they are many they stand upright, unless a tablet has room for them. */
function names(texts: readonly string[]): string {
  const longestWord = Math.max(...texts.flatMap((text) => text.split(/[\s-]/)).map(widthOf));
  const [isTurned, isTurnedOnTablets] = [plots.phone, plots.tablet].map((plot) => {
    const labelWidth = plot / texts.length;
    return longestWord + gap / 2 > labelWidth && labelWidth < 48;
  });
  const attributes = {
    class: 'orvu-chart-x',
    'data-turned': isTurned && (isTurnedOnTablets ? 'always' : 'phone'),
    style: `--n: ${texts.length}`,
  };
  return tag('div', attributes, texts.map((text) => tag('span', {}, escapeHtml(text))).join(''));
}

interface Mark {
  readonly text: string;
  readonly place: number;
}

/** Labels in one line. Each width of plot shows every second, third … as it has room. */
function marks(all: readonly Mark[]): string {
  const steps = Object.entries(plots).map(([name, width]) => {
    let step = 1;
    while (
      step < all.length &&
      !labelsFit(
        all.filter((_, index) => index % step === 0),
        width,
      )
    )
      step += 1;
    return { name, step };
  });
  const spans = all.map(({ text, place }, index) => {
    const shown = steps.filter(({ step }) => index % step === 0).map(({ name }) => name);
    const attributes = { 'data-in': shown.length < steps.length && shown.join(' '), style: `--at: ${percent(place)}` };
    return shown.length > 0 ? tag('span', attributes, escapeHtml(text)) : '';
  });
  return tag('div', { class: 'orvu-chart-x mod-marks' }, spans.join(''));
}

function labelsFit(neighbours: readonly Mark[], plot: number): boolean {
  return neighbours.every(({ text, place }, index) => {
    const before = neighbours[index - 1];
    return !before || ((place - before.place) / 100) * plot >= (widthOf(text) + widthOf(before.text)) / 2 + gap;
  });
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

const calendarNames = new RegExp(
  '^(?:(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day' +
    '|January|February|March|April|May|June|July|August|September|October|November|December)$',
);

/** The rows as an axis names them. Where they have an order, a few tell enough of the others. */
function labelsOf({ rows, axisKind }: ChartTable): { readonly texts: readonly string[]; readonly isOrdered: boolean } {
  const labels = rows.map(({ label }) => label);
  if (axisKind === 'time') {
    const detail = detailOf(labels.reduce((longest, label) => (label.length > longest.length ? label : longest), ''));
    const hasYears = new Set(labels.map((label) => label.slice(0, 4))).size > 1;
    return { texts: rows.map(({ at }) => timeText(at, detail, hasYears)), isOrdered: true };
  }
  if (!labels.every((label) => calendarNames.test(label))) return { texts: labels, isOrdered: axisKind === 'number' };
  const isShort = labels.every((label) => widthOf(label) + gap <= plots.phone / labels.length);
  return { texts: isShort ? labels : labels.map((label) => label.slice(0, 3)), isOrdered: true };
}
