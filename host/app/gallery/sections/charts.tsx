/*
 * Draws charts from sources as a note would hold them, by way of the host. `chart` turns names and
 * number functions into a source text, the host answers `chartHtml` with markup, and that passes
 * through `cleanHtml` before `HtmlContent` shows it. The host is made once, over files in memory,
 * when the module loads, and all sections share it. The numbers are fixed or computed from the
 * index, so the charts are the same each time.
 */
import { cleanHtml } from '../../../../src/shared/html/cleanHtml';
import { HtmlContent } from '../../../../src/shared/html/HtmlContent';
import { createHost } from '../../../core/createHost';
import { memoryFiles } from '../../../core/memoryFiles';
import type { GallerySection } from '../section';

/**
 * The arrow functions matter: the lists of sources are constants declared further down, and
 * reading them here directly would throw while the module loads.
 */
export const chartSections: readonly GallerySection[] = [
  { title: 'Bars', Samples: () => <Charts sources={bars} /> },
  { title: 'Lines', Samples: () => <Charts sources={lines} /> },
  { title: 'Areas', Samples: () => <Charts sources={areas} /> },
  { title: 'Shares of a whole', Samples: () => <Charts sources={shares} /> },
  { title: 'Charts with many names', Samples: () => <Charts sources={manyNames} /> },
  { title: 'Charts with odd numbers', Samples: () => <Charts sources={oddNumbers} /> },
  { title: 'Charts that can’t be drawn', Samples: () => <Charts sources={mistakes} /> },
];

const host = createHost(memoryFiles()).connect(null, () => {});

/**
 * The source is also the key, so no two sources in one list may be equal. The answer goes straight
 * into a string, so the call has to return its markup at once and not a promise.
 */
function Charts({ sources }: { readonly sources: readonly string[] }) {
  return (
    <div class="gallery-stack">
      {sources.map((source) => (
        <HtmlContent key={source} html={cleanHtml(`${host.call('chartHtml', [source, ''])}`)} />
      ))}
    </div>
  );
}

/** A source over rows, the first column being the names. `columns` gives each name its numbers. */
function chart(
  type: string,
  title: string,
  names: readonly string[],
  columns: Record<string, (index: number) => unknown>,
) {
  // `Who waters` becomes one row, `{ name: 'Me', days: 30 }`, with `days` as its only y column. A
  // column called `name` would overwrite the names. A number list shorter than the names gives
  // undefined, which `JSON.stringify` drops from the row.
  const values = names.map((name, index) => ({
    name,
    ...Object.fromEntries(Object.entries(columns).map(([column, number]) => [column, number(index)])),
  }));
  return JSON.stringify({ type, title, source: { values }, x: 'name', y: Object.keys(columns) });
}

const months = [
  ...['January', 'February', 'March', 'April', 'May', 'June'],
  ...['July', 'August', 'September', 'October', 'November', 'December'],
];
const crops = [
  ...['Beans', 'Pumpkins', 'Beetroot', 'Potatoes', 'Onions', 'Garlic', 'Leeks', 'Tomatoes from Halina'],
  ...['Sorrel', 'Courgettes', 'Black hollyhock', 'Strawberries', 'Radishes', 'Blue borage'],
];
/**
 * `Date.UTC` carries days past the end of January into later months, so the list runs from 4
 * January to 31 August 2026. UTC on both sides keeps the local time zone from shifting a date.
 */
const days = Array.from({ length: 240 }, (_, index) =>
  new Date(Date.UTC(2026, 0, 4 + index)).toISOString().slice(0, 10),
);

/** Numbers that look as if somebody had counted them, and are the same each time. */
const uneven = (index: number) => (index * 37 + 11) % 53;

/**
 * These cover several beds, two series side by side, and values on both sides of zero. `uneven`
 * gives 0 to 52, so `left` lies between -260 and 364: January gets 11 * 12 - 260 = -128.
 */
const bars = [
  chart('bar', 'pH by bed', ['Bed 1', 'Bed 2', 'Bed 3', 'Bed 4', 'Bed 5'], {
    pH: (index) => [6.8, 6.4, 5.9, 6.6, 7][index],
  }),
  chart('bar', 'Rain and sun', months.slice(0, 6), {
    rain: (index) => 40 + uneven(index),
    sun: (index) => 50 + index * 22,
  }),
  chart('bar', 'Left at the end of the month', months, { left: (index) => uneven(index) * 12 - 260 }),
  chart('bar', 'Warmer or colder than usual', months.slice(0, 5), {
    degrees: (index) => [1.2, -0.8, 0.5, 0, -0.3][index],
  }),
];

/**
 * Some values carry their unit as text, such as `3.1 °C` for the first day. The weighings lie 2,
 * 21 and 42 days apart, to show how uneven dates are spaced.
 */
const lines = [
  chart('line', 'Middle of the heap', ['1', '2', '3', '4', '5', '6', '7', '8'], {
    left: (index) => [18, 41, 58, 55, 46, 38, 31, 27][index],
    right: (index) => [14, 16, 19, 24, 31, 37, 42, 39][index],
  }),
  chart('line', 'At seven in the morning', days, {
    '°C': (index) => `${(12 - 10 * Math.cos((index + 10) / 58) + uneven(index) / 12).toFixed(1)} °C`,
  }),
  chart('line', 'Weighed now and then', ['2026-03-28', '2026-03-30', '2026-04-20', '2026-06-01'], {
    kg: (index) => `${[81.4, 81.1, 80.2, 79.1][index]} kg`,
  }),
  chart('line', 'Forgotten now and then', months, {
    // April, August and September get a text where the other months get a count.
    eggs: (index) => ([3, 7, 8].includes(index) ? '' : uneven(index)),
  }),
];

/**
 * Dividing by 1.9 makes the cosine take about twelve months for a full turn: heat falls from 1450
 * in January to 50 in July.
 */
const areas = [
  chart('area', 'Heat through the year', months, { Heat: (index) => 750 + Math.round(700 * Math.cos(index / 1.9)) }),
  chart('area', 'What the flat drinks', months, {
    Heat: (index) => 750 + Math.round(700 * Math.cos(index / 1.9)),
    Water: (index) => 380 + uneven(index) * 5,
  }),
];

/**
 * The visitors add up to 100, with a smallest share of 1. The last pie has a single share that
 * fills it.
 */
const shares = [
  chart('pie', 'A Saturday at the plot', ['Digging', 'Looking for the secateurs', 'Talking over the fence', 'Bench'], {
    hours: (index) => [1, 1.5, 2.5, 2][index],
  }),
  chart(
    'donut',
    'What visitors look for',
    ['Opening hours', 'How to get here', 'Are dogs allowed', 'I have found a key', 'Locks'],
    { people: (index) => [61, 17, 12, 9, 1][index] },
  ),
  chart('donut', 'Harvest', crops, { kg: (index) => 4 + uneven(index) }),
  chart('pie', 'Who waters', ['Me'], { days: () => 30 }),
];

/**
 * The cycling days are slice 56 to 87, which is all of March. With sixty visitors `uneven` starts
 * over after 53, so visitor 54 has the same minutes as visitor 1.
 */
const manyNames = [
  chart(
    'bar',
    'Why people write',
    ['Opening hours and holidays', 'How to get here by bus', 'Are dogs allowed inside', 'Locks'],
    { letters: (index) => 61 - index * 17 },
  ),
  chart('bar', 'Fourteen crops', crops, { kg: uneven }),
  chart('bar', 'Cycled each day', days.slice(56, 87), { km: (index) => `${uneven(index) / 4} km` }),
  chart(
    'bar',
    'More names than have room',
    Array.from({ length: 60 }, (_, index) => `Visitor ${index + 1}`),
    { minutes: uneven },
  ),
];

const oddNumbers = [
  chart('bar', 'Only one', ['Greenhouse'], { panes: () => 42 }),
  chart('bar', 'Nothing yet', ['Beans', 'Pumpkins'], { kg: () => 0 }),
  chart('line', 'Large', ['2021', '2022', '2023', '2024', '2025'], {
    // The fixed locale keeps the commas the same on each machine: the values run from `€120,000`
    // to `€880,000`.
    visitors: (index) => `€${(120_000 + index * 190_000).toLocaleString('en')}`,
  }),
  chart('line', 'Small', ['1', '2', '3'], { grams: (index) => [1e-7, 5e-7, 3e-7][index] }),
];

/**
 * Written by hand, since `chart` always adds a source and names columns that exist. The first has
 * no source, the second asks for `weight` where the rows have `kg`, and the third points to a
 * file.
 */
const mistakes = [
  'type: column\nx: crop\ny: [kg]',
  'type: bar\nsource:\n  values:\n    - { crop: Beans, kg: 4 }\nx: crop\ny: [weight]',
  'type: line\nsource:\n  file: Harvest.csv',
];
