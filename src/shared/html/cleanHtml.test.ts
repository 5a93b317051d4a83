/*
 * Checks `cleanHtml` in two ways. Where the outcome is plain text, the returned string is
 * compared, either with the input itself or with what should be left of it. Where only a browser
 * can tell, the result goes into an element through `showHtml`: styles are judged by computed
 * stroke widths, handlers by a counter on `window`, and random mixtures by a search for elements
 * and attributes that must be gone. Tests share one page, so the body is emptied after each and
 * the counters are set back before each.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { cleanHtml } from './cleanHtml';
import { showHtml } from './HtmlContent';

/**
 * It keeps its outer element because the name fits the pattern for `orvu-` elements, and its
 * `marker-end` because `loadsFiles` lets `url(` pass when a `#` follows.
 */
const diagram =
  '<orvu-diagram class="orvu-diagram" data-kind="flowchart" data-state="ready" role="img" style="--orvu-diagram-ratio: 1.6">' +
  '<div class="orvu-diagram-view"><svg id="d1" viewBox="0 0 9 9" style="max-width: 90px;"><defs><marker id="d1-end" refX="5" orient="auto"><path d="M0 0L9 9"></path></marker></defs>' +
  '<path d="M0 0L9 9" marker-end="url(#d1-end)"></path><g transform="translate(1,2)"><text><tspan x="0" dy="1em">Plot &amp; shed</tspan></text></g></svg></div></orvu-diagram>';

// Each text is input and expected output at once, so it has to be written as the browser
// serialises HTML: `disabled=""` rather than `disabled`, `&amp;` in addresses, closing tags for
// `path`. Any other spelling would fail without anything having been taken out.
test.each([
  ['a heading', '<h2 id="soil-notes">Soil <em>notes</em></h2>'],
  [
    'links',
    '<a class="orvu-link" data-target="Soil#Clay" href="orvu://note/Soil.md#clay">Soil</a> <a href="#clay">below</a>',
  ],
  [
    'web links',
    '<a class="orvu-link orvu-external" href="https://hut.example.org/?a=1&amp;b=2">hut</a> <a href="mailto:a@b.example">mail</a>',
  ],
  ['pictures', '<img class="orvu-asset" src="orvu://asset/attachments/plan%20%232.png" width="320" alt="The plan">'],
  ['tasks', '<ul><li><input type="checkbox" class="orvu-checkbox" disabled="" checked=""> Prune</li></ul>'],
  [
    'tables',
    '<table class="orvu-table"><thead><tr><th style="text-align: right;">a</th></tr></thead><tbody><tr><td colspan="2">1</td></tr></tbody></table>',
  ],
  [
    'callouts that fold',
    '<details class="orvu-callout" data-kind="tip" open=""><summary>Tip</summary><p>a</p></details>',
  ],
  ['components', '<orvu-tabs label="Watering"><orvu-tab label="Spring"><p>a</p></orvu-tab></orvu-tabs>'],
  [
    'forms of components',
    '<orvu-form name="seeds"><form method="post"><label for="a">a</label><input id="a" name="a" type="email" required=""><button type="submit">Send</button></form></orvu-form>',
  ],
  ['diagrams', diagram],
  [
    'texts in drawings',
    '<svg><foreignObject width="90" height="20"><div class="label">Plot<br><b>2</b></div></foreignObject></svg>',
  ],
  ['code', '<pre><code data-lang="html">&lt;script&gt;alert(1)&lt;/script&gt;</code></pre>'],
])('%s stay exactly as they are', (_, html) => {
  expect(cleanHtml(html)).toBe(html);
});

// Each row holds a name, the input and what is left. For the links, the parser turns `&#1;` into a
// control character, `withoutBlanks` removes it, and `javascript:` is then no link scheme, so
// `href` goes but the word stays. In the row about forms, `firstChild` and `attributes` are found
// in `Element.prototype`, the first by inheritance from `Node`; `title` belongs to `HTMLElement`
// and is not found there, so that id stays.
test.each([
  ['scripts', 'a<script>b</script>c', 'ac'],
  ['handlers', '<b onclick="x()" OnFocus="x()" autofocus>a</b>', '<b>a</b>'],
  [
    'script links',
    '<a href=" java\nscript:x()">a</a><a href="&#1;javascript:x()">b</a><a href="data:text/html,x">c</a>',
    '<a>a</a><a>b</a><a>c</a>',
  ],
  ['links that would leave the app', '<a href="other.html">a</a>', '<a>a</a>'],
  ['frames and objects', 'a<iframe srcdoc="x"></iframe><object data="x">b</object><embed src="x">c', 'ac'],
  [
    'what changes the whole page',
    '<base href="//x/"><meta http-equiv="refresh" content="0"><link rel="stylesheet" href="x"><style>*{}</style>a',
    'a',
  ],
  [
    'unknown elements, but not their words',
    '<center><blink>a <b>b</b></blink></center><!-- c -->',
    '<center>a <b>b</b></center>',
  ],
  [
    'covers over the app',
    '<p style="position: fixed; inset: 0px; color: red;">a</p>',
    '<p style="inset: 0px; color: red;">a</p>',
  ],
  [
    'styles that load',
    '<p style="background: url(//x/y.png)">a</p><p style="--a: u\\72l(//x)">b</p>',
    '<p>a</p><p>b</p>',
  ],
  [
    'names that hide the page’s own',
    '<img name="body" src="a.png"><a name="b">b</a>',
    '<img src="a.png"><a name="b">b</a>',
  ],
  [
    'names by which a form would hide what it is and holds',
    '<form onclick="x()"><b onclick="x()">a</b><input name="firstChild"><input id="attributes"><input name="attributes"><input id="title" name="name"></form>',
    '<form><b>a</b><input><input><input><input id="title" name="name"></form>',
  ],
  [
    'fields for passwords and files',
    '<input type="password"><input type="file"><input type="text">',
    '<input type="text">',
  ],
  [
    'the same with blanks around them',
    '<form><input type=" password"><input name="firstChild "></form>',
    '<form><input></form>',
  ],
  [
    'moving parts of drawings',
    '<svg><a href="javascript:x()"><animate attributeName="href" values="javascript:x()"></animate>a</a></svg>',
    '<svg><a>a</a></svg>',
  ],
  [
    'addresses that would tell who reads, and what was typed',
    '<img src="https://x/a.png"><img src=" \\/x/a.png"><video src="//x" poster="HTTP:x"></video><audio src="https://x"></audio><svg><image href="https://x"></image></svg><form action="https://x">a</form>',
    '<img><img><video></video><audio></audio><svg><image></image></svg><form>a</form>',
  ],
  [
    'paint from outside',
    '<svg><path fill="url(//x#a)" stroke="url(#a)"></path><image href="orvu://asset/a.png"></image></svg>',
    '<svg><path stroke="url(#a)"></path><image href="orvu://asset/a.png"></image></svg>',
  ],
])('%s are taken out', (_, html, clean) => {
  expect(cleanHtml(html)).toBe(clean);
});

test('the styles of a drawing reach that drawing only', () => {
  // The `div` of the app has the same id and class as the drawing, and the `p` has the class, so a
  // rule that is not bound to the drawing itself shows up in their widths.
  document.body.innerHTML = '<div id="d1" class="a">app</div><p class="a">app</p><main></main>';
  const main = document.querySelector('main') ?? document.body;
  // A width of 9px marks rules that must not count. `#d1 .a, .a` comes after the 7px rule and
  // weighs as much for the path, so keeping even its first half would turn the expected 7px into
  // 9px.
  const rules = [
    '@import "//x/y.css";',
    '#d1 > .a, #d1 .b { stroke-width: 7px; position: fixed }',
    '#d1 { stroke-width: 5px }',
    '#d1 .a, .a { stroke-width: 9px }',
    '#d1x .a { stroke-width: 9px }',
    '#d1 .a { fill: url(//x) }',
    '#d1 { :not(&) { stroke-width: 9px } }',
    '@keyframes fade { to { opacity: 0 } }',
    '@media all { .a { stroke-width: 9px } }',
  ];
  showHtml(main, cleanHtml(`<svg id="d1"><style>${rules.join('\n')}</style><path class="a"></path></svg>`));
  // Without a rule the width is the initial 1px, which is what `div` and `p` must show. It is
  // inherited, so a path that lost its own rule would show the 5px of its `svg`.
  const width = (selector: string) => getComputedStyle(document.querySelector(selector) ?? main).strokeWidth;
  expect(['svg', 'path', 'div', 'p'].map(width)).toEqual(['5px', '7px', '1px', '1px']);
  // Widths tell nothing of imports, positions or fills, so the text of the sheet is searched for
  // them.
  expect(main.querySelector('style')?.textContent).not.toMatch(/import|fixed|url|keyframes|media/);
});

// As plain CSS each of these matches the `p` behind the drawing. The longer ones hide commas,
// brackets and a second `#a` within `:not()` or a quoted string, where splitting at each comma
// would go wrong. In the last, `\31 ` is the escape for the digit 1, so it names the class `1x`
// that the drawing has.
test.each([
  '#a ~ p',
  '#a+p',
  '#a:not(.x) ~ p',
  '#a:not(.x, #a .y) ~ p',
  '#a:not([title=") ,#a b"]) ~ p',
  '#a.\\31 x ~ p',
])('the rule "%s" of a drawing does not reach what stands beside it', (selector) => {
  // The second rule also uses `+`, but between children of the drawing. Its 7px shows that
  // siblings inside still work and that the sheet was not simply dropped.
  const rules = `${selector} { stroke-width: 9px } #a > g + :is(path, rect) { stroke-width: 7px }`;
  const place = document.body.appendChild(document.createElement('div'));
  showHtml(place, cleanHtml(`<svg id="a" class="1x"><style>${rules}</style><g></g><path></path></svg><p>a</p>`));
  const widths = Array.from(place.querySelectorAll('path, p'), (element) => getComputedStyle(element).strokeWidth);
  expect(widths).toEqual(['7px', '1px']);
});

/**
 * The address `x` counts as a path of the app, so the picture itself may stay and fails to load;
 * only the handler has to go. Having no quotes, the text fits into a `title="…"` without ending
 * it.
 */
const attack = '<img src=x onerror=attacked()>';
/**
 * `cleanHtml` returns a string, which `showHtml` has the browser parse again. Many of these aim at
 * a difference between the two readings: the content of `style` is plain text in HTML but markup
 * in a drawing, and `&lt;` may come back as `<`.
 */
const attacks = [
  attack,
  '<svg onload=attacked()></svg>',
  '<svg><script>attacked()</script></svg>',
  '<details open ontoggle=attacked()><summary>a</summary></details>',
  '<video><source onerror=attacked()></video>',
  `<noscript><p title="</noscript>${attack}"></noscript>`,
  `<template>${attack}</template>`,
  `<template shadowrootmode="open">${attack}</template>`,
  `<textarea></textarea>${attack}`,
  `<xmp></xmp>${attack}`,
  `<math><mtext><table><mglyph><style><!--</style><img title="--&gt;${attack.replaceAll('<', '&lt;')}">`,
  `<form><math><mtext></form><form><mglyph><style></math>${attack}`,
  `<math><annotation-xml encoding="text/html"><style>${attack}</style></annotation-xml></math>`,
  `<svg></p><style><a id="</style>${attack}">`,
  `<svg><style>&lt;/style&gt;${attack.replaceAll('<', '&lt;')}</style></svg>`,
  `<svg><title><style><a title="</style>${attack}"></title></svg>`,
  `<svg><foreignObject>${attack}</foreignObject></svg>`,
  `<svg><foreignObject><script>attacked()</script><iframe srcdoc="<script>parent.attacked()</script>"></iframe></foreignObject></svg>`,
  `<svg><foreignObject><math><mtext><table><mglyph><style><!--</style><img title="--&gt;${attack.replaceAll('<', '&lt;')}">`,
  `<svg><foreignObject><p title="</foreignObject></svg>${attack}"></p></foreignObject></svg>`,
  `<svg><foreignObject><svg><style><a title="</style>${attack}"></style></svg></foreignObject></svg>`,
  `<svg><desc><foreignObject><style>&lt;/style>${attack}</style></foreignObject></desc></svg>`,
  `${'<svg><foreignObject><div>'.repeat(180)}<style><a title="</style>${attack}">`,
  `<svg><![CDATA[><${attack}]]></svg>`,
  `<!--><${attack}-->`,
  `<table><td><select><template><style></select>${attack}`,
  `${'<div>'.repeat(520)}<svg><style><a id="</style>${attack}">`,
];

let attacksRun = 0;
let failures = 0;
beforeEach(() => {
  attacksRun = 0;
  failures = 0;
  // Handlers in markup look up their names on `window`, so the counters are reached through
  // functions there.
  Object.assign(window, { attacked: () => (attacksRun += 1), failed: () => (failures += 1) });
});
afterEach(() => {
  document.body.innerHTML = '';
});

test('no attack runs, however it is wrapped', async () => {
  for (const html of attacks) showHtml(document.body.appendChild(document.createElement('div')), cleanHtml(html));
  // Pictures that come later fail as well, and say so. By then the attacks would have run.
  for (const count of [1, 2]) {
    // Unlike setting `innerHTML`, this leaves the elements already in the body untouched, with
    // whatever they are still loading.
    document.body.insertAdjacentHTML('beforeend', attack.replace('attacked', 'failed'));
    await expect.poll(() => failures).toBe(count);
  }
  // This says something only after the wait: right after the loop above, the count would be zero
  // even if a handler were still to run.
  expect(attacksRun).toBe(0);
});

test('whatever is put together, nothing but harmless markup reaches the page', () => {
  // Most of these switch the parser between markup, plain text and attribute values, so their
  // order decides how `attack` is read.
  const pieces = [
    '<svg>',
    '</svg>',
    '<math>',
    '</math>',
    '<style>',
    '</style>',
    '<p title="',
    '">',
    '<!--',
    '-->',
    '<![CDATA[',
    ']]>',
    attack,
  ] as const;
  const more = [
    '<table>',
    '<td>',
    '<select>',
    '<option>',
    '<mtext>',
    '<mglyph>',
    '<title>',
    '</title>',
    '<desc>',
    '<noscript>',
    '</noscript>',
    '<a id="',
    '<form>',
    '</form>',
    '<textarea>',
    '</textarea>',
    '<template>',
    '</template>',
    '</p>',
    '<br>',
    '<xmp>',
    '</xmp>',
    '<foreignObject>',
    '</foreignObject>',
    '<b>',
    '</b>',
    '<annotation-xml encoding="text/html">',
    '<plaintext>',
    '<orvu-tab>',
    '<button>',
  ] as const;
  // One element serves all rounds: `showHtml` replaces its content, and adding the same listener
  // again has no effect.
  const place = document.createElement('div');
  for (let seed = 1; seed <= 5000; seed += 1) {
    const random = new SeededRandom(seed);
    const html = Array.from({ length: 3 + random.below(15) }, () => random.pick([...pieces, ...more])).join('');
    showHtml(place, cleanHtml(html));
    // A `style` may stay in a drawing that has an id, but no piece gives an `svg` one, so here
    // each must go.
    const harmful = place.querySelectorAll('[onerror], script, template, noscript, math, xmp, plaintext, style');
    // The second argument puts the mixture into the failure message.
    expect(harmful.length, html).toBe(0);
  }
});
