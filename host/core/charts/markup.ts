import { escapeHtml } from '../escapeHtml';

/** Markup of charts: it says where things lie, in percent of their plot. How they look is the style sheet's matter. */

export function percent(value: number): string {
  return `${Math.round(value * 100) / 100}%`;
}

export type Attributes = Readonly<Record<string, string | number | boolean | null | undefined>>;

/** An element with escaped attributes. `true` is one without a value, and what is false or missing is left out. */
export function tag(name: string, attributes: Attributes, content = ''): string {
  const written = Object.entries(attributes).map(([key, value]) => {
    if (value === undefined || value === null || value === false) return '';
    return value === true ? ` ${key}` : ` ${key}="${escapeHtml(String(value))}"`;
  });
  return `<${name}${written.join('')}>${content}</${name}>`;
}

/** What ties a mark to its series, counted from 0 here. There are eight paints. */
export function seriesAttributes(series: number): Attributes {
  return { 'data-series': series + 1, 'data-paint': (series % 8) + 1 };
}

/** A plot between its axes. Screen readers get the table instead. */
export function frame(
  axes: { readonly x: string; readonly y: string; readonly letters: number },
  drawing: string,
): string {
  const svg = tag('svg', { width: '100%', height: '100%' }, drawing);
  const plot = tag('div', { class: 'orvu-chart-plot' }, svg);
  const attributes = {
    class: 'orvu-chart-frame',
    dir: 'ltr',
    'aria-hidden': 'true',
    style: `--letters: ${axes.letters}`,
  };
  return tag('div', attributes, axes.y + axes.x + plot);
}
