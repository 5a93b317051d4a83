/*
 * Checks what is drawn of a board, what focus covers and what a portal shows, on small boards made
 * from record helpers. Scene tests hold the document and selection in signals and read the
 * computed lists again after the camera or document changes. Focus and portal tests call their
 * functions directly. The expected numbers rely on a plain card being 100 by 100 at the origin.
 */
import { signal } from '@preact/signals';
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, card, edge, idsOf, stroke } from '../../../tests/support/boardRecords';
import type { CanvasFile } from '../../bridge/records/boards';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { Camera } from '../camera';
import { patchNodes } from '../document/editCanvas';
import { crossBoardRef } from '../document/readCanvas';
import { strokeBounds } from '../ink/strokes';
import { emptyCanvasSelection } from '../store/CanvasStore';
import { contentBounds, createBoardScene } from './boardScene';
import { focusScope } from './focusScope';
import { portalPreview, resolvePortalEdges } from './portals';

setVaultSettings(host.initOptions());

const selecting = (...ids: string[]) => ({ ...emptyCanvasSelection, nodes: new Set(ids) });
/**
 * At size 200 it spans -50 to 150 on both axes, which holds a plain card but not one at x = 500.
 */
const group = (id: string, size: number, fields = {}) =>
  card(id, { type: 'group', x: -50, y: -50, width: size, height: size, ...fields });

function sceneOf(doc: CanvasFile, selection = emptyCanvasSelection) {
  const camera = new Camera(null);
  return { camera, ...createBoardScene({ doc: signal(doc), selection: signal(selection) }, camera) };
}

test('only what is near is drawn, and a short pan changes no list', () => {
  const cards = [card('a'), card('b'), card('l', { x: -9000 }), card('r', { x: 9000 }), card('s', { x: 9200 })];
  const { camera, nodes, edges } = sceneOf(board(cards, [edge('l', 'r'), edge('r', 's')]), selecting('a'));
  expect(idsOf(nodes.value)).toEqual(['b', 'l', 'r', 's', 'a']);
  // Before a size is set, all five cards are listed, the selected one last. Now the far cards drop
  // out, yet `lr` stays, as it crosses the view on its way from -9000 to 9000.
  camera.size.value = { width: 390, height: 800 };
  const near = nodes.value;
  expect([idsOf(near), idsOf(edges.value)]).toEqual([['b', 'a'], ['lr']]);
  camera.panBy(-30, -30);
  // `toBe` wants the very same array; a rebuilt list with equal content would fail.
  expect(nodes.value).toBe(near);
  camera.panBy(-9000, 0);
  expect(idsOf(nodes.value)).toEqual(['r', 's']);
});

test('an edge comes into sight with a card that is moved there', () => {
  const doc = signal(board([card('a', { x: 9000 }), card('b', { x: 9200 })], [edge('a', 'b')]));
  const camera = new Camera(null);
  camera.size.value = { width: 390, height: 800 };
  const { edges } = createBoardScene({ doc, selection: signal(emptyCanvasSelection) }, camera);
  const shownAt = (x: number) => {
    doc.value = patchNodes(doc.value, { b: { x } });
    return idsOf(edges.value);
  };
  // The steps run in order on one document: the edge shows while b is at 0, though a stays at
  // 9000.
  expect([9300, 0, 9300].map(shownAt)).toEqual([[], ['ab'], []]);
});

test('cards without a place, doubled ids and edges to nothing are left out', () => {
  const cards = [card('a'), card('a', { x: 900 }), card('b', { x: undefined }), card('c', { type: 'clock', x: 900 })];
  const doc = board(cards, [edge('a', 'b'), edge('a', 'gone')], [stroke('s', { x: 'left' })]);
  const { nodes, edges } = sceneOf(doc);
  expect([nodes.value, edges.value]).toEqual([[card('a')], []]);
  // Counting either card at x = 900 would make this 1000 wide.
  expect(contentBounds(doc)).toEqual({ x: 0, y: 0, width: 100, height: 100 });
});

test('the largest collapsed group hides all inside it, and takes over its edges', () => {
  const groups = [group('inner', 200, { collapsed: true }), group('outer', 400, { isCollapsed: true })];
  const cards = [...groups, card('a'), card('b'), card('c', { x: 900 })];
  const scene = sceneOf(board(cards, [edge('a', 'b'), edge('a', 'c')], [stroke('s')]));
  // `ab` has both ends inside `outer` and vanishes; `ac` leads out of it and stays.
  expect([scene.groups.value, scene.nodes.value, scene.edges.value].map(idsOf)).toEqual([['outer'], ['c'], ['ac']]);
  expect([...scene.collapse.value.counts]).toEqual([['outer', 4]]);
});

test('focus takes in what a group holds and its neighbours, but not theirs', () => {
  const cards = [group('g', 200), card('a'), card('b', { x: 500 }), card('c', { x: 900 })];
  const doc = board(cards, [edge('a', 'b'), edge('b', 'c')], [stroke('s')]);
  expect(focusScope(doc, selecting('g'), strokeBounds)).toEqual(new Set(['g', 'a', 's', 'ab', 'b']));
  expect(focusScope(doc, emptyCanvasSelection, strokeBounds)).toBeNull();
});

test('an edge into a portal ends at the card inside it', () => {
  // Just the first end resolves: the others name another portal, have a third part, or match no
  // outer card.
  const ends = [crossBoardRef('p', 'in'), crossBoardRef('other', 'in'), crossBoardRef('p', 'in||more'), 'gone'];
  const portal = card('p', { x: 1000, interdimensionalEdges: [null, ...ends.map((end) => edge('a', end))] });
  const resolved = resolvePortalEdges(board([card('a'), portal]), portal, board([card('in', { x: -30, y: 70 })]));
  // The inner corner (-30, 70) and the margin of 50 give dx = 1000 + 30 + 50 = 1080 and dy = 0 -
  // 70 + 50 = -20, so the card lands at (1050, 50).
  expect(resolved.map(({ to }) => to)).toEqual([{ x: 1050, y: 50, width: 100, height: 100 }]);
});

test('a portal takes the picture out of a page, and nothing that runs', () => {
  expect(portalPreview(board([card('a', { text: 'Soup' })]), 'b.canvas')).toMatchObject({
    vb: [-20, -20, 140, 140],
    html: expect.stringMatching(/^<svg.*var\(--orvu-text-1\).*Soup/),
  });
  const page = '<p>Hello</p><svg viewBox="1 2 3 4" onload="a()"><script>a()</script></svg>';
  host.answer('canvasStatic', () => page);
  // The preview cache goes by document object, so a new board is needed for the answer set above
  // to be used.
  const { html, vb } = portalPreview(board([]), 'b.canvas');
  expect([html, vb]).toEqual(['<svg viewBox="1 2 3 4"></svg>', [1, 2, 3, 4]]);
});
