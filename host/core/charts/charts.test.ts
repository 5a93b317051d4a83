/*
 * Drives the chart code mostly from outside: a source goes through `chartHtml` of one connected
 * page, and the HTML that comes back is searched for table cells, dots or messages. The readers of
 * amounts, axes and times are called directly. All tests share one store in memory, and `drawFile`
 * overwrites the same file in it, so a file's text holds just until the next call.
 */
import { expect, test } from 'vitest';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';
import { readAmounts } from './readAmounts';
import { readTime, timeText, timeTicks } from './timeScale';
import { tickTexts, valueScale } from './valueScale';

const files = memoryFiles();
const page = createHost(files).connect(null, () => {});

/**
 * The default note lies in `Home`, the folder that `drawFile` writes to, so a source can name
 * `data.csv` without its folder.
 */
function draw(source: string, notePath = 'Home/a.md'): string {
  return String(page.call('chartHtml', [source, notePath]));
}

/**
 * `settings` must not hold a `source` of its own, as one is added below it.
 */
function drawFile(text: string, settings = 'type: line'): string {
  files.write('Home/data.csv', new TextEncoder().encode(text));
  return draw(`${settings}\nsource: { file: data.csv }`);
}

/** The texts of the chart's table, row by row. */
function tableOf(html: string): string[][] {
  // Row 0 is the head of the table, which is why some callers slice it off. Texts stay escaped as
  // they are in the HTML.
  const rows = html.match(/<tr>.*?<\/tr>/gs) ?? [];
  return rows.map((row) => Array.from(row.matchAll(/<t[hd][^>]*>(.*?)<\/t[hd]>/gs), ([, text = '']) => text));
}

// The texts of a case are read together, because the decimal mark is settled for a whole column:
// “1.420” is 1420 beside “1.420,5”, while “3.250” stays 3.25 beside “3.500”. Units that differ,
// like kg and g, leave the column without one.
test.each([
  [['1', '-2.5', '', 'none', '1e3'], [1, -2.5, null, null, 1000], ''],
  [['1,420', '1,420.5', '12'], [1420, 1420.5, 12], ''],
  [['1.420', '1.420,5', '0,9'], [1420, 1420.5, 0.9], ''],
  [['1 420', "1'420", '1\u202f420'], [1420, 1420, 1420], ''],
  [['€5', '-€1,200', '€ 3'], [5, -1200, 3], '€'],
  [['1.512 €', '300 €'], [1512, 300], ' €'],
  [['€ 1.250', '€ 300'], [1250, 300], '€'],
  [['1.250 kg', '3 kg'], [1.25, 3], ' kg'],
  [['1,859 €', '1,749 €'], [1.859, 1.749], ' €'],
  [['3.250', '3.500', '4'], [3.25, 3.5, 4], ''],
  [['81.4 kg', '80 kg', '\u22123 kg'], [81.4, 80, -3], ' kg'],
  [['61%', '7%'], [61, 7], '%'],
  [['5 kg', '5 g'], [5, 5], ''],
  [['2026-03-28', '12:30', '=B2-C2', '5 of 10', '1e999', 'Bed 5'], Array(6).fill(null), ''],
])('%j are read as %j', (texts, values, unit) => {
  const read = readAmounts(texts);
  expect(read.values).toEqual(values);
  // `readAmounts` turns a leading space of the unit into one that doesn't break; here it becomes a
  // plain space again to match the cases.
  expect(read.unit.before + read.unit.after.replace('\u00a0', ' ')).toBe(unit);
});

test.each([
  [[40, 1420], true, '0 500 1000 1500'],
  [[18, 58], false, '0 20 40 60'],
  [[79.1, 81.4], false, '79 80 81 82'],
  [[-380, 410], true, '\u2212400 \u2212200 0 200 400 600'],
  [[120_000, 900_000], true, '0 250k 500k 750k 1M'],
  [[0.1, 0.3], true, '0 0.1 0.2 0.3'],
  [[0, 0], true, '0 0.5 1'],
  [[5, 5], false, '0 2 4 6'],
  [[1e-7, 5e-7], false, '0 2e-7 4e-7 6e-7'],
  [[-1e300, 1e300], true, '\u22121e300 \u22125e299 0 5e299 1e300'],
  [[1e15, 1e15 + 1], false, '0 2.5e14 5e14 7.5e14 1e15 1.25e15'],
  [[], true, '0 0.5 1'],
])('an axis for %j shows round numbers', (values, fromZero, ticks) => {
  const scale = valueScale(values, fromZero);
  expect(tickTexts(scale.ticks, { before: '', after: '' }).join(' ')).toBe(ticks);
  // Places are percent of the axis, so no value may lie outside 0 to 100, even where all are equal
  // or 2e300 apart.
  for (const value of values) expect(scale.place(value)).toBeGreaterThanOrEqual(0);
  for (const value of values) expect(scale.place(value)).toBeLessThanOrEqual(100);
});

// The step is the smallest of which five cover the span. From 28 March to 25 April are 28 days,
// too many for five steps of 2 days, so weeks are taken; they count from Mondays, which makes 30
// March the first tick.
test.each([
  ['2026-03-28T08:00', '2026-03-28T12:00', '08:00 09:00 10:00 11:00 12:00'],
  ['2026-03-28T20:00', '2026-03-29T20:00', '29 Mar 06:00 12:00 18:00'],
  ['2026-03-28', '2026-04-25', '30 Mar 6 Apr 13 Apr 20 Apr'],
  ['2026-01-20', '2026-09-28', 'Mar May Jul Sep'],
  ['2024-11-03', '2026-02-01', 'Jan ’25 Jul ’25 Jan ’26'],
  ['1987-05', '2026-01', '1990 2000 2010 2020'],
])('between %s and %s an axis shows %s', (from, to, texts) => {
  const [start = 0, end = 0] = [readTime(from) ?? 0, readTime(to) ?? 0];
  const { times, detail } = timeTicks(start, end);
  // The first four characters are the year. Where they differ, months carry theirs, as in “Jan
  // ’25”.
  expect(times.map((time) => timeText(time, detail, from.slice(0, 4) !== to.slice(0, 4))).join(' ')).toBe(texts);
});

/**
 * As plain numbers, 7.0 would lose its last zero and 012 its first. Bed 2 has no depth, which must
 * give an empty cell.
 */
const values = 'source:\n  values:\n    - { bed: Bed 1, pH: 7.0, depth: 012 }\n    - { bed: Bed 2, pH: 6.4 }\n';

// Every way in must end in the same table. The file with quotes also has a column of words, left
// out without a message because no `y` names it, a blank line that is skipped, and a last row that
// is two cells short.
test.each([
  ['as written', draw(`type: bar\n${values}x: bed\ny: [pH, depth]`)],
  ['without y, all columns with numbers', draw(`type: line\n${values}x: bed`)],
  [
    'as a base hands them over',
    draw(
      JSON.stringify({
        type: 'bar',
        source: {
          values: [
            { bed: 'Bed 1', pH: '7.0', depth: '012' },
            { bed: 'Bed 2', pH: 6.4 },
          ],
        },
        x: 'bed',
        y: ['pH', 'depth'],
      }),
      '',
    ),
  ],
  ['from a file with quotes', drawFile('bed,pH,depth,why\r\n"Bed 1","7.0",012,"so, ""there"""\r\n\r\nBed 2,6.4\r\n')],
  ['from a file with semicolons', drawFile('\uFEFFbed;pH;depth\nBed 1;7.0;012\nBed 2;6.4;')],
])('values are listed %s', (_, html) => {
  expect(tableOf(html)).toEqual([
    ['bed', 'pH', 'depth'],
    ['Bed 1', '7.0', '012'],
    ['Bed 2', '6.4', ''],
  ]);
});

test('lines run along time, whatever the order of the rows', () => {
  const html = drawFile('day,km\n2026-03-09,3\n2026-03-01,1\n2026-03-02,2');
  expect(
    tableOf(html)
      .slice(1)
      .map(([day]) => day),
  ).toEqual(['2026-03-01', '2026-03-02', '2026-03-09']);
  const places = Array.from(html.matchAll(/cx="([\d.]+)%"/g), ([, place]) => Number(place));
  // From 1 to 2 March is one day, from 2 to 9 March are seven, so the second gap is seven times
  // the first. Places are rounded to two decimals, so the two can't be compared exactly.
  expect((places[2] ?? 0) - (places[1] ?? 0)).toBeCloseTo(7 * ((places[1] ?? 0) - (places[0] ?? 0)), 1);
});

// Reasons are compared as HTML, hence `&#39;` for an apostrophe. The last source would unfold to
// 20 × 20 × 20 = 8000 entries through its aliases and has to end in a message as well.
test.each([
  ['type: column', 'one of bar, line, area, pie, donut'],
  ['type: bar', '“source” needs “values”'],
  ['type: bar\nsource: { values: [] }', 'no rows'],
  ['type: bar\nsource:\n  values:\n    - { a: 1', 'Line 4 can&#39;t be read'],
  ['just words', 'begins with a line such as'],
  [`type: bar\n${values}y: [Ph]`, 'no column “Ph”. The columns are “bed”, “pH”, “depth”.'],
  [`type: bar\n${values}x: pH\ny: bed`, '“bed” holds no numbers'],
  [`type: pie\n${values}x: bed\ny: [pH, depth]`, 'shows one column'],
  ['type: pie\nsource: { values: [{ a: b, n: -1 }] }', 'below zero'],
  ['type: bar\nsource: { file: none.csv }', 'no file “none.csv”'],
  ['type: bar\nsource: { file: ../../secret.csv }', 'No file of this vault'],
  [`type: bar\nsource: ${'['.repeat(50_000)}`, 'too deeply'],
  [`a: &a [${'x,'.repeat(20)}]\nb: &b [${'*a,'.repeat(20)}]\nc: [${'*b,'.repeat(20)}]`, 'can&#39;t be read'],
])('what is wrong with %.60j is said above the source', (source, reason) => {
  const html = draw(source);
  expect(html).toMatch(/^<div class="orvu-chart orvu-chart-failed"><p>/);
  // Just the first paragraph counts, since the source shown below it could hold the same words.
  expect(html.slice(0, html.indexOf('</p>'))).toContain(reason);
  expect(html).toContain('<pre>');
});

test('nothing in a source is markup, and no name means more than it says', () => {
  const attack = '"><img src=x onerror=x()>';
  // The second value must still be read as a number: a column of words would give a message
  // instead of a chart.
  const row = { [attack]: attack, constructor: '5 k"><img src=x>' };
  for (const type of ['bar', 'line', 'area', 'pie', 'donut']) {
    const source = JSON.stringify({
      type,
      title: attack,
      source: { values: [row, row] },
      x: attack,
      y: ['constructor'],
    });
    expect(draw(source)).not.toContain('<img');
    expect(draw(source)).toContain('<orvu-chart');
  }
  expect(draw(`type: ${attack}`)).not.toContain('<img');
  // Written as YAML, because `__proto__: 7` in an object literal of JavaScript would add no key.
  const html = draw('type: bar\nsource: { values: [{ a: b, __proto__: 7 }] }\nx: a\ny: [__proto__]');
  expect(tableOf(html)).toEqual([
    ['a', '__proto__'],
    ['b', '7'],
  ]);
  // Every plain object inherits `toString`, but no row holds it, so it must not pass for a column.
  expect(draw('type: bar\nsource: { values: [{ a: b, n: 7 }] }\nx: a\ny: [toString]')).toContain(
    'no column “toString”',
  );
});

test('of a hundred thousand rows the shape stays', () => {
  const rows = Array.from({ length: 100_000 }, (_, index) => `${index},${index === 54_321 ? 999 : index % 7}`);
  const html = drawFile(`n,level\n${rows.join('\n')}`);
  expect(tableOf(html)).toContainEqual(['54321', '999']);
  // One line and 400 points make 200 stretches of 500 rows. Each keeps its lowest and highest row,
  // and the first and last row of all stay too: at most 402, and the head.
  expect(tableOf(html).length).toBeLessThan(500);
  expect(html).toContain('highs and lows of 100,000 rows');
  expect(drawFile(`n,level\n${rows.join('\n')}`, 'type: bar')).toContain('The first 120 of 100,000 rows are shown');

  const shares = tableOf(drawFile(`n,level\n${rows.slice(0, 40).join('\n')}`, 'type: pie')).slice(1);
  // The 11 largest shares stay, and the other 40 − 11 = 29 become one.
  expect(shares.length).toBe(12);
  expect(shares.at(-1)?.[0]).toBe('29 others');
  // Nothing is lost by joining: five full runs of 0 to 6 make 105, and the last five rows add 0 +
  // 1 + 2 + 3 + 4 = 10.
  expect(shares.reduce((sum, [, share]) => sum + Number(share), 0)).toBe(115);
});
