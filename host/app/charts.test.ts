import '../../src/design/tokens.css';
import '../../src/design/sheets/design-components.css';
import { afterEach, expect, test } from 'vitest';
import { cleanHtml } from '../../src/shared/html/cleanHtml';
import { showHtml } from '../../src/shared/html/HtmlContent';
import { parsedHtml } from '../../tests/support/parsedHtml';
import { chartHtml } from '../core/charts/chartHtml';
import { memoryFiles } from '../core/memoryFiles';
import { Vault } from '../core/vault';

const vault = new Vault(memoryFiles());

/** Draws a chart as notes do. */
function draw(settings: object, values: readonly object[], width = 334): HTMLElement {
  const html = chartHtml(vault, JSON.stringify({ ...settings, source: { values } }), '');
  const clean = cleanHtml(html);
  expect(clean).toBe(parsedHtml(html));
  const place = document.body.appendChild(document.createElement('div'));
  place.style.width = `${width}px`;
  showHtml(place, clean);
  return place;
}

afterEach(() => {
  document.body.innerHTML = '';
});

const harvest = ['Beans', 'Beetroot', 'Garlic', 'Leeks', 'Sorrel'].map((crop, index) => ({
  crop,
  June: [7, 3, 9, 1, 4][index],
  July: [2, 8, null, 6, 5][index],
}));

test.each([
  ['bar', 9, ['June', 'July']],
  ['line', 9, ['June', 'July']],
  ['area', 9, ['June', 'July']],
  ['pie', 5, harvest.map(({ crop }) => crop)],
  ['donut', 5, harvest.map(({ crop }) => crop)],
])('each mark of a %s chart leads to its number', (type, count, legend) => {
  const isRound = type === 'pie' || type === 'donut';
  const chart = draw({ type, x: 'crop', y: isRound ? ['June'] : ['June', 'July'] }, harvest);
  const rows = chart.querySelectorAll('.orvu-chart-data tbody tr');
  const marks = Array.from(chart.querySelectorAll<SVGElement>('.orvu-chart-plot [data-i]'), (mark) => {
    const { i, series, paint } = mark.dataset;
    const cell = rows[Number(i)]?.children[isRound ? 1 : Number(series)];
    return { series: Number(series), paint, value: Number(cell?.textContent), box: mark.getBoundingClientRect() };
  });
  expect(marks.length).toBe(count);
  expect(marks.map(({ series }) => series)).toEqual(marks.map(({ series }) => series).toSorted((a, b) => a - b));
  const items = chart.querySelectorAll<HTMLElement>('.orvu-chart-legend li');
  expect(Array.from(items, (item) => item.querySelector('span')?.textContent)).toEqual(legend);
  for (const { series, paint } of marks)
    expect(items[series - 1]?.dataset).toMatchObject({ series: `${series}`, paint });
  if (isRound) return;
  const byHeight = marks.toSorted((a, b) => a.box.top - b.box.top).map(({ value }) => value);
  expect(byHeight).toEqual(marks.map(({ value }) => value).toSorted((a, b) => b - a));
});

const months = ['January', 'February', 'March', 'April', 'May', 'June', 'July', 'August', 'September', 'October'];
const labels = {
  months,
  'long names': ['Opening hours and holidays', 'How to get here', 'Dampfschifffahrtsgesellschaft', 'Dogs', 'Locks'],
  'many names': Array.from({ length: 18 }, (_, index) => `Crop that is called ${index}`),
  'more names than have room': Array.from({ length: 70 }, (_, index) => `Visitor ${index}`),
  years: Array.from({ length: 24 }, (_, index) => `${2001 + index}`),
  days: Array.from({ length: 28 }, (_, index) => `2026-02-${String(index + 1).padStart(2, '0')}`),
  'days far apart': ['2025-12-30', '2025-12-31', '2026-04-02', '2026-08-20'],
  minutes: ['2026-03-28T08:00', '2026-03-28T08:05', '2026-03-28T11:40', '2026-03-29T01:00'],
};

test.each(Object.entries(labels))('the texts around a plot keep apart: %s', (_, names) => {
  const values = names.map((name, index) => ({ name, a: 15_000 * (index % 9) - 20_000 }));
  for (const width of [210, 280, 334, 600, 900]) {
    for (const type of ['bar', 'line']) {
      const boxes = textBoxes(draw({ type, x: 'name', y: ['a'] }, values, width).querySelector('.orvu-chart-frame'));
      const meeting = boxes.filter((box, index) => boxes.slice(index + 1).some((other) => meet(box, other)));
      expect(meeting, `${type}, ${width} px`).toEqual([]);
      expect(boxes.length).toBeGreaterThan(5);
    }
  }
});

interface TextBox {
  readonly text: string;
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;
}

/** Where texts are seen: what is cut off doesn't count. */
function textBoxes(frame: Element | null): readonly TextBox[] {
  const spans = Array.from(frame?.querySelectorAll('span, text') ?? []).filter(
    (span) => span.textContent && span.checkVisibility({ visibilityProperty: true }),
  );
  return spans.flatMap((span) => {
    const range = document.createRange();
    range.selectNodeContents(span);
    const [inner, outer] = [range.getBoundingClientRect(), span.getBoundingClientRect()];
    const box = {
      text: span.textContent,
      left: Math.max(inner.left, outer.left),
      right: Math.min(inner.right, outer.right),
      top: Math.max(inner.top, outer.top),
      bottom: Math.min(inner.bottom, outer.bottom),
    };
    return box.right > box.left ? [box] : [];
  });
}

function meet(a: TextBox, b: TextBox): boolean {
  return a.left < b.right - 1 && b.left < a.right - 1 && a.top < b.bottom - 1 && b.top < a.bottom - 1;
}
