import { expect, test } from 'vitest';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

function openVault(texts: Record<string, string> = {}) {
  const files = memoryFiles();
  for (const [path, text] of Object.entries(texts)) files.write(path, new TextEncoder().encode(text));
  const page = createHost(files).connect(null, () => {});
  return {
    render: (path: string) => String(page.call('render', [path])),
    renderText: (text: string, path = 'Board.canvas') => String(page.call('renderText', [text, path])),
  };
}

const vault = openVault({
  'Garden/Soil & beds.md':
    '---\ntags: a\n---\n# Clay\n\nHeavy. ^heavy\n\n## Worms\n\n- many\n- some ^few\n\n## Sand\n\nLight.',
  'a/pear tree.png': '',
  'a/rain.ogg': '',
  'a/robin.webm': '',
  'a/Deed.pdf': '',
  'Latin.md': '',
});

test.each([
  // Words
  [
    '**b** *i* ~~s~~ ==m== `c`',
    '<p><strong>b</strong> <em>i</em> <del>s</del> <mark>m</mark> <code class="orvu-code-inline">c</code></p>',
  ],
  ['a  \nb\\\nc\nd', '<p>a<br>b<br>c\nd</p>'],
  ['\\*a\\* &copy; &#35; 1 < 2 & "q"', '<p>*a* &copy; &#35; 1 &lt; 2 &amp; &quot;q&quot;</p>'],
  [
    '``a ` b`` #tag $x^2$ H<sub>2</sub>O <!-- x -->',
    '<p><code class="orvu-code-inline">a ` b</code> <span class="orvu-tag">#tag</span> <span class="orvu-math">x^2</span> H<sub>2</sub>O</p>',
  ],
  ['<!-- todo --> Buy milk', '<p>Buy milk</p>'],
  ['<!-- a\nb -->\n\n- <?x y?> Buy <b>milk</b>', '<ul><li>Buy <b>milk</b></li></ul>'],
  // Headings and rules
  ['# A *b* `c`!', '<h1 id="a-b-c">A <em>b</em> <code class="orvu-code-inline">c</code>!</h1>'],
  ['Über\nuns\n---\n\n---', '<h2 id="über-uns">Über\nuns</h2><hr>'],
  ['---\na: 1', '<hr><p>a: 1</p>'],
  // Lists
  ['- a\n- b\n  - c\n    1. d', '<ul><li>a</li><li>b<ul><li>c<ol><li>d</li></ol></li></ul></li></ul>'],
  ['- a\n\n- b', '<ul><li><p>a</p></li><li><p>b</p></li></ul>'],
  ['3. a\n   b\n4. c', '<ol start="3"><li>a\nb</li><li>c</li></ol>'],
  [
    '- [x] a',
    '<ul><li class="orvu-task-item is-done"><input type="checkbox" class="orvu-checkbox" aria-label="Task" disabled checked> a</li></ul>',
  ],
  // Code
  ['```js title\n<a>\n```', '<pre><code data-lang="js">&lt;a&gt;</code></pre>'],
  ['- a\n\n   ~~~\n    b\n   c\n   ~~~', '<ul><li><p>a</p><pre><code> b\nc</code></pre></li></ul>'],
  ['> ```\n> a\n>\n>  b\n> ```', '<blockquote><pre><code>a\n\n b</code></pre></blockquote>'],
  ['    a\n\n    b', '<pre><code>a\n\nb</code></pre>'],
  ['```base\nviews:\n```', '<pre><code data-lang="base">views:</code></pre>'],
  // Tables
  [
    '|a|b|c|\n|:-|:-:|-:|\n|`x\\|y`||[[Latin\\|l]]|z|\n|1|',
    '<div class="orvu-table-box"><table class="orvu-table"><thead><tr><th style="text-align: left">a</th><th style="text-align: center">b</th><th style="text-align: right">c</th></tr></thead><tbody><tr><td style="text-align: left"><code class="orvu-code-inline">x|y</code></td><td style="text-align: center"></td><td style="text-align: right"><a class="orvu-link" data-target="Latin" href="orvu://note/Latin.md">l</a></td></tr><tr><td style="text-align: left">1</td><td style="text-align: center"></td><td style="text-align: right"></td></tr></tbody></table></div>',
  ],
  // Quotes and callouts
  ['> a\nb\n> > c', '<blockquote><p>a\nb</p><blockquote><p>c</p></blockquote></blockquote>'],
  [
    '> [!HINT] *T*\n> a\n>\n> b',
    '<div class="orvu-callout" data-kind="tip"><p class="orvu-callout-title"><em>T</em></p><p>a</p><p>b</p></div>',
  ],
  [
    '> [!my-own]-\n> a',
    '<details class="orvu-callout" data-kind="my-own"><summary class="orvu-callout-title">My own</summary><p>a</p></details>',
  ],
  [
    '> [!info]+ T',
    '<details class="orvu-callout" data-kind="info" open><summary class="orvu-callout-title">T</summary></details>',
  ],
  // Math on lines of its own
  ['a\n$$\nx < y\n$$\nb', '<p>a</p><div class="orvu-math-block">x &lt; y</div><p>b</p>'],
  // From right to left
  [
    '# خبز\n\n- ماء\n\n~~~\nTea',
    '<h1 dir="auto" id="خبز">خبز</h1><ul dir="auto"><li dir="auto">ماء</li></ul><pre><code>Tea</code></pre>',
  ],
  // Windows, and a byte-order mark
  [
    '\uFEFF# A\r\n\r\nb\r\nc  \r\nd\r\n\r\n```\r\ne\r\nf\r\n```\r\n',
    '<h1 id="a">A</h1><p>b\nc<br>d</p><pre><code>e\nf</code></pre>',
  ],
])('%j', (markdown, html) => {
  expect(vault.renderText(markdown)).toBe(html);
});

test.each([
  [
    '[[Soil & beds#Worms|w]]',
    '<a class="orvu-link" data-target="Soil &amp; beds#Worms" href="orvu://note/Garden%2FSoil%20%26%20beds.md#Worms">w</a>',
  ],
  ['[[Nowhere]]', '<a class="orvu-link orvu-unresolved" data-target="Nowhere">Nowhere</a>'],
  [
    '[d](../a/Deed.pdf "t")',
    '<a class="orvu-link" data-target="../a/Deed.pdf" title="t" href="orvu://note/a%2FDeed.pdf">d</a>',
  ],
  ['[e](e.html)', '<a class="orvu-link orvu-unresolved" data-target="./e.html">e</a>'],
  ['[[#Top]]', '<a class="orvu-link" data-target="#Top" href="orvu://note/Board.canvas#Top">#Top</a>'],
  ['[a](http://b.c/?d&e "f")', '<a class="orvu-link orvu-external" href="http://b.c/?d&amp;e" title="f">a</a>'],
  [
    '<me@b.c> www.b.c',
    '<a class="orvu-link orvu-external" href="mailto:me@b.c">me@b.c</a> <a class="orvu-link orvu-external" href="https://www.b.c">www.b.c</a>',
  ],
  [
    '[it [sic] said][R], [r], [s]\n\n[r]: //b.c',
    '<a class="orvu-link orvu-external" href="https://b.c">it [sic] said</a>, <a class="orvu-link orvu-external" href="https://b.c">r</a>, [s]',
  ],
  ['[a](javascript:x) <vbscript:x> [b](data:text/html,x) [c](&#106;avascript:x)', 'a vbscript:x b c'],
  [
    '![[pear tree.png|320x200]]',
    '<img class="orvu-asset" src="orvu://asset/a/pear%20tree.png" alt="" width="320" height="200" style="--ratio: 1.6">',
  ],
  [
    '![a *b* "c"](a/pear%20tree.png) ![][p]\n\n[p]: https://b.c/d.png',
    '<img class="orvu-asset" src="orvu://asset/a/pear%20tree.png" alt="a b &quot;c&quot;"> <img class="orvu-asset" src="https://b.c/d.png" alt="">',
  ],
  ['![x](file:///etc/passwd)', 'x'],
  [
    '![[rain.ogg]]',
    '<audio class="orvu-asset" src="orvu://asset/a/rain.ogg" controls preload="metadata" aria-label="rain.ogg"></audio>',
  ],
  [
    '![[robin.webm]]',
    '<video class="orvu-asset" src="orvu://asset/a/robin.webm" controls preload="metadata" aria-label="robin.webm"></video>',
  ],
])('%j leads somewhere or nowhere, but never out of the app', (markdown, html) => {
  expect(vault.renderText(markdown)).toBe(`<p>${html}</p>`);
});

test.each([
  ['a paragraph', 'a ^x', '<p id="block-x">a</p>'],
  ['a quote', '> a\n>\n> b ^x', '<blockquote id="block-x"><p>a</p><p>b</p></blockquote>'],
  ['code, from below', '```\na\n```\n^x', '<pre id="block-x"><code>a</code></pre>'],
  ['a list, from right below', '- a\n- b\n^x', '<ul id="block-x"><li>a</li><li>b</li></ul>'],
  ['a list, from further below', '- a\n- b\n\n^x', '<ul id="block-x"><li>a</li><li>b</li></ul>'],
  [
    'a table',
    '|a|\n|-|\n|b|\n^x',
    '<div class="orvu-table-box" id="block-x"><table class="orvu-table"><thead><tr><th>a</th></tr></thead><tbody><tr><td>b</td></tr></tbody></table></div>',
  ],
  [
    'an item, which then can be cut out',
    '1. a\n2. b ^x\n3. c\n4. d',
    '<ol><li>a</li></ol><ol start="2" id="block-x"><li>b</li></ol><ol start="3"><li>c</li><li>d</li></ol>',
  ],
  ['a heading, besides its own', '# a ^x', '<h1 id="a">a <span id="block-x"></span></h1>'],
])('a name stands on its block: %s', (_, markdown, html) => {
  expect(vault.renderText(markdown)).toBe(html);
});

const notice = (kind: string, message: string, target: string) =>
  `<div class="orvu-embed orvu-embed-${kind}" data-target="${target}"><span class="orvu-embed-notice">${message}: ${target}</span></div>`;
const embed = (target: string, html: string) => `<div class="orvu-embed" data-target="${target}">${html}</div>`;

test.each([
  [
    'Soil & beds#Worms',
    embed(
      'Soil &amp; beds#Worms',
      '<h2 id="worms">Worms</h2><ul><li>many</li></ul><ul id="block-few"><li>some</li></ul>',
    ),
  ],
  ['Soil & beds#^heavy', embed('Soil &amp; beds#^heavy', '<p id="block-heavy">Heavy.</p>')],
  ['Soil & beds#^few', embed('Soil &amp; beds#^few', '<ul id="block-few"><li>some</li></ul>')],
  ['Soil & beds#Loam', notice('missing', 'embed anchor not found', 'Soil &amp; beds#Loam')],
  ['Nowhere', notice('unresolved', 'unresolved embed', 'Nowhere')],
  [
    'Deed.pdf',
    embed('Deed.pdf', '<a class="orvu-link" data-target="Deed.pdf" href="orvu://note/a%2FDeed.pdf">Deed.pdf</a>'),
  ],
])('shows what is embedded: %s', (target, html) => {
  expect(vault.renderText(`a\n![[${target}]]\nb`)).toBe(`<p>a</p>${html}<p>b</p>`);
});

test('notes embed each other three deep, and none itself', () => {
  const { render } = openVault({
    '1.md': '![[2]] ![[1]]',
    '2.md': '2 ![[3]]',
    '3.md': '3 ![[4]]',
    '4.md': '4 ![[5]] ![[2]]',
    '5.md': '5',
  });
  const link = (name: string) => `<a class="orvu-link" data-target="${name}" href="orvu://note/${name}.md">${name}</a>`;
  const inner = embed('4', `<p>4 ${link('5')} ${link('2')}</p>`);
  expect(render('1.md')).toBe(
    `<article class="orvu-note">${embed('2', `<p>2</p>${embed('3', `<p>3</p>${inner}`)}`)}<p>${link('1')}</p></article>`,
  );
  expect(() => render('Deed.pdf')).toThrow('ORVU');
});

test('a footnote may follow an exclamation mark', () => {
  expect(vault.renderText('Wow![^1]\n\n[^1]: a')).toContain('Wow!<sup');
});

test('a link leads to its destination, whatever address its label names', () => {
  const html = vault.renderText('[see https://a.example now](https://b.example)');
  expect(html).toMatch(/href="https:\/\/b\.example"[^>]*>see https:\/\/a\.example now</);
});

test('footnotes stand below the text, with all that belongs to them', () => {
  const html = vault.renderText('a[^n] b[^N] c[^?]\n\n[^n]: *d*\n\n    e\n[^unused]: f\n\n## g');
  const page = /fn-(\w+)-1/.exec(html)?.[1];
  expect(html.replaceAll(`-${page}-`, '')).toBe(
    '<p>a<sup class="orvu-fn-ref" id="fnref1" title="*d*"><a href="#fn1">n</a></sup> ' +
      'b<sup class="orvu-fn-ref" title="*d*"><a href="#fn1">N</a></sup> ' +
      'c<sup class="orvu-fn-ref is-missing" title="No definition">?</sup></p><h2 id="g">g</h2>' +
      '<h2 class="orvu-fn-head">Footnotes</h2><ul class="orvu-fn-list">' +
      '<li id="fn1"><a class="orvu-fn-label" href="#fnref1">n</a><p><em>d</em></p><p>e</p></li>' +
      '<li id="fn2"><span class="orvu-fn-label">unused</span><p>f</p></li></ul>',
  );
});

test.each([
  ['<div align="center">\n\n# a\n\n</div>\n\nb', '<div align="center"><h1 id="a">a</h1></div><p>b</p>'],
  ['<details><summary>a</summary>\n\nb</details>\n\nc', '<details><summary>a</summary><p>b</details></p><p>c</p>'],
  ['<details>\n<summary>a\n\nb\n\n</details>', '<details>\n<summary>a</summary><p>b</p></details>'],
  [
    'The <div> and the <title> of a page\n\n# a',
    '<p>The <div> and the &lt;title> of a page</div></p><h1 id="a">a</h1>',
  ],
  [
    'Dear <Name>, <your name> is at <link> at <time>, <title/>.\n\n<text>\n\n<a><b2><c> <x>y</x> <orvu-z>',
    '<p>Dear &lt;Name>, &lt;your name> is at &lt;link> at &lt;time>, &lt;title/>.</p>&lt;text><p><a><b2><c> <x>y</x> <orvu-z></orvu-z></c></b2></a></p>',
  ],
  ['a</div></article>\n\n<section 3 of\n\n# b', '<p>a</p>&lt;section 3 of<h1 id="b">b</h1>'],
])('HTML is as it is written, but stays where it belongs: %j', (markdown, html) => {
  expect(vault.renderText(markdown)).toBe(html);
});

test.each([
  ['lists in lists', '- '.repeat(100_000)],
  ['lists in lists, line by line', Array.from({ length: 800 }, (_, depth) => `${'\t'.repeat(depth)}- a`).join('\n')],
  ['quotes in quotes', `${'> '.repeat(150)}a\n\n`.repeat(600)],
  ['bold in bold', `${'*a **a '.repeat(9000)}${'a** a*'.repeat(9000)}`],
  ['marks without a beginning', 'a_ '.repeat(60_000)],
  ['brackets', '['.repeat(200_000)],
  ['brackets in text', '[a] '.repeat(50_000)],
  ['pictures in links', `${'[!['.repeat(20_000)}a${'](http://b)'.repeat(40_000)}`],
  ['addresses', 'http://a.b '.repeat(18_000)],
  ['code without an end', Array.from({ length: 600 }, (_, length) => '`'.repeat(length + 1)).join(' ')],
  ['blanks', `a${' '.repeat(200_000)}b\nc${' '.repeat(200_000)}`],
  ['tags without an end', '<div>\n'.concat('<title "'.repeat(25_000))],
  ['cells that are not there', `${'|a'.repeat(10_000)}|\n${'|-'.repeat(10_000)}|\n${'|a|\n'.repeat(20_000)}`],
  ['links to one long address', `[a]: b${'c'.repeat(100_000)}\n\n${'[a] '.repeat(25_000)}`],
  ['names of items', '- a ^b\n'.repeat(15_000)],
  ['notes that embed each other', '![[1]] ![[2]] ![[3]]\n'.repeat(300)],
])('a text of %s holds nobody up', { timeout: 60_000 }, (_, text) => {
  const { renderText } = openVault({ '1.md': text, '2.md': text, '3.md': text });
  expect(renderText(text, '4.md').length).toBeLessThan(30_000_000);
});

test.each([
  ['R&amp;D.md', 'R&D.md'],
  ['R&#38;D&#x21;.md', 'R&D!.md'],
  ['M&uuml;ller.md', 'Müller.md'],
  ['R%26amp;D&x;.md', 'R&amp;D&x;.md'],
])('the address %s finds %s', (address, path) => {
  expect(openVault({ [path]: '' }).renderText(`[a](${address})`)).toContain(
    `"orvu://note/${encodeURIComponent(path)}"`,
  );
});
