/*
 * Drives the ink tools of a board in a browser page and checks what a gesture leaves behind. The
 * page is started once, and each test then opens a board of its own at the origin, so the points
 * of a gesture are also the coordinates of the stroke in the document. Results are read from the
 * session's store, the saved file or the page, with polling where they arrive later. Many tests
 * end with `undoAll`, whose list of labels shows that one gesture made exactly one undo step.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { host } from '../support/pageHost';
import { patchCanvasSettings } from '../../src/canvas/boardSettings';
import { parseCanvasText } from '../../src/canvas/document/canvasText';
import { patchNodes } from '../../src/canvas/document/editCanvas';
import { inkStrokesOf } from '../../src/canvas/document/readCanvas';
import { makeStroke } from '../../src/canvas/ink/editStrokes';
import { convertInkToImage, editDrawing, snapStrokeToShape } from '../../src/canvas/ink/inkCommands';
import { absoluteStrokePoints, strokeBounds } from '../../src/canvas/ink/strokes';
import type { BoardSession } from '../../src/canvas/session';
import {
  fingerAlong,
  flick,
  keyBits,
  openAtOrigin,
  type Spot,
  stylus,
  swipe,
  taps,
  undoAll,
} from '../support/boardHands';
import { tapMiddle } from '../support/tapAt';
import { card, shown, touch } from '../support/testBoard';
import { startPage } from '../support/testPage';
import { withoutPause } from '../support/withoutPause';

const style = { tool: 'pen', color: '1', size: 4, pen: true } as const;
/**
 * A level stroke 200 wide whose middle point lies exactly on the line between its ends.
 * Straightening it can therefore drop that point, which `zigzag` does not allow.
 */
const line = (id: string, y: number) =>
  makeStroke(
    id,
    [
      [60, y, 0.2],
      [160, y, 0.6],
      [260, y, 1],
    ],
    style,
  );
const zigzag = makeStroke(
  'z',
  [
    [60, 200, 0.2],
    [160, 300, 0.6],
    [260, 200, 1],
  ],
  style,
);
/**
 * Tests also compare the whole document with this object, so it holds just the fields that a board
 * with nothing but ink has.
 */
const inked = (...ink: object[]) => ({ nodes: [], edges: [], orvu: { version: 1, ink } });
const inkOf = ({ store }: BoardSession) => inkStrokesOf(store.doc.value);
/**
 * Returns a polling assertion that has to be awaited; without the await the test could end before
 * the text is there.
 */
const toastSaying = (text: string) => expect.poll(() => document.body.textContent).toContain(text);

beforeAll(() => void startPage());
beforeEach(() => {
  host.reset();
  // Settings outlive a single board, so they are put back here. Otherwise the `auto` pen mode of
  // the first test would change how fingers act in the later ones.
  patchCanvasSettings({ penMode: 'off', inkTool: { tool: 'pen', color: '', size: 4 } });
});

test('once a pen was seen it draws without a tool, its pressure reaches the file, and fingers pan', async () => {
  patchCanvasSettings({ penMode: 'auto' });
  const session = await openAtOrigin({ nodes: [] });
  // The finger moves during the pen stroke and again after it. Only the second move is measured.
  const palm = () => swipe([300, 600], [300, 500]);
  await stylus(
    [
      [60, 200, 0.2],
      [100, 200, 0.4],
      [160, 200, 0.8],
      [160, 300, 0],
    ],
    { meanwhile: palm },
  );
  // Reads the strokes back from the file and not from the store, so this also covers writing and
  // parsing. Saving happens later than the stroke, hence the poll. The point at x 100 is gone
  // because it lies on the straight line from 60 to 160, and the final pressure of 0 is stored as
  // the 0.8 before it.
  const saved = () => inkStrokesOf(parseCanvasText(host.files.read(session.path))).map(absoluteStrokePoints);
  await expect.poll(saved).toEqual([
    [
      [60, 200, 0.2],
      [160, 200, 0.8],
      [160, 300, 0.8],
    ],
  ]);

  // Even with the pen tool chosen, a finger now pans: moving up from 600 to 500 adds 100 to the
  // view's y. The single `Draw` step below shows that neither finger move left ink.
  session.tool.value = 'pen';
  const { y } = session.camera.view.value;
  await palm();
  expect(session.camera.view.value.y).toBe(y + 100);
  expect(undoAll(session)).toEqual(['Draw']);
});

test('a finger highlights, and sees its stroke while it does', async () => {
  const session = await openAtOrigin({ nodes: [] });
  session.tool.value = 'highlighter';
  await withoutPause(async () => {
    await fingerAlong([60, 200], [200, 260]);
    // The draft has to be found while the finger is still down. After `touchEnd` the finished
    // stroke would be there and prove nothing about the preview.
    await shown('[data-layer="highlighter"] [data-draft]');
    await touch('touchEnd');
  });
  await expect.poll(() => inkOf(session)).toMatchObject([{ tool: 'highlighter', pen: false, x: 60, y: 200 }]);
  expect(undoAll(session)).toEqual(['Highlight']);
});

test('Shift draws a straight line at a multiple of 15 degrees', async () => {
  const session = await openAtOrigin({ nodes: [] });
  session.tool.value = 'pen';
  await stylus(
    [
      [60, 200],
      [100, 300],
      [260, 210],
    ],
    { modifiers: keyBits.shift },
  );
  // From (60, 200) to (260, 210) the angle is about 2.9 degrees, which rounds to 0. The length is
  // kept: the root of 200² + 10² is about 200.2, so the line ends at x 260.2 and not at 260. The
  // detour over (100, 300) leaves no trace, and spots given without a pressure get 0.5.
  expect(inkOf(session).map(absoluteStrokePoints)).toEqual([
    [
      [60, 200, 0.5],
      [260.2, 200, 0.5],
    ],
  ]);
});

test('a diamond that is held still becomes a card', async () => {
  const session = await openAtOrigin({ nodes: [] });
  session.tool.value = 'pen';
  // The way ends at (156, 204), 4 short of its start in both directions, so the outline need not
  // be closed exactly. Its extremes, 60 to 260 and 200 to 400, give the box of 200 by 200 expected
  // below.
  const way: Spot[] = [
    [160, 200],
    [260, 300],
    [160, 400],
    [60, 300],
    [156, 204],
  ];
  await stylus(way, { rests: true, meanwhile: () => shown('polygon.orvu-canvas-ink-snap') });
  const shape = { x: 60, y: 200, width: 200, height: 200, styleAttributes: { shape: 'diamond' } };
  expect(session.store.doc.value.nodes).toMatchObject([shape]);
  expect(inkOf(session)).toEqual([]);
  // Adding the card and dropping the ink are one step, so a single undo takes back both.
  expect(undoAll(session)).toEqual(['Draw shape']);
});

// The eraser runs down x 150 from y 150 to 350, so it crosses `a` at 200 and `b` at 300 but never
// reaches `c` at 500. With Alt both crossed strokes fall into two pieces: the first keeps the id,
// the second gets a new one and follows it directly in the order.
test.each([
  ['whole strokes', 0, ['c']],
  ['with Alt only what it passes', keyBits.alt, ['a', expect.any(String), 'b', expect.any(String), 'c']],
])('the eraser takes %s, in one step', async (_, modifiers, ids) => {
  const session = await openAtOrigin(inked(line('a', 200), line('b', 300), line('c', 500)));
  session.tool.value = 'eraser';
  await stylus(
    [
      [150, 150],
      [150, 250],
      [150, 350],
    ],
    { modifiers },
  );
  expect(inkOf(session).map(({ id }) => id)).toEqual(ids);
  expect(undoAll(session)).toEqual(['Erase']);
});

// The DevTools protocol has no eraser button.
test('the blunt end of a pen erases with any tool', async () => {
  const session = await openAtOrigin(inked(line('a', 200)));
  // In the Pointer Events standard, button 5 and the buttons bit 32 stand for a pen's eraser. The
  // point (150, 200) lies on stroke `a`.
  const init = { pointerType: 'pen', button: 5, buttons: 32, clientX: 150, clientY: 200 };
  for (const type of ['pointerdown', 'pointerup']) session.root?.dispatchEvent(new PointerEvent(type, init));
  // Checked without polling, so the stroke has to be gone by the time both events were dispatched.
  expect(inkOf(session)).toEqual([]);
});

test('the lasso selects ink, and a corner of its box scales it', async () => {
  const session = await openAtOrigin(inked(zigzag, line('far', 600)));
  session.tool.value = 'lasso';
  // Three sides around the zigzag; the fourth, from (30, 350) back to the start, is never drawn,
  // so the lasso has to close itself. The stroke at y 600 stays outside.
  await swipe([30, 150], [300, 150], [300, 350], [30, 350]);
  expect(session.store.selection.value.strokes).toEqual(new Set(['z']));
  session.tool.value = 'select';
  const { x, y, width, height } = strokeBounds(zigzag);
  // Drags the lower right corner to half the width and twice the height, with the opposite corner
  // staying put. The points span 200 by 100 before and should span about 100 by 200 afterwards.
  await swipe([x + width, y + height], [x + width, y + height + 50], [x + width / 2, y + 2 * height]);
  // The empty defaults satisfy the types when a stroke or point is absent. The sums then give NaN,
  // which fails the comparisons. A precision of -0.5 allows a difference of about 1.6.
  const [[first = [], middle = [], last = []] = []] = inkOf(session).map(absoluteStrokePoints);
  expect(Number(last[0]) - Number(first[0])).toBeCloseTo(100, -0.5);
  expect(Number(middle[1]) - Number(first[1])).toBeCloseTo(200, -0.5);
  expect(undoAll(session)).toEqual(['Scale ink']);
});

test.each(['words', '[[links]]'])('a colon that is written on a card with %s opens nothing', async (word) => {
  // Sixty repetitions fill the card with text, so that both dots land on words or links and not on
  // empty space.
  const nodes = [card('a', 40, 100, { text: `${word} `.repeat(60) })];
  const { store, editing, tool } = await openAtOrigin({ nodes });
  await shown('[data-canvas-node="a"] p');
  host.reset();
  tool.value = 'pen';
  // Two dots 8 apart in quick succession could pass for a double tap. They have to stay two
  // strokes, start no editing and follow no link.
  await taps([
    [100, 150],
    [100, 158],
  ]);
  expect(inkStrokesOf(store.doc.value)).toHaveLength(2);
  expect(editing.value).toBeNull();
  expect(host.events.all.map(({ name }) => name)).not.toContain('navigate');
});

test('a stroke that is no shape stays as it is', async () => {
  const session = await openAtOrigin(inked(zigzag, line('a', 500)));
  expect(snapStrokeToShape(session, 'z')).toBe(false);
  await toastSaying('No line or shape recognised in that stroke');
  snapStrokeToShape(session, 'a');
  // The zigzag keeps its three points, while the level stroke is reduced to its two ends.
  expect(inkOf(session).map((stroke) => absoluteStrokePoints(stroke).length)).toEqual([3, 2]);
});

test('ink becomes a picture, and by its button the same ink again', async () => {
  const session = await openAtOrigin(inked(zigzag));
  const path = convertInkToImage(session, ['z']) ?? '';
  // The fill has to be a colour function such as `rgb(` and not `currentColor`, because an SVG
  // shown as an image takes no colour from the page around it.
  expect(host.files.read(path)).toMatch(/<path fill="(?!currentColor)\w+\(/);
  expect(session.store.doc.value).toMatchObject({ nodes: [{ type: 'file', file: path }] });
  await tapMiddle(await shown('.orvu-canvas-edit-drawing'));
  // Compares the whole document, so the picture's card has to be gone and the stroke has to return
  // with its old id, points and style.
  await expect.poll(() => session.store.doc.value).toEqual(inked(zigzag));
});

test('a tap right after a quick stroke presses its button', async () => {
  const session = await openAtOrigin(inked(zigzag));
  convertInkToImage(session, ['z']);
  await shown('.orvu-canvas-edit-drawing');
  const selected = session.store.selection.value;
  await flick([40, 500], [80, 520], [120, 540], [160, 560]);
  // Puts the picture's selection back whatever the flick did to it, so that the tap below finds
  // the edit button.
  session.store.select(selected);
  await tapMiddle(await shown('.orvu-canvas-edit-drawing'));
  await expect.poll(() => inkOf(session)).toMatchObject([{ id: 'z' }]);
});

test('the ink of a stretched picture is stretched', async () => {
  const session = await openAtOrigin(inked(zigzag));
  convertInkToImage(session, ['z']);
  const { id = '', width = 0 } = session.store.doc.value.nodes[0] ?? {};
  session.store.apply('Resize', (doc) => patchNodes(doc, { [id]: { width: 2 * width } }));
  editDrawing(session, id);
  // Only the width is doubled, so the area grows by 2 and the pen size by its root: 4 * 1.414 is
  // about 5.66.
  expect(inkOf(session)).toMatchObject([{ size: 5.66 }]);
});

test.each([
  ['broken.svg', 'broken.svg has no ink to edit'],
  ['gone.svg', 'The drawing could not be read: '],
])('%s leaves the board as it was', async (file, message) => {
  // The ink element is there but its JSON breaks off. `gone.svg` is never written, so the second
  // case fails at reading instead.
  host.files.write('broken.svg', '<svg><orvu-ink version="1">[{</orvu-ink></svg>');
  const session = await openAtOrigin({ nodes: [card('a', 0, 0, { type: 'file', file })] });
  expect(editDrawing(session, 'a')).toBe(false);
  await toastSaying(message);
  // A refused edit must not leave an empty step in the undo history either.
  expect(session.store.canUndo.value).toBe(false);
});
