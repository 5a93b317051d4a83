/*
 * Checks what TableWidget draws from Markdown tables and when two of its widgets count as equal.
 * `tableIn` runs a note through the real parser and gives the widget the table's own text and
 * tree, while `resolve` answers its links from the set `files`. The two groups of cases compare
 * the HTML of one cell and the texts of whole rows; the single tests cover the limits on cells,
 * the alignment and the comparison by links. The last test adds to `files`, so a test placed after
 * it would find one more note.
 */
import { EditorView } from '@codemirror/view';
import { expect, test } from 'vitest';
import { noteParser } from '../dialect/noteParser';
import { TableWidget } from './TableWidget';

const view = new EditorView();
const files = new Set(['Plan.md', 'My notes/a b.md', 'pic.png']);

function resolve(target: string): string | null {
  const path = target.replace(/^\.\//, '');
  // The exact name wins over the one with `.md` added: `pic.png` is found as it is, `Plan` only as
  // `Plan.md`. Null stands for a link that leads nowhere.
  return [path, `${path}.md`].find((name) => files.has(name)) ?? null;
}

/** The widget of the table in a note. */
function tableIn(note: string): TableWidget {
  let node = noteParser.parse(note).topNode.firstChild;
  // Where a node has no table of its own, the search goes down into its last child, as a table in
  // a quote is not at the top. At a leaf `lastChild` is null, which ends the loop and leads to the
  // error below.
  while (node && node.name !== 'Table') node = node.getChild('Table') ?? node.lastChild;
  if (!node) throw new Error(`No table in ${note}`);
  // `toTree()` counts positions from the start of the table, so the source has to be cut at the
  // same place. With the whole note, a table further down would read its cells from the wrong
  // text.
  return new TableWidget(note.slice(node.from, node.to), node.toTree(), resolve);
}

const plan = (text: string, target = 'Plan', place = '') =>
  `<a class="orvu-link" href="orvu://note/Plan.md${place}" data-target="${target}">${text}</a>`;
const missing = (text: string, target = text) =>
  `<a class="orvu-link orvu-unresolved" data-target="${target}">${text}</a>`;
const web = (href: string, text: string) => `<a class="orvu-link orvu-external" href="${href}">${text}</a>`;

test.each([
  // Links
  ['[[Plan]]', plan('Plan')],
  ['[[Plan#Goals\\|the *plan*]]', plan('the *plan*', 'Plan#Goals', '#Goals')],
  ['![[Plan]]', plan('Plan')],
  ['[[Gone]]', missing('Gone')],
  ['[[#Here]]', '<a class="orvu-link" data-target="#Here">#Here</a>'],
  ['[a **b**](Plan.md "title")', plan('a <strong>b</strong>', './Plan.md')],
  ['[a](<My%20notes/a b.md>)', expect.stringContaining('href="orvu://note/My%20notes%2Fa%20b.md"')],
  ['[a](gone.md) [b](%zz)', `${missing('a', './gone.md')} ${missing('b', './%zz')}`],
  ['![alt](gone.png) ![](gone.png)', `${missing('alt', './gone.png')} ${missing('gone.png', './gone.png')}`],
  ['![[pic.png\\|75]]', expect.stringMatching(/^<span class="orvu-w-img"><img [^>]*alt="" [^>]*width="75"/)],
  ['![alt](pic.png) a', expect.stringMatching(/^<span class="orvu-w-img"><img [^>]*alt="alt".*> a$/)],
  ['[![alt](gone.png)](https://a.example)', web('https://a.example', '<span>alt</span>')],
  ['[![alt](pic.png)](https://a.example)', expect.stringMatching(/^<a [^>]*a\.example"><span class="orvu-w-img"><img/)],
  [
    'https://a.example <https://b.example>',
    `${web('https://a.example', 'https://a.example')} ${web('https://b.example', 'https://b.example')}`,
  ],
  [
    'www.a.example me@a.example',
    `${web('https://www.a.example', 'www.a.example')} ${web('mailto:me@a.example', 'me@a.example')}`,
  ],
  ['[a](javascript:alert(1))', '<a class="orvu-link orvu-external">a</a>'],
  // Words
  ['**a *b*** ~~c~~ ==d **e**==', '<strong>a <em>b</em></strong> <del>c</del> <mark>d <strong>e</strong></mark>'],
  ['`a \\| <b>` $x\\|y$', '<code class="orvu-code-inline">a | &lt;b&gt;</code> <span class="orvu-math">x|y</span>'],
  ['#garden/beds text', '<span class="orvu-tag">garden/beds</span> text'],
  ['a \\| b \\* c \\\\', 'a | b * c \\'],
  ['&lt;b&gt; &amp;&nbsp;&copy; &nope; A&B', '&lt;b&gt; &amp;&nbsp;© &amp;nope; A&amp;B'],
  ['one<br>two<BR />three', 'one<br>two<br>three'],
  // What only looks like marks
  ['a[0] [x] [^1] ![y] [a][b]', 'a[0] [x] [^1] ![y] [a][b]'],
  ['<b onclick="x()">a</b> 2 * 3', '&lt;b onclick="x()"&gt;a&lt;/b&gt; 2 * 3'],
])('a cell with %j', (cell, html) => {
  // The selector finds the first head cell, then the body cells in document order: `a`, the cell
  // under test, `end`. Skipping the first leaves the tested cell.
  const [, drawn] = tableIn(`|a|b|\n|-|-|\n| ${cell} | end |`).toDOM(view).querySelectorAll('td, th:first-child');
  // `toEqual` accepts the `expect.stringContaining` and `expect.stringMatching` cases as well as
  // plain strings; `toBe` would compare those matchers by identity and fail.
  expect(drawn?.innerHTML).toEqual(html);
});

test.each([
  [
    'cells without text keep their place',
    '| a | b | c |\n|---|---|---|\n| 1 | | 3 |\n|| 2 |',
    ['a,b,c', '1,,3', ',2,'],
  ],
  ['lines of Windows files', '|a|b|\r\n|-|-|\r\n|1|2|\r\n1|2\r\n', ['a,b', '1,2', '1,2']],
  ['in a quote, without outer bars', '> a | b\n> --- | ---\n> 1 | 2', ['a,b', '1,2']],
  ['more cells than heads', '|a|\n|-|\n|1|2|', ['a', '1,2']],
])('%s', (_, note, texts) => {
  // Cells are joined by commas, so an empty or filled-up cell still shows: `|| 2 |` under three
  // heads becomes `,2,`.
  const rows = [...tableIn(note).toDOM(view).querySelectorAll('tr')];
  expect(rows.map((row) => Array.from(row.cells, (cell) => cell.textContent).join())).toEqual(texts);
});

test('short rows below a wide head get no endless number of cells', () => {
  const table = tableIn(`${'|a'.repeat(1000)}|\n${'|-'.repeat(1000)}|\n${'|b|\n'.repeat(1000)}`).toDOM(view);
  expect(table.querySelectorAll('th').length).toBe(1000);
  // Each of the 1000 rows has one cell of its own and lacks 999. The other 5000 are fillers: 999
  // in each of the first five rows, 5 in the sixth and none after that.
  expect(table.querySelectorAll('td').length).toBe(6000);
});

test('of a table with thousands of rows the first are drawn, and it says so', () => {
  const table = tableIn(`|a|b|\n|-|-|\n${'|1|2|\n'.repeat(9000)}`).toDOM(view);
  // Two cells a row make 7500 rows; the next row would bring the count to 15,002.
  expect(table.querySelectorAll('td').length).toBe(15_000);
  expect(table.querySelector('caption')?.textContent).toBe('The first 7500 of 9000 rows. The source has them all.');
});

test('columns are set as the dashes say', () => {
  const cells = tableIn('a|b|c|d\n:-|:-:|--:|---\n1|2|3|4').toDOM(view).querySelectorAll('td');
  expect(Array.from(cells, (cell) => cell.style.textAlign)).toEqual(['left', 'center', 'right', '']);
});

test('a table is drawn anew when one of its links leads elsewhere', () => {
  const drawn = tableIn('|[[New]]|\n|-|');
  drawn.toDOM(view);
  // The widget on the left was never drawn and has recorded no links, so it is `drawn` that has
  // something to compare: `New` led to null and still does.
  expect(tableIn('|[[New]]|\n|-|').eq(drawn)).toBe(true);
  files.add('New.md');
  // Now `New` resolves to `New.md` where null was recorded, so the same source is no longer
  // enough.
  expect(tableIn('|[[New]]|\n|-|').eq(drawn)).toBe(false);
});
