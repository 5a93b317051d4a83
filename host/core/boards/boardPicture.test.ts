/*
 * Draws boards through the host and looks for telling pieces of the SVG, then checks the map made
 * from a note and the layout of a written board. The host and its files in memory are shared, so
 * the picture written at the top is there for the tests that follow.
 */
import { expect, test } from 'vitest';
import { board, card, edge, stroke } from '../../../tests/support/boardRecords';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

const page = createHost(memoryFiles()).connect(null, () => {});
// These three letters stand for the bytes of a picture; in base64 they are UE5H, which the capture
// must contain.
page.call('write', ['a pear.png', 'PNG']);

function draw(doc: unknown, capture = false): string {
  return String(page.call('canvasStatic', [JSON.stringify(doc), 'b.canvas', null, capture]));
}

test('a picture for capture is a page that holds its files; one for a portal names them', () => {
  const doc = board([card('a', { type: 'file', file: 'a pear.png' })]);
  // The card is 100 by 100, and a margin of 20 on each side makes 140.
  expect(draw(doc, true)).toMatch(
    /<\/head>.*<svg class="orvu-canvas-static"[^>]* width="140" height="140".*base64,UE5H/,
  );
  expect(draw(doc)).toMatch(/^<svg .*href="orvu:\/\/asset\/a%20pear.png".*<\/svg>$/);
});

test('texts are wrapped, and edges and ink are drawn where they lie', () => {
  const cards = [card('a', { text: '# Pear **soup** on steps', width: 130 }), card('b', { x: 300 })];
  const svg = draw(board(cards, [edge('a', 'b', { label: 'then' })], [stroke('s', { y: 500 })]));
  // The label comes first because edges are drawn before cards. A width of 130 has room for 11
  // letters, so "Pear soup on" is one too many.
  expect(Array.from(svg.matchAll(/>([^<]+)<\/text>/g), ([, line]) => line)).toEqual(['then', 'Pear soup', 'on steps']);
  // The stroke is 4 wide, so it reaches to -2, and the margin makes that -22. The curve starts
  // halfway down the right side of `a`.
  for (const part of ['viewBox="-22 -20 442 542"', 'M130 50 C', '21.3 499.7']) expect(svg).toContain(part);
});

test('a card keeps all its words in a picture, smaller where it is full', () => {
  const text = 'Bring the blue tent, two lamps and whatever else the children need for the night. '.repeat(3);
  for (const height of [60, 100, 400]) {
    const svg = draw(board([card('a', { text, width: 260, height })]));
    const lines = [...svg.matchAll(/ y="([\d.]+)" style="[^"]*">([^<]+)<\/text>/g)];
    expect(lines.map(([, , words]) => words).join(' ')).toBe(text.trim());
    // The card starts at 0, so its height is also its lower edge, which the last baseline must not
    // reach.
    expect(Number(lines.at(-1)?.[1])).toBeLessThan(height);
    expect(svg.includes('font-size:')).toBe(height < 400);
  }
});

test('a board that is broken or hostile is drawn as far as it makes sense', () => {
  const bad = '"><script>';
  // The card names the very board it is on, so drawing its contents would never end.
  const itself = card('p', { type: 'file', file: 'b.canvas', portal: true });
  const nodes = [null, card('x', { x: bad }), card('a', { text: bad, color: bad }), card('n', { text: 5 }), itself];
  const edges = [edge('a', 'x'), edge('a', 'p', { label: bad, fromSide: bad })];
  const ink = [stroke('s', { points: '*' }), stroke('t', { size: bad, opacity: bad, tool: 'highlighter' })];
  expect(draw({ nodes, edges, orvu: { ink } })).not.toMatch(/<script|NaN|undefined/);
});

test('the map of a note has its links on the right and its backlinks on the left', () => {
  const notes = { 'in.md': '[[note]]', 'note.md': '[[out]] [[nowhere]]', 'out.md': '' };
  for (const note of Object.entries(notes)) page.call('write', note);
  page.call('canvasFromNotes', ['map.canvas', '{"from_note":"note.md","depth":1}', '']);
  const text = String(page.call('readText', ['map.canvas']));
  // `nowhere` has no file and gets no card. The note itself comes first, in the middle.
  expect(JSON.parse(text).nodes).toMatchObject([{ x: 0 }, { file: 'out.md', x: 560 }, { file: 'in.md', x: -560 }]);
  expect(page.call('canvasFormat', [text])).toBe(text);
});

test('a board is written with one record a line, like those of other programs', () => {
  const text = `{
	"nodes":[
		{"id":"a","type":"text","text":"1\\n2","x":0,"y":0,"width":9,"height":9,"styleAttributes":{"shape":"pill"}},
		null,
		{"id":"b","type":"file","file":"b.md","x":0,"y":0,"width":9,"height":9}
	],
	"edges":[],
	"metadata":{"version":"1.0-1.0","frontmatter":{}},
	"orvu":{
		"version":1,
		"ink":[
			{"id":"s","points":""}
		]
	}
}`;
  // Parsing and writing again drops all line breaks and tabs, so the layout must come from the
  // formatter alone.
  expect(page.call('canvasFormat', [JSON.stringify(JSON.parse(text))])).toBe(text);
});
