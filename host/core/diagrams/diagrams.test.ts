/*
 * Checks diagrams from two sides: through a host, where a drawing is handed in, kept in the vault
 * and shown again, and directly at the functions that clean an SVG and that read kind and title
 * from a source. The host tests share one source and a small drawing whose words tell light from
 * dark. Tables of cases pin down what is kept, what is cut out and what is refused outright.
 */
import { expect, test } from 'vitest';
import { createHost } from '../createHost';
import type { Json } from '../host';
import { type MemoryFiles, memoryFiles } from '../memoryFiles';
import { diagramTitle, kindOfDiagram } from './diagramKind';
import { sanitiseSvg } from './sanitiseSvg';

/**
 * Pass the files of an earlier host to play a restart: the new host shares nothing with the old
 * one but the store.
 */
function open(files: MemoryFiles = memoryFiles()) {
  const page = createHost(files).connect(null, () => {});
  return { files, call: (method: string, ...args: Json[]) => String(page.call(method, args)) };
}

const source = 'flowchart LR\n  A --> B & C';
const drawing = (words: string) => `<svg viewBox="0 0 160 100"><text x="1">${words}</text></svg>`;

test('a drawing is kept for exactly its source, also after a restart', () => {
  const { files, call } = open();
  // The \1 demands that the id of the disclosure is the very one that `aria-describedby` names.
  expect(call('diagramHtml', source)).toMatch(
    /^<orvu-diagram class="orvu-diagram" data-kind="flowchart" data-state="unrendered" role="img" aria-label="[^"]+" aria-describedby="([\w-]+)"><details class="orvu-diagram-src" id="\1" open><summary>Diagram source<\/summary><pre>flowchart LR\n {2}A --&gt; B &amp; C<\/pre><\/details><\/orvu-diagram>$/,
  );
  call('diagramPut', source, drawing('by day'), drawing('by night'), 160, 100);

  const again = open(files);
  const html = again.call('diagramHtml', source);
  expect(html).toContain('data-state="ready"');
  // 160 / 100, from the width and height that were handed in, not from the `viewBox`.
  expect(html).toContain('style="--orvu-diagram-ratio: 1.6"');
  expect(html).toContain(`<div class="orvu-diagram-view orvu-diagram-light">${drawing('by day')}</div>`);
  expect(html).toContain(`<div class="orvu-diagram-view orvu-diagram-dark">${drawing('by night')}</div>`);
  expect(html).toMatch(/<details class="orvu-diagram-src" id="[\w-]+"><summary>/);
  // One space more at the end makes it another source, for which no drawing is kept.
  expect(again.call('diagramHtml', `${source} `)).toContain('data-state="unrendered"');
});

test.each([
  ['cut short', (text: string) => text.slice(0, 40)],
  ['empty', () => ''],
  ['no record', () => '[]'],
  ['another record', () => '{"light": "<svg></svg>"}'],
])('a kept drawing that is %s is drawn anew', (_, damage) => {
  const { files, call } = open();
  call('diagramPut', source, drawing('a'), drawing('b'), 160, 100);
  // Only one drawing was put, so the first file in the folder is the one to damage.
  const [name = ''] = files.list('.orvu/cache/diagrams').map((file) => `.orvu/cache/diagrams/${file.name}`);
  files.write(name, new TextEncoder().encode(damage(new TextDecoder().decode(files.read(name)))));
  // The same host has to notice the damage, so a drawing may not be shown from memory without
  // regard to the file.
  expect(call('diagramHtml', source)).toContain('data-state="unrendered"');
});

test('what is no drawing is refused', () => {
  const { call } = open();
  // One bad half is enough: the dark drawing is fine, yet nothing of the pair is kept.
  expect(() => call('diagramPut', source, '<p>a</p>', drawing('b'), 1, 1)).toThrow('ORVU_ERROR: this is no drawing');
  expect(call('diagramHtml', source)).toContain('data-state="unrendered"');
});

// Values are judged as a browser would read them: "&#106;avascript:" turns into "javascript:", and
// "u\72l" in a style is "url". References within the drawing, such as "url(#b)", stay.
test.each([
  ['<svg onload="x()"><path d="M0 0" ONCLICK = \'x()\'/></svg>', '<svg><path d="M0 0"/></svg>'],
  ['<svg><script>x()</script><g><SCRIPT href="a"/><text>a</text></g></svg>', '<svg><g><text>a</text></g></svg>'],
  [
    '<svg><a href="java&#10;script:x()">a</a><a xlink:href=" &#106;avascript:x()">b</a></svg>',
    '<svg><a>a</a><a>b</a></svg>',
  ],
  ['<svg><a href="javascript&colon;x()">a</a></svg>', '<svg><a>a</a></svg>'],
  ['<svg><a href="https://a.example/?b&amp;c">a</a></svg>', '<svg><a href="https://a.example/?b&amp;c">a</a></svg>'],
  ['<svg><use href="data:image/svg+xml,x#a"/><image href="file:///a"/></svg>', '<svg><image/></svg>'],
  ['<svg><foreignObject><svg><text>a</text></svg></foreignObject><text>b</text></svg>', '<svg><text>b</text></svg>'],
  ['<svg><title><style>&lt;/style&gt;<path d="M0"/></style></title></svg>', '<svg><title></title></svg>'],
  [
    '<svg><title>&lt;img src=x onerror=x()&gt;</title></svg>',
    '<svg><title>&lt;img src=x onerror=x()&gt;</title></svg>',
  ],
  [
    '<svg><style>@import "//x/y.css";</style><style>#a{fill:url(#b)}</style></svg>',
    '<svg><style></style><style>#a{fill:url(#b)}</style></svg>',
  ],
  [
    '<svg><path fill="url(//x#a)" stroke="url(#a)" style="--a: u\\72l(//x)"/></svg>',
    '<svg><path stroke="url(#a)"/></svg>',
  ],
  ['<?xml version="1.0"?><!-- <b> --><svg><animate attributeName="href" to="javascript:x()"/></svg>\n', '<svg></svg>'],
])('of the drawing %s nothing harmful is kept', (svg, clean) => {
  // The exact text is compared, so cutting too much fails just like cutting too little; an
  // ordinary https link has to come through unchanged.
  expect(sanitiseSvg(svg)).toBe(clean);
});

// These aren't repaired. Where the structure itself is broken, or 600 levels deep, the whole text
// is refused.
test.each([
  ['words', 'words'],
  ['an element left open', '<svg>'],
  ['elements out of order', '<svg><g></svg></g>'],
  ['more than one element', '<svg></svg><img src=x onerror=x()>'],
  ['an attribute without quotes', '<svg><img src=x onerror=x()></svg>'],
  ['a tag in an attribute', '<svg><text a="<b>"></text></svg>'],
  ['a document type', '<!DOCTYPE svg [<!ENTITY a "b">]><svg></svg>'],
  ['too deep a nest', `<svg>${'<g>'.repeat(600)}${'</g>'.repeat(600)}</svg>`],
])('%s: no drawing', (_, svg) => {
  // Null, not an empty drawing, lets a caller tell refusal from an SVG of which little was left.
  expect(sanitiseSvg(svg)).toBeNull();
});

// The kind is the first word after settings and remarks: "stateDiagram-v2" is cut at the hyphen
// and loses "Diagram", which leaves "state". "gitGraph" becomes "git-graph", with a space in the
// title. Without a title line the kind has to do.
test.each([
  ['graph TD; A-->B', 'flowchart', 'Diagram: flowchart'],
  ['sequenceDiagram\n  title: Good morning\n  A->>B: hi', 'sequence', 'Good morning (sequence)'],
  ['%% mine\r\n%%{init: {}}%%\r\ngantt\r\n  title Until the relaunch\r\n', 'gantt', 'Until the relaunch (gantt)'],
  ['---\nconfig:\n  layout: elk\n---\nstateDiagram-v2\n  accTitle: Doors', 'state', 'Doors (state)'],
  ['gitGraph\n  commit', 'git-graph', 'Diagram: git graph'],
  ['', 'diagram', 'Diagram: diagram'],
])('%j is a diagram of the kind %s', (text, kind, title) => {
  expect([kindOfDiagram(text), diagramTitle(text)]).toEqual([kind, title]);
});
