/*
 * Plays finger, stylus and mouse gestures on small boards and checks the document, the selection,
 * the transient signals and the names of the undo steps. Boards open with their coordinates lined
 * up with the page's pixels, so a card's numbers tell directly where to press. `swipe` runs a
 * whole gesture including the lift, whereas `fingerAlong` leaves the finger down so that the state
 * in the middle of a drag can be seen. The host and the snapping settings are reset before each
 * test, since the expected numbers depend on both snaps being on.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { patchCanvasSettings } from '../../src/canvas/boardSettings';
import { orvuContent } from '../../src/shell/orvuContent';
import {
  cancelTouch,
  fingerAlong,
  keyBits,
  openAtOrigin,
  pinchFrom,
  type Spot,
  secondFinger,
  stylus,
  swipe,
  taps,
  undoAll,
} from '../support/boardHands';
import { edge, stroke } from '../support/boardRecords';
import { card, shown, touch } from '../support/testBoard';
import { restingPlace, startPage } from '../support/testPage';

/**
 * Covers x 40 to 160 and y 100 to 200, with "b" at y 400 to 500 below it. Spots in the tests
 * follow from this: [163, 203] is just outside the lower right corner, [100, 204] is at the dot of
 * the bottom side, and [100, 300] is halfway between the cards.
 */
const a = card('a', 40, 100, { width: 120 });
const b = card('b', 40, 400, { width: 120 });
const two = { nodes: [a, b], edges: [] };
const onA: Spot = [100, 150];

beforeAll(() => void startPage());
beforeEach(() => {
  // Settings outlive a board, so a test that relied on the previous one's snapping would depend on
  // the order of the tests.
  host.reset();
  patchCanvasSettings({ snapGrid: true, snapObjects: true, penMode: 'off' });
});

test('a dragged card lines up with another or with the grid, and is saved as one step', async () => {
  const session = await openAtOrigin(two);
  // The finger travels 124 and 67, which would put the card at 164, 167. Horizontally its left
  // edge catches the right edge of "b" at 160, and vertically it goes to the grid line at 160.
  await fingerAlong(onA, [150, 180], [224, 217]);
  // The guide runs from the top of the moved card at 160 to the bottom of "b" at 500. It is there
  // only while the finger is down.
  expect(session.guides.value).toEqual([{ axis: 'x', at: 160, from: 160, to: 500 }]);
  await touch('touchEnd');
  await expect.poll(() => JSON.parse(host.files.read(session.path)).nodes[0]).toMatchObject({ x: 160, y: 160 });
  expect(session.guides.value).toEqual([]);
  // `undoAll` empties the history and returns the names of the steps, newest first, so one entry
  // proves that the drag was recorded as a single step.
  expect(undoAll(session)).toEqual(['Move']);
  expect(session.store.doc.value).toEqual(two);
});

test('a group takes along the cards and ink inside it', async () => {
  // The group reaches from 20 to 280 and from 80 to 320, so it encloses "a" and the stroke but not
  // "b". All that is inside moves by the same 40 and 20, and "b" must equal its original.
  const group = card('g', 20, 80, { type: 'group', width: 260, height: 240 });
  const { store } = await openAtOrigin({ nodes: [group, a, b], orvu: { ink: [stroke('s', { x: 60, y: 260 })] } });
  await swipe([240, 280], [280, 300]);
  expect(store.doc.value).toMatchObject({
    nodes: [{ x: 60 }, { x: 80, y: 120 }, b],
    orvu: { ink: [{ x: 100, y: 280 }] },
  });
});

test('a collapsed group opens for what is put into its place, which looks free', async () => {
  const group = card('g', 20, 380, { type: 'group', width: 300, height: 240, collapsed: true });
  const session = await openAtOrigin({ nodes: [group, a, card('in', 40, 500, { width: 120 })], edges: [] });
  const isClosed = () => session.store.doc.value.nodes[0]?.collapsed === true;
  // The drop moves "a" down by 370 into the area of the closed group. Opening the group belongs to
  // the same step as the move, so one undo closes it again.
  await swipe(onA, [100, 350], [100, 520]);
  expect(isClosed()).toBe(false);
  expect(undoAll(session)).toEqual(['Move']);
  expect(isClosed()).toBe(true);
  // Passes over the group but lets go above it. Only the place of the drop may open a group, not
  // the way there.
  await swipe(onA, [100, 520], [100, 180]);
  expect(isClosed()).toBe(true);
  // The spot lies in the group's area, to the right of the hidden card "in", which ends at 160.
  // Two taps write a new card there as on empty board, and the group has to open to show it.
  await taps([
    [180, 520],
    [180, 520],
  ]);
  expect(isClosed()).toBe(false);
  await shown('.orvu-canvas-card-editor .cm-content:focus');
});

test('Alt moves a copy, Shift along one axis', async () => {
  const session = await openAtOrigin(two);
  // The mouse moves 140 across and 40 down. Shift keeps the longer axis only, so the copy lands at
  // 180, 100, while Alt leaves "a" where it was.
  await stylus([onA, [240, 190]], { pointerType: 'mouse', modifiers: keyBits.alt | keyBits.shift });
  expect(session.store.doc.value.nodes).toMatchObject([a, b, { text: 'a', x: 180, y: 100 }]);
  expect(undoAll(session)).toEqual(['Duplicate']);
});

/**
 * Each entry takes the spot where the finger rests. Only the second finger needs it, and the
 * others ignore it.
 */
const interruptions = {
  'a second finger': (x: number, y: number) => secondFinger([x, y]),
  'a cancelled touch': cancelTouch,
  // Escape ends the gesture on the board, but the simulated finger is still down and has to be
  // taken away before the next drag can begin.
  Escape: () => userEvent.keyboard('{Escape}').then(cancelTouch),
};
/**
 * Each row gives the expected gesture, the tool, the spot to start from and the undo steps left
 * afterwards. An interrupted move or resize stays in the history as an ordinary step that can be
 * undone, while the other gestures leave none.
 */
const drags = [
  ['move', 'select', onA, ['Move']],
  ['resize', 'select', [163, 203], ['Resize']],
  ['connect', 'connect', onA, []],
  ['marquee', 'select', [300, 80], []],
  ['text-tool', 'text', [300, 80], []],
  ['draw', 'pen', [300, 80], []],
  ['lasso', 'lasso', [300, 80], []],
] as const;

test.each(Object.entries(interruptions))(
  '%s leaves the board whole in the middle of any drag',
  async (_, interrupt) => {
    for (const [gesture, tool, from, steps] of drags) {
      const session = await openAtOrigin(two);
      // A tap that selects "a", so that its corner can be grabbed in the resize row. It comes
      // before the tool is set, as other tools would treat the tap differently.
      await swipe(onA);
      session.tool.value = tool;
      await fingerAlong(from, [240, 300]);
      // Makes sure the intended gesture is really running; otherwise the checks after the
      // interruption would pass without proving anything.
      expect(session.gesture.value).toBe(gesture);
      await interrupt(240, 300);
      await expect.poll(() => session.gesture.value).toBeNull();
      const { marquee, draft, hover, inkPreview, lasso, guides } = session;
      // All traces that a drag shows while it runs must be gone, whichever gesture it was, so that
      // nothing stays painted on the board.
      expect([marquee, draft, hover, inkPreview, lasso].map(({ value }) => value)).toEqual(Array(5).fill(null));
      expect(guides.value).toEqual([]);
      expect(undoAll(session)).toEqual(steps);
      expect(session.store.doc.value).toEqual(two);
    }
  },
);

test.each([
  ['moves nothing', 'select', onA],
  ['erases nothing', 'eraser', [100, 300]],
  ['leaves the selection', 'select', [300, 80]],
] as const)('the first finger of a pinch %s', async (_, tool, from) => {
  const ink = [stroke('s', { x: 100, y: 300 })];
  const { store, tool: current } = await openAtOrigin({ ...two, orvu: { ink } });
  // Selects "b" first, so that a pinch which clears or changes the selection is noticed.
  await swipe([100, 450]);
  const [doc, selection] = [store.doc.value, store.selection.value];
  current.value = tool;
  await pinchFrom(from, [from[0] + 50, from[1] + 50]);
  // Identity and not equality: the first finger must not even cause an equal copy of the document.
  expect(store.doc.value).toBe(doc);
  expect(store.selection.value).toEqual(selection);
  expect(store.canUndo.value).toBe(false);
});

test('the marquee takes what it overlaps, but not what a collapsed group hides; a tap then picks one', async () => {
  const group = card('g', 20, 380, { type: 'group', height: 200, collapsed: true });
  const ink = [stroke('s', { x: 200, y: 260 }), stroke('hidden', { x: 60, y: 540 })];
  const { store } = await openAtOrigin({ nodes: [group, a, b], orvu: { ink } });
  // Drawn from the lower right to the upper left, covering x 100 to 300 and y 150 to 600. It cuts
  // through "a" without enclosing it, and that is enough. It crosses "b" as well, but the closed
  // group hides that card, so only the group is taken.
  await swipe([300, 600], [100, 150]);
  expect(store.selection.value).toEqual({ nodes: new Set(['g', 'a']), edges: new Set(), strokes: new Set(['s']) });
  await swipe([70, 130]);
  expect(store.selection.value).toEqual({ nodes: new Set(['a']), edges: new Set(), strokes: new Set() });
});

// The drag starts at [163, 203]. A travel of 63 each way makes 183 by 163, which snaps to 180 by
// 160. Pulling far past the opposite corner stops at 40 by 40 with x and y unmoved. With the ratio
// of 1.2 the travel of 120 across decides: 240 wide gives 200 high.
test.each<[string, object, Spot, object]>([
  ['to the grid', {}, [226, 266], { width: 180, height: 160 }],
  ['no smaller than a card can be', {}, [10, 60], { x: 40, y: 100, width: 40, height: 40 }],
  ['in its locked ratio', { ratio: 1.2 }, [283, 213], { width: 240, height: 200 }],
])('a corner sizes a card %s', async (_, more, to, sized) => {
  const { store } = await openAtOrigin({ nodes: [{ ...a, ...more }] });
  // The corner can be grabbed only once the card is selected.
  await swipe(onA);
  await swipe([163, 203], to);
  expect(store.doc.value.nodes).toMatchObject([sized]);
});

test('a finger on the face of a small card moves it, whatever its handles cover, and two taps open it', async () => {
  const session = await openAtOrigin({ nodes: [card('a', 100, 300, { width: 260, height: 60 })], edges: [] });
  const { camera, store, editing } = session;
  const { x, y } = camera.view.peek();
  // At this zoom the card is just 78 by 18 px, so handles sized for a finger cover nearly its
  // whole face. The poll below waits until the new view is drawn.
  camera.set({ x: x * 0.3, y: y * 0.3, zoom: 0.3 });
  await expect
    .poll(() => document.querySelector('[data-canvas-node="a"]')?.getBoundingClientRect().height)
    .toBeCloseTo(18);
  const face = () => document.querySelector('[data-canvas-node="a"]')?.getBoundingClientRect() ?? new DOMRect();
  const middle = (): Spot => [face().x + face().width / 2, face().y + face().height / 2];
  await taps([middle()]);
  for (const [part, edge] of [
    [0.5, 0.15],
    [0.5, 0.85],
    [0.02, 0.5],
    [0.97, 0.9],
  ] as const) {
    // Measured anew in each round, because the previous swipe has moved the card.
    const before = face();
    const at: Spot = [before.x + before.width * part, before.y + before.height * edge];
    await swipe(at, [at[0] + 20, at[1] + 30], [at[0] + 30, at[1] + 40]);
    // An unchanged width rules out a resize, and a single card rules out a connection dropped on
    // empty board. The move itself is then proved by the card's new place.
    expect([store.doc.value.nodes.length, store.doc.value.nodes[0]?.width]).toEqual([1, 260]);
    expect(face().y, `${part} ${edge}`).toBeGreaterThan(before.y + 20);
  }
  // Remembered before the editor opens, since editing zooms in to at least 0.7 to make the text
  // legible and Escape has to bring this zoom back.
  const home = camera.view.peek();
  const { y: top } = await restingPlace(() => document.querySelector('[data-canvas-node="a"]') ?? document.body);
  const upperEdge: Spot = [middle()[0], top + 2];
  await taps([upperEdge, upperEdge]);
  expect(editing.value).toBe('a');
  await expect.poll(() => camera.view.value.zoom).toBeGreaterThanOrEqual(0.7);
  await shown('.orvu-canvas-card-editor .cm-focused');
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => camera.view.value.zoom).toBeCloseTo(home.zoom);
});

test('a finger that misses a dot or corner by a little connects or sizes the card, also where that has a link', async () => {
  // Nine links in a row fill the small card, so a press that misses a handle inwards can land on a
  // link and must still go to the handle.
  const text = '[web](https://example.com) '.repeat(9);
  const session = await openAtOrigin({ nodes: [card('a', 100, 300, { width: 180, height: 60, text })], edges: [] });
  await shown('[data-canvas-node="a"] a');
  for (const [handle, gesture] of [
    ['connect-top', 'connect'],
    ['connect-left', 'connect'],
    ['resize-ne', 'resize'],
    ['resize-sw', 'resize'],
  ] as const) {
    // Misses by 7 px on both axes, once to the upper left and once to the lower right, so each
    // handle is tried on both sides.
    for (const miss of [-7, 7]) {
      // Selected through the store and not by a tap, as a tap could hit one of the links.
      session.store.select({ nodes: new Set(['a']), edges: new Set(), strokes: new Set() });
      const { x, y, width } = (await shown(`[data-canvas-handle="${handle}"]`)).getBoundingClientRect();
      const at: Spot = [x + width / 2 + miss, y + width / 2 + miss];
      await fingerAlong(at, [at[0] + 20, at[1] + 30]);
      expect(session.gesture.value, `${handle} ${miss}`).toBe(gesture);
      await cancelTouch();
      await expect.poll(() => session.gesture.value).toBeNull();
      // A cancelled resize stays in the history, so the card has to be put back before the next
      // handle is measured.
      undoAll(session);
    }
  }
});

test('a finger beside a link drags the card', async () => {
  const text = 'See [the web](https://example.com) for more';
  const session = await openAtOrigin({ nodes: [card('a', 100, 300, { width: 260, height: 90, text })], edges: [] });
  const { x, width, bottom } = (await shown('[data-canvas-node="a"] a')).getBoundingClientRect();
  // Starts 8 px below the link and moves 72 px down in all, so the card should get well past y 320
  // from its start at 300.
  await swipe([x + width / 2, bottom + 8], [x + 40, bottom + 40], [x + 60, bottom + 80]);
  expect(session.store.doc.value.nodes[0]?.y).toBeGreaterThan(320);
});

// Browsers let a link be dragged natively and hand its address to the place of the drop, which the
// board must not turn into a card.
test('a mouse that drags a link of a card makes no card of its address', async () => {
  const session = await openAtOrigin({ nodes: [card('a', 100, 300, { text: '[[note]]' })] });
  const link = await shown('[data-canvas-node="a"] a');
  await userEvent.dragAndDrop(link, await shown('.orvu-canvas'), { targetPosition: { x: 200, y: 600 } });
  expect(session.store.doc.value.nodes).toHaveLength(1);
});

test('the menu of a long press keeps the selection, and a finger that slips moves nothing', async () => {
  const { store } = await openAtOrigin(two);
  store.select({ nodes: new Set(['a', 'b']), edges: new Set(), strokes: new Set() });
  // Leaves the finger down. The event sent next stands in for the one that a browser fires after a
  // long press, and it bubbles so that listeners further up receive it.
  await fingerAlong(onA);
  const press = { clientX: onA[0], clientY: onA[1], bubbles: true, cancelable: true };
  document.elementFromPoint(press.clientX, press.clientY)?.dispatchEvent(new PointerEvent('contextmenu', press));
  // A slip of 9 px after the menu has opened must not start a drag, so both cards stay selected
  // and there is nothing to undo.
  await touch('touchMove', { x: onA[0] + 9, y: onA[1] + 9 });
  await touch('touchEnd');
  expect([[...store.selection.value.nodes], store.canUndo.value]).toEqual([['a', 'b'], false]);
  await userEvent.keyboard('{Escape}');
});

test('the caret stays in sight when the on-screen keyboard takes half of the page', async () => {
  const { root } = await openAtOrigin({ nodes: [card('a', 40, 560)], edges: [] });
  await taps([
    [100, 600],
    [100, 600],
  ]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  // Shrinks the board as an on-screen keyboard would. The card at y 560 is then below the visible
  // part, so the board must scroll until the editor's top is within the 360 px.
  if (root) root.style.height = '360px';
  await expect
    .poll(() => document.querySelector('.orvu-canvas-card-editor')?.getBoundingClientRect().top)
    .toBeLessThan(330);
  if (root) root.style.height = '';
});

test('typing into one card renders no other card anew', async () => {
  const { path, store } = await openAtOrigin(two);
  await taps([onA, onA]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  await shown('[data-canvas-node="b"] .orvu-canvas-card-body');
  // Clears the recorded calls after the first drawing, so that only calls caused by the typing are
  // counted.
  host.reset();
  await userEvent.keyboard('x');
  await expect.poll(() => host.files.read(path)).toContain('"ax"');
  // Waits out the whole save, and then one more timer turn, so that a late request to draw "b"
  // would be caught as well.
  await expect.poll(() => store.dirty.value).toBe(false);
  await new Promise((resolve) => setTimeout(resolve));
  expect(host.calls.filter(({ method }) => method === 'renderText')).toEqual([]);
});

test('a text that the host could not draw is drawn with the next save', async () => {
  host.fail('renderText', 'no answer');
  await openAtOrigin({ nodes: [card('drawn late', 40, 100), b], edges: [] });
  // Moving the other card causes a save without touching the undrawn one. That save is the
  // occasion on which its text is asked for again.
  await swipe([100, 450], [160, 500]);
  await expect.poll(() => document.querySelector('[data-canvas-node="drawn late"]')?.textContent).toBe('drawn late');
});

test('a handle connects to the nearest side of a card, and the end of that edge goes to another', async () => {
  const session = await openAtOrigin({ nodes: [a, b, card('c', 240, 260, { width: 100 })], edges: [] });
  await swipe(onA);
  // Dropped back on its own card, which must not connect "a" with itself. The single edge expected
  // below comes from the next swipe.
  await swipe([100, 204], [100, 300], onA);
  // The drop is 20 px from the top of "b" and 30 px from its left side, so the top is chosen.
  await swipe([100, 204], [100, 300], [70, 420]);
  const edges = () => session.store.doc.value.edges;
  expect(edges()).toMatchObject([{ fromNode: 'a', fromSide: 'bottom', toNode: 'b', toSide: 'top' }]);
  // Let go on empty board, which leaves the edge as it was and adds no step. The next drop is 15
  // px from the left side of "c" and 30 px from its top, so it takes the left.
  await swipe([100, 400], [300, 560]);
  await swipe([100, 400], [255, 290]);
  expect(edges()).toMatchObject([{ fromNode: 'a', toNode: 'c', toSide: 'left' }]);
  expect(undoAll(session)).toEqual(['Reconnect edge', 'Connect']);
});

test('a connection that a finger drops just beside a card reaches that card', async () => {
  const { store, tool } = await openAtOrigin(two);
  tool.value = 'connect';
  // The finger lifts 10 px above the top of "b". Two cards at the end show that this counts as
  // reaching it and not as a drop on empty board.
  await swipe(onA, [100, 390]);
  expect(store.doc.value.nodes).toHaveLength(2);
  expect(store.doc.value.edges).toMatchObject([{ fromNode: 'a', toNode: 'b', toSide: 'top' }]);
});

test('a connection dropped on empty board makes a card to write in', async () => {
  const { store, tool, editing } = await openAtOrigin(two);
  tool.value = 'connect';
  await swipe(onA, [240, 180]);
  const id = editing.value;
  // The new card is 60 high and starts at y 150, so the middle of its left side is exactly where
  // the finger let go, and the edge arrives there.
  expect(store.doc.value.nodes[2]).toEqual({ id, type: 'text', text: '', x: 240, y: 150, width: 260, height: 60 });
  expect(store.doc.value.edges).toMatchObject([{ fromNode: 'a', fromSide: 'right', toNode: id, toSide: 'left' }]);
});

// Corners snap to the grid: [203, 238] and [318, 343] become 200, 240 and 320, 340. The direction
// of the drag makes no difference. A mere tap gives a text card of the default size, and a group
// drawn only 60 wide falls back to 400 by 300.
test.each<['text' | 'group', Spot[], object]>([
  [
    'text',
    [
      [203, 238],
      [318, 343],
    ],
    { x: 200, y: 240, width: 120, height: 100 },
  ],
  ['text', [[200, 300]], { width: 260, height: 60 }],
  [
    'group',
    [
      [320, 340],
      [200, 240],
    ],
    { x: 200, y: 240, width: 120, height: 100 },
  ],
  [
    'group',
    [
      [200, 240],
      [260, 340],
    ],
    { width: 400, height: 300 },
  ],
])('the %s tool makes of %j its card', async (type, way, made) => {
  const { store, tool } = await openAtOrigin({ nodes: [] });
  tool.value = type;
  await swipe(...way);
  expect(store.doc.value.nodes).toMatchObject([{ type, ...made }]);
  // The tool serves for one card, then selecting takes over again.
  expect(tool.value).toBe('select');
});

test('a tap selects an edge, and a double click of the mouse edits its label', async () => {
  const { store, labelEdit } = await openAtOrigin({ nodes: [a, b], edges: [edge('a', 'b')] });
  // The edge runs straight from 200 down to 400, and this is its middle.
  await swipe([100, 300]);
  expect(store.selection.value.edges).toEqual(new Set(['ab']));
  // Each round of the poll plays the double click again, until one of them has opened the label.
  await expect
    .poll(() => stylus([[100, 300]], { pointerType: 'mouse', clickCount: 2 }).then(() => labelEdit.value))
    .toEqual({ kind: 'edge', id: 'ab' });
});

test('two taps edit the label of an edge that its handles cover', async () => {
  // Leaves a gap of only 32 px between the cards, so the middle of the edge at y 216 lies within
  // reach of the handles.
  const under = card('b', 40, 232, { width: 120 });
  const { labelEdit } = await openAtOrigin({ nodes: [a, under], edges: [edge('a', 'b', { label: 'then' })] });
  await taps([
    [100, 216],
    [100, 216],
  ]);
  expect(labelEdit.value).toEqual({ kind: 'edge', id: 'ab' });
});

test('the laser leaves a trail and changes nothing', async () => {
  const { store, tool, laser } = await openAtOrigin(two);
  tool.value = 'laser';
  await fingerAlong(onA, [200, 300]);
  expect(laser.value.at(-1)).toMatchObject({ x: 200, y: 300 });
  await touch('touchEnd');
  expect(store.canUndo.value).toBe(false);
});

// Two taps make a card only if they are close in both place and time: 8 px and 250 ms are near
// enough, while 12 px or 320 ms are not.
test.each<[Spot, number, number]>([
  [[208, 300], 250, 1],
  [[208, 300], 320, 0],
  [[212, 300], 250, 0],
])('a second tap at %j after %i ms adds %i card', async (second, gapMs, count) => {
  const { store } = await openAtOrigin({ nodes: [] });
  await taps([[200, 300], second], gapMs);
  expect(store.doc.value.nodes).toHaveLength(count);
});

test('typing into a card makes it grow, and is one step with a press outside', async () => {
  const session = await openAtOrigin(two);
  const first = () => session.store.doc.value.nodes[0];
  await taps([onA, onA]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  await userEvent.keyboard('b');
  // Gives the layout one frame to measure the text. The short "ab" fits, so the size must be
  // exactly as before.
  await new Promise(requestAnimationFrame);
  expect(first()).toEqual({ ...a, text: 'ab' });
  await userEvent.keyboard(' and so many more words that they need a few lines');
  await expect.poll(() => first()?.height).toBeGreaterThan(140);
  await swipe([300, 600]);
  expect(session.editing.value).toBeNull();
  // The typing and the growing belong to one step, so undoing it restores the old height together
  // with the old text.
  expect(undoAll(session)).toEqual(['Edit text']);
  expect(first()).toEqual(a);
});

test('a card that is being written goes on when another program renames the board', async () => {
  const { path, store } = await openAtOrigin(two);
  const moved = `moved ${path}`;
  await taps([onA, onA]);
  const content = await shown('.orvu-canvas-card-editor .cm-focused .cm-content');
  await userEvent.keyboard('b');
  // The copy is made before the old file is removed, since its contents are read from there.
  host.files.write(moved, host.files.read(path));
  host.files.remove(path);
  const navigation = { name: 'navigate', payload: { target: moved, kind: 'note' } };
  // The board has to ask for the new path by itself; the mount that follows plays the shell's
  // answer to that request.
  await expect.poll(() => host.events.all).toContainEqual(navigation);
  orvuContent.mount({ path: moved, surface: 'canvas', editable: true });
  await userEvent.keyboard('c');
  await expect.poll(() => host.files.read(moved)).toContain('"abc"');
  // The same editor element must still be in the page, so that caret and focus survive the rename,
  // and a late save must not bring the old file back.
  expect([store.path, content.isConnected, host.files.exists(path)]).toEqual([moved, true, false]);
});

test('a text from outside reaches the open editor, and is not typed over', async () => {
  const { path, store } = await openAtOrigin(two);
  await taps([onA, onA]);
  const content = await shown('.orvu-canvas-card-editor .cm-focused .cm-content');
  host.files.write(path, JSON.stringify({ nodes: [{ ...a, text: 'theirs a' }] }));
  await expect.poll(() => content.textContent).toBe('theirs a');
  await userEvent.keyboard('!');
  // The "!" lands behind the new text, which shows that the editor took the outside change over
  // and did not write its old "a" back.
  expect(store.doc.value.nodes[0]?.text).toBe('theirs a!');
});

test('a tap on the board saves the label that is being typed, and closes the address prompt', async () => {
  const { labelEdit, prompt, store } = await openAtOrigin({ nodes: [card('g', 40, 100, { type: 'group' })] });
  labelEdit.value = { kind: 'group', id: 'g' };
  await shown('.orvu-canvas-label-input:focus');
  await userEvent.keyboard('Beds');
  await taps([[300, 500]]);
  // Read directly after the tap: the label is stored in the same go as its input closes.
  expect([labelEdit.value, store.doc.value.nodes[0]?.label]).toEqual([null, 'Beds']);

  // Unlike the label, an unfinished address is simply dropped.
  prompt.value = { kind: 'url', at: { x: 40, y: 100 } };
  await shown('.orvu-canvas-prompt input:focus');
  await taps([[300, 500]]);
  expect(prompt.value).toBeNull();
});

test('a completion is chosen without leaving the card', async () => {
  host.files.write('Orchard.md', '');
  const { store, editing } = await openAtOrigin(two);
  await taps([onA, onA]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  // Doubled brackets are the escape for this keyboard helper, so the card receives only two of
  // them.
  await userEvent.keyboard(' [[[[Orch');
  // The list is outside the card's own element, so a click there could be mistaken for a press on
  // the board that ends the editing.
  await userEvent.click(await shown('.cm-tooltip-autocomplete li'));
  await expect.poll(() => store.doc.value.nodes[0]?.text).toBe('a [[Orchard]]');
  expect(editing.value).toBe('a');
});

test('a file that the "/" menu asks for gets into the card', async () => {
  host.files.write('Orchard.md', '');
  const { store } = await openAtOrigin(two);
  await taps([onA, onA]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  await userEvent.keyboard(' /filelink');
  await userEvent.click(await shown('.cm-tooltip-autocomplete li'));
  // The search takes the focus away from the card, and its answer must still be inserted there and
  // the focus returned. This link keeps the file's extension, unlike the one from the completion.
  await shown('.orvu-file-search input:focus');
  await userEvent.keyboard('Orchard{Enter}');
  await expect.poll(() => store.doc.value.nodes[0]?.text).toBe('a [[Orchard.md]]');
  await shown('.orvu-canvas-card-editor .cm-focused');
});

test('Escape ends the editing, and the keys belong to the board again', async () => {
  const { editing, root, store } = await openAtOrigin(two);
  await taps([onA, onA]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  await userEvent.keyboard('!{Escape}');
  expect([editing.value, document.activeElement]).toEqual([null, root]);
  expect(store.doc.value.nodes[0]?.text).toBe('a!');
});

test('undoing in a card goes on with the board once nothing typed is left', async () => {
  const { editing, store } = await openAtOrigin(two);
  await userEvent.dblClick(await shown('.orvu-canvas'), { position: { x: 300, y: 500 } });
  await shown('.orvu-canvas-card-editor .cm-focused');
  await userEvent.keyboard('new{Control>}z{/Control}');
  // The first undo takes back the typing only, so the empty new card remains. With nothing typed
  // left, the second one reaches the board's history and removes the card along with its editor.
  expect(store.doc.value.nodes.map(({ text }) => text)).toEqual(['a', 'b', '']);
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(store.doc.value.nodes.map(({ text }) => text)).toEqual(['a', 'b']);
  expect(editing.value).toBeNull();
});

test('the secondary button opens the menu of the card under it', async () => {
  const { store } = await openAtOrigin(two);
  await userEvent.click(await shown('[data-canvas-node="b"]'), { button: 'right' });
  expect((await shown('[role="menu"]')).textContent).toContain('Bring to front');
  // The press also selects the card, so the commands of the menu have something to act on.
  expect(store.selection.value.nodes).toEqual(new Set(['b']));
  await userEvent.keyboard('{Escape}');
});

test('reading mode closes the editor of a card', async () => {
  const { editing, store } = await openAtOrigin(two);
  await taps([onA, onA]);
  await shown('.orvu-canvas-card-editor .cm-focused');
  await userEvent.keyboard('!');
  orvuContent.setEditable(false);
  // Waits until the board shows that it is read-only. The "?" typed afterwards must not get into
  // the card, while the "!" from before is kept.
  await shown('.orvu-canvas[data-readonly]');
  await userEvent.keyboard('?');
  expect([editing.value, store.doc.value.nodes[0]?.text]).toEqual([null, 'a!']);
});

test('a click with the shortcut key opens a link card outside', async () => {
  await openAtOrigin({ nodes: [{ ...a, type: 'link', url: 'https://example.org/' }] });
  const opened: unknown[] = [];
  // `void` makes the answer undefined instead of the new length that `push` returns.
  host.answer('host.openExternal', (url: string) => void opened.push(url));
  await stylus([onA], { pointerType: 'mouse' });
  await stylus([onA], { pointerType: 'mouse', modifiers: keyBits.ctrl });
  // The plain click comes first, so a single address in the list proves that only the click with
  // Ctrl opened it.
  await expect.poll(() => opened).toEqual(['https://example.org/']);
});
