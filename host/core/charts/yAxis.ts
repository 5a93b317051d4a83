import { escapeHtml } from '../escapeHtml';
import { percent, tag } from './markup';
import type { Unit } from './readAmounts';
import { tickTexts, type ValueScale } from './valueScale';

/** The lines across a plot, and how many letters wide the numbers beside it are. */
export interface YAxis {
  readonly y: string;
  readonly letters: number;
}

export function yAxis({ ticks, place }: ValueScale, unit: Unit): YAxis {
  const texts = tickTexts(ticks, unit);
  const lines = ticks.map((tick, index) => line(tick, place(tick), texts[index] ?? ''));
  // The topmost number may be longer: nothing reaches up to it.
  const letters = Math.max(...texts.slice(0, -1).map((text) => text.length));
  return { y: tag('div', { class: 'orvu-chart-y' }, lines.join('')), letters };
}

/** Just the line that bars stand on. */
export function baseLine({ place }: ValueScale): YAxis {
  return { y: tag('div', { class: 'orvu-chart-y' }, line(0, place(0), '')), letters: 0 };
}

function line(tick: number, place: number, text: string): string {
  return tag('span', { 'data-zero': tick === 0, style: `--at: ${percent(place)}` }, escapeHtml(text));
}
