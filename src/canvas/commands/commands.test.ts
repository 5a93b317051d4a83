/*
 * Runs the board commands on small boards and checks what they leave behind. A test opens a
 * session on a board built by the record helpers, calls commands on it, then compares the stored
 * document, the selection and session signals such as `editing` and `search`. Files and toasts go
 * through shared helpers, so a test can also read a written file back or make a write fail. The
 * expected coordinates rest on the helper's default card, which is 100 by 100 at the origin.
 */
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, card, edge, idsOf, stroke } from '../../../tests/support/boardRecords';
import { openTestSession } from '../../../tests/support/testSession';
import { dirName } from '../../shared/pathParts';
import { fileStemFromText } from '../../shared/text/fileTitles';
import { currentToast } from '../../shared/toast/toast';
import { patchCanvasSettings } from '../boardSettings';
import { parseCanvasText } from '../document/canvasText';
import { nearestSide } from '../geometry/nearest';
import { portalOffset } from '../scene/portals';
import type { BoardSession } from '../session';
import { addFileCards, addGroup, addTextCard } from './addCards';
import { convertCardToNote, encapsulateSelection } from './cardFiles';
import { addSiblingCard, cloneCard, selectNearestCard } from './connectedCards';
import { selectItems, selectNodes } from './editBoard';
import { moveLayer, pinLayer, toggleGroupCollapsed } from './layers';
import { endPresentation, nextSlide, setStartSlide, startPresentation, stepSlide } from './presentation';
import { pullLinks } from './pullLinks';
import { goToSearchMatch, searchBoard } from './search';
import { deleteSelection, duplicateSelection, nudgeSelection } from './selection';

/**
 * Peeks again at each call, because an edit puts a new document in the store and a kept one would
 * show the old state.
 */
const docOf = ({ store }: BoardSession) => store.doc.peek();
const selected = ({ store }: BoardSession) => [...store.selection.peek().nodes];
/**
 * Reaches from -10 to 190 on both axes, so it holds a default card at the origin but not one at x
 * 900.
 */
const group = card('g', { type: 'group', x: -10, y: -10, width: 200, height: 200 });

// The card is 260 by 60, so centring it on 15,15 puts its corner at 15 - 130 = -115 and 15 - 30 =
// -15. The nearest multiples of 20 are -120 and -20.
test.each([
  [true, { x: -120, y: -20 }],
  [false, { x: -115, y: -15 }],
])('with grid snapping %s a new card is centred on its point, selected and open', (snapGrid, place) => {
  const session = openTestSession(board([]));
  patchCanvasSettings({ snapGrid });
  const id = addTextCard(session, { x: 15, y: 15 });
  expect(docOf(session).nodes).toEqual([{ id, type: 'text', text: '', ...place, width: 260, height: 60 }]);
  expect([selected(session), session.editing.value]).toEqual([[id], id]);
});

// Cards of 400 with gaps of 40 make three columns 1280 wide and two rows 840 high. Half of that is
// 640 and 420, so the block centred there starts at 0,0 and steps by 440.
test('five files make three columns, and a group goes behind them', () => {
  const session = openTestSession(board([]));
  addFileCards(session, [...'abcde'], { x: 640, y: 420 });
  expect(session.store.undoLabel()).toBe('Add files');
  addGroup(session, { x: 0, y: 0 });
  const shown = docOf(session).nodes.map(({ type, x, y }) => (type === 'group' ? type : `${x} ${y}`));
  expect(shown).toEqual(['group', '0 0', '440 0', '880 0', '0 440', '440 440']);
});

test('the sibling of a card reached from above stands on its right, joined the same way', () => {
  const sides = { fromSide: 'bottom', toSide: 'top' };
  const session = openTestSession(board([card('p'), card('a', { y: 300 })], [edge('p', 'a', sides)]));
  // An edited card counts as the focused one even when nothing is selected.
  session.editing.value = 'a';
  const id = addSiblingCard(session);
  // x is 0 + 100 plus the sibling gap of 20. y is 300 + 20, since a card 60 high is centred beside
  // one 100 high.
  expect(docOf(session).nodes[2]).toMatchObject({ id, x: 120, y: 320, width: 100, height: 60 });
  expect(docOf(session).edges[1]).toMatchObject({ fromNode: 'p', toNode: id, ...sides });
  expect(session.editing.value).toBe(id);
});

test('a clone is the whole card without its provenance', () => {
  const look = { type: 'link', url: 'https://example.org', color: '2' };
  const session = openTestSession(board([card('a', { ...look, orvu: { by: 'x', at: 1 } })]));
  selectNodes(session, ['a']);
  const id = cloneCard(session, 'down') ?? '';
  // `toEqual` would fail on a leftover `orvu`. The y of 140 is the height of 100 plus a gap of 40.
  expect(docOf(session).nodes[1]).toEqual(card(id, { ...look, y: 140 }));
});

test('arrows prefer the card in line, and the nearest side of equals is the top', () => {
  // By plain distance `aside` is nearer, about 233 between centres against 480, so alignment has
  // to outweigh distance for `ahead` to win.
  const session = openTestSession(board([card('a'), card('aside', { x: 120, y: 200 }), card('ahead', { x: 480 })]));
  selectNodes(session, ['a']);
  selectNearestCard(session, 'right');
  expect(selected(session)).toEqual(['ahead']);
  // The point is 5 from the top and 5 from the left, so this is a tie.
  expect(nearestSide(card('a'), { x: 5, y: 5 })).toBe('top');
});

test('a group is nudged and duplicated with what it holds, but deleted alone', () => {
  const session = openTestSession(board([group, card('a'), card('far', { x: 900 })], [edge('a', 'far')]));
  selectNodes(session, ['g']);
  // Ten nudges in a row merge into one undo step: the first undo below takes them all back and the
  // second finds nothing.
  for (let count = 0; count < 10; count++) nudgeSelection(session, 1, 0);
  expect(docOf(session).nodes.map(({ x }) => x)).toEqual([0, 10, 900]);
  expect([session.store.undo(), session.store.undo()]).toEqual(['Nudge', null]);
  const copies = duplicateSelection(session);
  expect([...copies.keys()]).toEqual(['g', 'a']);
  selectNodes(session, ['g']);
  deleteSelection(session);
  expect(idsOf(docOf(session).nodes)).toEqual(['a', 'far', ...copies.values()]);
});

// The cards a, b and c lie on the same spot, while far starts at x 100, where they end, and so
// does not overlap them. Moving a forward therefore passes far as well and lands just after b. A
// null order means that no undo step was made.
test.each([
  ['forward', 'a', 'far b a c'],
  ['backward', 'c', 'a far c b'],
  ['forward', 'far', null],
  ['front', 'c', null],
  ['back', 'c', 'c a far b'],
] as const)('moving %s the card %s gives %s', (step, id, order) => {
  const session = openTestSession(board([card('a'), card('far', { x: 100 }), card('b'), card('c')]));
  moveLayer(session, [id], step);
  expect(session.store.canUndo.value ? idsOf(docOf(session).nodes).join(' ') : null).toBe(order);
});

test('cards are pinned above the highest other, and a collapsing group deselects what it hides', () => {
  const session = openTestSession(
    board([group, card('a'), card('top', { x: 900, zIndex: 4 })], [], [stroke('s', { x: 50, y: 50 })]),
  );
  pinLayer(session, ['g', 'a'], true);
  // Both chosen cards get one more than the 4 of `top`, and share that value.
  expect(docOf(session).nodes.map(({ zIndex }) => zIndex)).toEqual([5, 5, 4]);
  selectItems(session, { nodes: ['g', 'a'], strokes: ['s'] });
  toggleGroupCollapsed(session, 'g');
  expect([selected(session), session.store.selection.value.strokes.size]).toEqual([['g'], 0]);
});

test('search finds names and labels from top to bottom, not what is hidden, and wraps around', () => {
  const cards = [card('f', { type: 'file', file: 'x/Plans.md', y: 400 }), card('h', { text: 'plan' }), card('t')];
  const session = openTestSession(board(cards, [edge('t', 'f', { label: 'Planning' })]));
  // The edge comes first because its label lies between the two cards, above `f`. The text of `h`
  // matches too, but its id is passed as hidden.
  expect(idsOf(searchBoard(docOf(session), ' PLAN ', new Set('h')))).toEqual(['tf', 'f']);
  session.search.value = { query: 'plan', index: 0 };
  goToSearchMatch(session, -1);
  // Nothing is hidden in this session, so the matches are h, tf and f, and one step back from
  // index 0 wraps to 2.
  expect([session.search.value.index, session.flash.value?.id]).toEqual([2, 'f']);
});

test('a presentation follows labelled edges first, changes nothing, and gives the view back', () => {
  const edges = [edge('s', 'b', { label: 'b' }), edge('s', 'u'), edge('s', 'a', { label: 'a' })];
  const session = openTestSession(
    board(
      [...'abus'].map((id) => card(id)),
      edges,
    ),
  );
  // Each string spells the visited ids. The first, second and third stay at s take its edges in
  // turn, while a has no outgoing edge and gives null.
  const walks = ['s', 'sas', 'sasbs', 'sa'].map((visited) => nextSlide(docOf(session), [...visited]));
  expect(walks).toEqual(['a', 'b', 'u', null]);

  // All cards share one place, so without a start slide the show would begin at a, the first in
  // the file.
  setStartSlide(session, 's');
  session.tool.value = 'pen';
  const view = session.camera.view.value;
  startPresentation(session);
  // The step back does nothing on the first slide, the next one goes to a, and the last finds no
  // edge and leaves the path as it was.
  for (const step of [-1, 1, 1] as const) stepSlide(session, step);
  expect(session.presentation.value?.visited).toEqual(['s', 'a']);
  expect(addTextCard(session, { x: 0, y: 0 })).toBeNull();
  // Moves the view away, so that the check below proves it was restored.
  session.camera.panBy(50, 50);
  endPresentation(session);
  expect([session.camera.view.value, session.tool.value]).toEqual([view, 'pen']);
});

test('pulling links adds each linked note once', () => {
  // Only one of the four links can add a card: the second repeats the first, Nowhere has no file
  // and Hub is the card itself.
  host.files.write('Hub.md', '[[Spoke]] [[Spoke]] [[Nowhere]] [[Hub]]');
  host.files.write('Spoke.md', '');
  const session = openTestSession(board([card('a', { type: 'file', file: 'Hub.md' })]));
  pullLinks(session, 'a', 'out');
  expect(docOf(session).nodes).toMatchObject([{ x: 0 }, { id: selected(session)[0], file: 'Spoke.md', x: 200 }]);
  pullLinks(session, 'a', 'out');
  expect(currentToast.value?.text).toBe('No outgoing links to add');
});

test('an encapsulated selection is a new board, whose file follows undo and redo unless it was edited', () => {
  const cards = [card('a', { text: '# My: plan?', x: 300, y: 300 }), card('out')];
  const session = openTestSession(board(cards, [edge('a', 'out')], [stroke('s', { x: 320, y: 320 })]));
  const file = `${dirName(session.path)}/My plan.canvas`;
  selectNodes(session, ['a']);
  encapsulateSelection(session);
  // The edge crossed the border of the selection, so the portal keeps it, naming its inner end by
  // portal id and card id. The portal is the selected card by now.
  const interdimensionalEdges = [{ fromNode: `acportal||${selected(session)[0]}||a`, toNode: 'out' }];
  expect(docOf(session).nodes).toMatchObject([{ id: 'out' }, { file, portal: true, x: 250, interdimensionalEdges }]);
  // Positions in the new file count from the card's old corner at 300, so the stroke from 320
  // lands at 20. It came along although only the card was selected.
  expect(parseCanvasText(host.files.read(file))).toMatchObject({ nodes: [{ x: 0 }], orvu: { ink: [{ x: 20 }] } });
  session.store.undo();
  expect(host.files.exists(file)).toBe(false);
  session.store.redo();
  // One added space makes the file differ from what the command wrote, which is enough for undo to
  // keep it.
  host.files.write(file, `${host.files.read(file)} `);
  session.store.undo();
  expect(host.files.exists(file)).toBe(true);
});

test('in a new canvas, ink above the cards lies in sight, and the cards where they were', () => {
  const session = openTestSession(board([card('a', { x: 300, y: 300 })], [], [stroke('s', { x: 300, y: 180 })]));
  session.store.select({ nodes: new Set(['a']), edges: new Set(), strokes: new Set(['s']) });
  encapsulateSelection(session);
  // The default throws when the board has no node, and lets the type exclude undefined.
  const [portal = expect.unreachable()] = docOf(session).nodes;
  const sub = parseCanvasText(host.files.read(`${portal.file}`));
  const { dx, dy } = portalOffset(portal, sub);
  // A precision of -1 accepts a difference below 5, so the card may shift slightly but not by the
  // 120 that the ink stands above it.
  expect((sub.nodes[0]?.x ?? 0) + dx).toBeCloseTo(300, -1);
  expect((sub.nodes[0]?.y ?? 0) + dy).toBeCloseTo(300, -1);
});

test('a card becomes a note only once that is written', () => {
  const session = openTestSession(board([card('a', { text: 'Pears\nripe', styleAttributes: { shape: 'pill' } })]));
  const file = `${dirName(session.path)}/Pears.md`;
  // Fails one write only: the same conversion succeeds further down without a reset.
  host.fail('write', 'disk full');
  expect(convertCardToNote(session, 'a')).toBeNull();
  expect([currentToast.value?.text, session.store.canUndo.value]).toEqual([
    `Could not create ${file}: disk full`,
    false,
  ]);
  convertCardToNote(session, 'a');
  // The note takes over the whole text, and the card loses both its text and its style.
  expect([docOf(session).nodes, host.files.read(file)]).toEqual([[card('a', { type: 'file', file })], 'Pears\nripe']);
});

// A first line of nothing but marks is passed over for the next one, characters unfit for a file
// name become spaces or go, and blank text gives the fallback.
test.each([
  ['- [ ]\n> ../a/b.', 'a b'],
  ['1. [[x|y]]', 'x y'],
  [' \n', 'Card'],
])('the text %j names a file %j', (text, stem) => {
  expect(fileStemFromText(text, 'Card')).toBe(stem);
});
