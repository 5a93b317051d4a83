/*
 * Checks reading, changing and comparing boards on small records built in memory. Texts go through
 * `parseCanvasText`, edits are chained on the result, and the outcome is compared as text or by
 * keys where order counts. Where a record or document has to stay, identity is compared, since an
 * equal copy would pass otherwise.
 */
import { expect, test } from 'vitest';
import '../../../tests/support/pageHost';
import { board, card, edge, idsOf, stroke } from '../../../tests/support/boardRecords';
import { firstPlainLine } from '../../shared/text/fileTitles';
import { CanvasParseError, parseCanvasText } from './canvasText';
import { diffCanvas } from './diffCanvas';
import {
  addCanvasItems,
  appendStrokes,
  deleteCanvasItems,
  patchCanvasMetadata,
  patchEdges,
  patchNodes,
  patchStrokes,
  reorderNodes,
  styleAttributesPatch,
} from './editCanvas';
import { canvasFlag, mostFrequentAuthor, parseCanvasColor, placedNodes, zOrderedNodes } from './readCanvas';

// In the second text `edges` keeps its place, since the parsed value is spread first, and the
// missing `nodes` follows at the end.
test.each([
  [' \n', '{"nodes":[],"edges":[]}'],
  ['\uFEFF{"own":1,"edges":[]}', '{"own":1,"edges":[],"nodes":[]}'],
])('%j is a board', (text, json) => {
  expect(JSON.stringify(parseCanvasText(text))).toBe(json);
});

// Three of these parse but are no objects, one breaks off, and the last has an object as its
// `nodes`, which an empty list would wipe.
test.each(['[]', 'null', '3', '{"nodes":[', '{"nodes":{"a":{}}}'])('%j is no board', (text) => {
  expect(() => parseCanvasText(text)).toThrow(CanvasParseError);
});

test('what is not understood survives every change, in its place', () => {
  // Only the first record of an id is indexed, so the doubled `a` must come through the patches of
  // `a` untouched.
  const odd = [null, 7, { type: 'text' }, card('alien', { type: 'clock' }), card('a', { text: 'doubled' })];
  const text = JSON.stringify({
    own: 1,
    nodes: [card('a', { mine: { deep: true }, styleAttributes: { glow: 'yes' } }), ...odd],
    edges: [null, edge('a', 'nothing')],
    orvu: { version: 1, later: [] },
    last: 2,
  });
  let doc = addCanvasItems(parseCanvasText(text), [card('b')], [edge('a', 'b')]);
  doc = patchNodes(appendStrokes(doc, [stroke('s')]), { a: { text: 'new' } });
  doc = patchStrokes(patchEdges(doc, { ab: { label: 'x' } }), { s: { x: 3 } });
  expect(idsOf(placedNodes(doc))).toEqual(['a', 'b']);
  // The edge `ab` is not named here, but goes because it ends at `b`. The `orvu` block stays, as
  // it still holds `later`.
  doc = deleteCanvasItems(reorderNodes(doc, ['b'], 'back'), ['b', 's']);
  expect(JSON.stringify(patchNodes(doc, { a: { text: undefined } }))).toBe(text);
});

test('a patch rounds places, and drops provenance and old names', () => {
  const doc = board([card('g', { isCollapsed: false, orvu: { by: 'Ann', at: 1 } }), card('b')]);
  // Halves round up: 10.5 gives 11 and -2.5 gives -2.
  const { nodes } = patchNodes(doc, new Map([['g', { collapsed: true, x: 10.5, y: -2.5 }]]));
  expect(nodes[0]).toEqual(card('g', { x: 11, y: -2, collapsed: true }));
  expect(nodes[1]).toBe(doc.nodes[1]);
  expect(canvasFlag(card('g', { isCollapsed: true }), 'collapsed')).toBe(true);
  // The old name is read only where the new one is undefined, and the number 1 is not the boolean
  // true.
  expect(canvasFlag(card('g', { isCollapsed: true, collapsed: 1 }), 'collapsed')).toBe(false);
});

test('a change that finds nothing gives the same document', () => {
  const doc = board([card('a')]);
  const changed = [patchNodes(doc, { x: {} }), deleteCanvasItems(doc, ['x']), reorderNodes(doc, [], 'front')];
  for (const same of [...changed, appendStrokes(doc, []), patchStrokes(doc, { x: {} })]) expect(same).toBe(doc);
});

test('new blocks have their places, and empty ones go', () => {
  const doc = parseCanvasText('{"nodes":[],"edges":[],"own":1}');
  const inked = appendStrokes(doc, [stroke('s')]);
  const keys = Object.keys(patchCanvasMetadata(inked, { startNode: 'a' }));
  // `orvu` is put right after `edges`, ahead of `own`, and `metadata` before everything.
  expect(keys).toEqual(['metadata', 'nodes', 'edges', 'orvu', 'own']);
  // Without ink the new block holds only its version, so the key itself goes; one left as
  // undefined would fail the strict comparison.
  expect(deleteCanvasItems(inked, ['s'])).toStrictEqual(doc);
  const centred = card('a', { styleAttributes: { textAlign: 'center' } });
  const patch = styleAttributesPatch(centred, { textAlign: 'left' });
  expect(patchNodes(board([centred]), { a: patch }).nodes).toStrictEqual([card('a')]);
});

test('a difference names what came, changed and went, and who did most of it', () => {
  const by = (name: string) => ({ orvu: { by: name, at: 1 } });
  const before = board([card('a'), card('b'), card('c')], [], [stroke('s')]);
  const after = board([card('a'), card('b', by('Ann')), card('d', by('Bo'))], [edge('a', 'd', by('Bo'))]);
  expect(diffCanvas(before, after)).toEqual({ added: ['d', 'ad'], changed: ['b'], removed: ['c', 's'] });
  // `d` and `b` tie at one each, and Ann wins because `b` comes first in the board, whatever the
  // order of the ids. With the edge `ad` Bo has two.
  expect([['a'], ['d', 'b'], ['b', 'd', 'ad']].map((ids) => mostFrequentAuthor(after, ids))).toEqual([
    null,
    'Ann',
    'Bo',
  ]);
});

test('colours, layers and titles are read as far as they make sense', () => {
  const colours = ['6', '#AbC', '7', '#12345', 3].map(parseCanvasColor);
  expect(colours).toEqual([{ preset: 6 }, { hex: '#AbC' }, null, null, null]);
  // The text '9' counts as layer 0, so `b` and `c` keep their order below `a`.
  expect(idsOf(zOrderedNodes([card('a', { zIndex: 1 }), card('b', { zIndex: '9' }), card('c')]))).toEqual([
    'b',
    'c',
    'a',
  ]);
  expect(['\n## \n - Soup \nmore', '12) Two', '#tag', ''].map(firstPlainLine)).toEqual(['Soup', 'Two', '#tag', '']);
});
