import { expect, test } from 'vitest';
import type { BaseResult } from '../../../src/bridge/records/bases';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

const notes = {
  'Books/A.md':
    '---\nstatus: done\npages: 100\ndue: 2026-03-01T10:00\nby: "[[Ann|her]]"\ntags: [book/novel]\nread: true\nyear: "2026"\nmonth: "7"\nzip: "0042"\nrent: € 1.250\ncover: "[[a.png]]"\n---',
  'Books/B.md':
    '---\nstatus: todo\npages: 20\ndue: 2026-03-11\nphone: "0049 1"\nshelf mark: x-1\ntopics: [sea, sky]\ncover: "#fa0"\n---\n#book',
  'Books/old/C.md': '---\npages: 20\nedition: "1.1"\ntopics: [sea]\ncover: https://example.org/c.png\n---',
  'Bookshop/Ann.md': '---\ntown: <b>\n---\n[[B]]',
  'a.png': '',
  '.orvu/hidden.md': '',
};

function open() {
  const page = createHost(memoryFiles()).connect(null, () => {});
  for (const [path, text] of Object.entries(notes)) page.call('write', [path, text]);
  return page;
}

const page = open();

function evaluate(base: object, view = 0): BaseResult {
  return page.call('base', [`${JSON.stringify(base)}\n`, 'Bookshop/Ann.md', view]) as BaseResult;
}

const books = (view: object, rest = {}) => evaluate({ filters: 'file.inFolder("/Books/")', views: [view], ...rest });
const names = ({ views }: BaseResult) => views[0]?.rows.map(({ cells }) => cells[0]).join(' ');

test.each([
  ['true', 'A B C Ann a.png'],
  ['file.inFolder("Books")', 'A B C'],
  ['file.hasTag("#Book")', 'A B'],
  ['note.pages < 100', 'B C'],
  ['status != "done" && file.ext == "md"', 'B C Ann'],
  ['note.due == date("2026-03-01")', 'A'],
  ['note.due > date("2026-03-01")', 'B'],
  ['note.shelf mark == "x-1"', 'B'],
  ['note.phone.startsWith(0049)', 'B'],
  ['note.edition == "1.1"', 'C'],
  ['note.edition == "1.10"', ''],
  ['note.status.contains("ON")', 'A'],
  ['note.topics.contains("sky")', 'B'],
  ['["sky", "sea"].contains(note.topics)', 'B C'],
  ['note.read == false', 'B C Ann a.png'],
  ['note.by == "Ann" && note.by == "[[Bookshop/Ann]]"', 'A'],
  ['file.hasLink(this.file)', 'A'],
  ['file.backlinks.contains(this)', 'B'],
  ['note.pages - 10 > 50', 'A'],
  ['note.constructor || note["__proto__"] || toString', ''],
  [{ or: ['note.read', { not: ['file.ext == "md"', 'false'] }] }, 'A a.png'],
])('the filter %j keeps %s', (filters, kept) => {
  const result = evaluate({ views: [{ filters }] });
  expect(result.views[0]?.diagnostics).toEqual([]);
  expect(names(result)).toBe(kept);
});

test.each([
  ['1 + 2 * -pages % 7', -3],
  ['0.1 + 0.2', 0.3],
  ['(pages / 3).round(1)', 33.3],
  ['pages / 0', null],
  ['missing + 1', null],
  ['if(read, file.name.lower() + "!", 0)', 'a!'],
  ['"1.9" < "1.10"', true],
  ['month + pages + month', 114],
  ['zip + month', '00427'],
  ['rent + month', null],
  ['month + month + " of " + year', '14 of 2026'],
  ['(year + "-").lower() + month', '2026-7'],
  ['year + if(month, "-" + month, "")', '2026-7'],
  ['date("2026-03-11") - due', 10],
  ['due + month - "1"', '2026-03-07T10:00'],
  ['due + 31', '2026-04-01T10:00'],
  ['file.tags.length + this.town.length', 4],
  ['today() == now()', true],
  ['"Ka\u0308se" == "K\u00e4se"', true],
  ['by', { kind: 'link', target: 'Ann', resolved: 'Bookshop/Ann.md', display: 'her' }],
])('the formula %s gives %j', (f, value) => {
  expect(books({ order: ['formula.f'] }, { formulas: { f } }).views[0]?.rows[0]?.cells).toEqual([value]);
});

test.each([
  'pages >',
  '"open',
  'pages = 1',
  'file.constructor',
  'file.name.constructor("return 1")()',
  'status.toString()',
  'if(1)',
  'formula.none > 1',
  '('.repeat(500),
])('%s matches nothing, and says so', (source) => {
  for (const filters of [source, { not: [source] }]) {
    expect(books({ filters }).views[0]).toMatchObject({ total: 0, diagnostics: [{ code: 'base_expression' }] });
  }
});

test('formulas that name themselves stay empty, and the others work', () => {
  const chain = Array.from({ length: 40 }, (_, n) => [`f${n + 1}`, `formula.f${n} + formula.f${n}`]);
  const formulas = { a: 'formula.b', b: 'formula.a + 1', f0: '1', ...Object.fromEntries(chain) };
  const { diagnostics, views } = books({ order: ['formula.a', 'formula.f40'] }, { formulas });
  expect(diagnostics.map(({ code }) => code)).toEqual(['base_expression', 'base_expression']);
  expect(views[0]?.rows[0]?.cells).toEqual([null, 2 ** 40]);
});

test.each([
  ['lists', (before: string) => `[${before}, ${before}, ${before}, ${before}]`],
  ['texts', (before: string) => `${before} + ${before}`],
])("formulas that double each other's %s end, and say what is left out", (_, next) => {
  const formulas = Object.fromEntries(
    Array.from({ length: 1000 }, (_, n) => [`f${n}`, n === 0 ? '"word"' : next(`formula.f${n - 1}`)]),
  );
  const result = books({ order: Object.keys(formulas).map((name) => `formula.${name}`) }, { formulas });
  expect(JSON.stringify(result).length).toBeLessThan(25_000_000);
  expect(result.views[0]?.diagnostics).toMatchObject([{ code: 'base_size' }]);
});

test.each([
  ['views:\n  - name: a\n  - [\n', 4],
  ['filters:\n  and:\n    - !note.a.isEmpty()\n', 3],
  ['just words\n', 1],
])('broken YAML is a diagnostic: %j', (source, line) => {
  expect(page.call('base', [source, null, 0])).toMatchObject({
    views: [],
    diagnostics: [{ code: 'base_syntax', line }],
  });
});

test.each([
  ['note.pages > 1 && file.hasTag("book")', ['note.pages > 1', 'file.hasTag("book")']],
  ['note.pages > 1 && read != true', ['note.pages > 1', 'read != true']],
  ['note.status == "a && b"', null],
  ['note.a || note.b && read != true', null],
  ['note.pages > 1 && (note.a || note.b)', null],
])('the filter %s is told as the conditions %j', (filters, parts) => {
  const told = evaluate({ filters, views: [{}] }).file_filters;
  const leaves = parts?.map((source) => expect.objectContaining({ node: 'leaf', source }));
  expect(told).toEqual(leaves ? { node: 'and', children: leaves } : expect.objectContaining({ source: filters }));
});

test('a number beyond the last view gives the last, and an unknown layout still has rows', () => {
  expect(evaluate({ views: [{}, { type: 'map' }] }, 7).views).toMatchObject([
    { kind: { kind: 'plugin', id: 'map' }, total: 4, diagnostics: [{ code: 'base_layout' }] },
  ]);
});

test('a view that asks for nothing shows the notes with what most of them have', () => {
  const [view] = evaluate({ views: [{}] }).views;
  expect(view?.columns.map(({ display_name }) => display_name)).toEqual(['Name', 'pages', 'cover']);
  expect(view?.rows[0]?.cells.slice(0, 2)).toEqual(['A', 100]);
});

test('sorting keeps empty values last and equals by path, before the limit', () => {
  expect(names(books({ sort: [{ property: 'due', direction: 'DESC' }] }))).toBe('B A C');
  expect(names(books({ sort: ['pages', { property: 'file.name', direction: 'DESC' }] }))).toBe('C B A');
  const limited = books({ sort: ['pages'], limit: 2 });
  expect([names(limited), limited.views[0]?.total]).toEqual(['B C', 3]);
});

test('among numbers, a text that spells one is sorted as one', () => {
  const own = open();
  own.call('write', ['Books/D.md', '---\npages: "60"\n---\n']);
  const sort = (property: string) =>
    names(own.call('base', [`filters: note.pages\nviews: [{ sort: [${property}] }]\n`, null, 0]) as BaseResult);
  expect(sort('pages')).toBe('B C D A');
});

test.each([
  [['1.200,00 €', '300,50 €', '1.250'], '300,50 € 1.200,00 € 1.250', 2750.5],
  [['72.5', '-3', '72.25', '-10'], '-10 -3 72.25 72.5', 131.75],
])('amounts that were typed as texts are summed and sorted as in a sheet: %j', (prices, sorted, sum) => {
  const own = open();
  for (const [name, price] of prices.entries()) {
    own.call('write', [`Books/${name}.md`, `---\nprice: "${price}"\n---\n`]);
  }
  const source = 'filters: note.price\nviews: [{ order: [price], sort: [price], summaries: { price: Sum } }]\n';
  const result = own.call('base', [source, null, 0]) as BaseResult;
  expect([names(result), result.views[0]?.columns[0]?.summary]).toEqual([sorted, sum]);
});

test('the amounts of a group are read as the whole column is written', () => {
  const own = open();
  for (const [price, month] of Object.entries({ '€ 1.255': 'May', '€ 389': 'May', '€ 12,50': 'June' })) {
    own.call('write', [`Books/${month} ${price}.md`, `---\nprice: ${price}\nmonth: ${month}\n---\n`]);
  }
  const source = 'filters: note.price\nviews: [{ order: [price], groupBy: month, summaries: { price: Sum } }]\n';
  const result = own.call('base', [source, null, 0]) as BaseResult;
  expect(result.views[0]?.groups.map(({ key, summaries }) => [key, ...summaries])).toEqual([
    ['June', 12.5],
    ['May', 1644],
  ]);
});

test.each([
  ['price > 50', 'D F'],
  ['price <= "60 €"', 'D E'],
  ['price == 60', 'D'],
  ['price / 2 - 1 < 29', 'E'],
  // It could be either.
  ['price < 2 || price > 1199 && price < 1201', 'F'],
])('the filter %s reads amounts that were typed as texts', (filters, kept) => {
  const own = open();
  for (const [name, price] of Object.entries({
    D: '60,00 €',
    E: '9,50 €',
    F: '1.200 €',
    G: 'a gift, 90 €',
    H: '€ 1.200',
  })) {
    own.call('write', [`Books/${name}.md`, `---\nprice: "${price}"\n---\n`]);
  }
  expect(names(own.call('base', [`${JSON.stringify({ filters, views: [{}] })}\n`, null, 0]) as BaseResult)).toBe(kept);
});

test.each([
  [
    'status',
    'ASC',
    [
      ['todo', [1], 20],
      ['done', [0], 100],
      [null, [2], 20],
    ],
  ],
  [
    'topics',
    'DESC',
    [
      ['sky', [1], 20],
      ['sea', [1, 2], 40],
      [null, [0], 100],
    ],
  ],
])('groups by %s %s', (property, direction, groups) => {
  const [view] = books({ order: ['pages'], summaries: { pages: 'Sum' }, groupBy: { property, direction } }).views;
  expect(view?.groups.map(({ key, row_indices, summaries }) => [key, row_indices, ...summaries])).toEqual(groups);
});

test.each([
  ['pages', 'Average', expect.closeTo(46.667)],
  ['pages', 'Median', 20],
  ['pages', 'Stddev', expect.closeTo(37.712)],
  ['pages', 'Range', 80],
  ['status', 'Min', null],
  ['due', 'Range', 10],
  ['due', 'Latest', '2026-03-11'],
  ['read', 'Unchecked', 2],
  ['status', 'Filled', 2],
  ['topics', 'Unique', 2],
])('%s has its %s', (id, name, summary) => {
  expect(books({ order: [id], summaries: { [id]: name } }).views[0]?.columns[0]?.summary).toEqual(summary);
});

test('covers, days and the chart come from the rows', () => {
  const [view] = books({
    type: 'chart',
    order: ['file.name', 'status', 'pages'],
    image: 'cover',
    dateProperty: 'due',
  }).views;
  expect(view?.images).toEqual([
    { kind: 'file', path: 'a.png' },
    { kind: 'colour', value: '#fa0' },
    { kind: 'remote', url: 'https://example.org/c.png' },
  ]);
  expect(view?.dates).toEqual(['2026-03-01', '2026-03-11', null]);
  const chart = String(page.call('chartHtml', [view?.kind.kind === 'chart' ? view.kind.spec : '', '']));
  expect(chart).toMatch(/<orvu-chart.*pages.*100/s);
  expect(chart).not.toContain('status');
});

test('a query sees a write at once, and fails where a view would show a problem', () => {
  const own = open();
  own.call('write', ['q.table', 'filters: pages > 50\n']);
  expect(own.call('query', ['q.table'])).toEqual({
    columns: ['Name'],
    rows: [{ path: 'Books/A.md', cells: ['A'] }],
    total: 1,
  });
  own.call('propSet', ['Books/B.md', 'pages', 60]);
  expect(own.call('query', ['q.table'])).toMatchObject({ total: 2 });
  own.call('write', ['D.md', '---\npages: 70\n---\n']);
  expect(own.call('query', ['q.table'])).toMatchObject({ total: 3 });
  own.call('movePath', ['Books/A.md', 'Z.md']);
  expect(own.call('query', ['q.table'])).toMatchObject({
    rows: [{ path: 'Books/B.md' }, { path: 'D.md' }, { path: 'Z.md' }],
  });
  expect(own.call('query', [''])).toEqual({ columns: [], rows: [], total: 0 });
  expect(() => own.call('query', ['filters: pages >'])).toThrow('ends too early');
  expect(() => own.call('base', ['gone.base', null, 0])).toThrow('ORVU_NOT_FOUND');
});

test('a fence in a rendered note is a table', () => {
  const fence = '```base\nfilters: file == this.file\nviews:\n  - order: [town]\n```';
  expect(page.call('renderText', [fence, 'Bookshop/Ann.md'])).toContain('<tbody><tr><td>&lt;b&gt;</td></tr></tbody>');
});
