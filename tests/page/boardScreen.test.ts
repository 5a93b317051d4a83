/*
 * Opens boards in a browser page and checks what is shown: cards of every tested kind, edges,
 * groups, messages, and the camera under touch, wheel and a turned screen. The host's files are
 * written once before the page starts, while its other state is reset before each test. A test
 * usually opens a board, waits for an element or polls its text, because cards fill in later, and
 * then acts through input, the session's store or the host. Several tests also leave the board, to
 * see what is saved, released or remembered.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { parseCanvasText } from '../../src/canvas/document/canvasText';
import { patchNodes } from '../../src/canvas/document/editCanvas';
import { centreOf } from '../../src/canvas/geometry/rects';
import { lookupCanvasStore } from '../../src/canvas/store/canvasStores';
import { orvuContent } from '../../src/shell/orvuContent';
import { queueCanvasFocus } from '../../src/state/boardFocus';
import { smallPdf } from '../support/smallPdf';
import { card, openBoard, shown, touch, writeBoard } from '../support/testBoard';
import { openText, startPage } from '../support/testPage';

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
/**
 * Gives undefined for a card that is not in the page and an empty string for one without text, so
 * a test can tell the two apart.
 */
const textOf = (id: string) => document.querySelector(`[data-canvas-node="${id}"]`)?.textContent?.trim();
/**
 * Gives an empty string when nothing matches, so polling for that string waits for an element to
 * vanish.
 */
const textShown = (selector: string) => all(selector)[0]?.textContent ?? '';
/**
 * Always uses the id `a`. `more` is spread last and can replace the file itself, as the case with
 * `file: 7` does.
 */
const fileCard = (file: string, more = {}) => card('a', 0, 0, { type: 'file', file, ...more });

beforeAll(() => {
  host.files.write('note.md', '# One\nfirst\n\n# Two\nsecond\n');
  // Written with single characters for the accented letters. The card in the table below spells
  // the ö as o plus a combining mark, so the two names differ as strings and match only after
  // normalisation.
  host.files.write('Gr\u00f6\u00dfe.md', 'big');
  host.files.write('seeds.zip', 'zip');
  host.files.write('good.pdf', smallPdf());
  host.files.write('broken.pdf', 'no PDF');
  startPage();
});
beforeEach(() => host.reset());

// The patterns are anchored at the start so that nothing extra may precede the text. Title and
// body are joined without a space in `textContent`, which is why the section reads `#TwoTwo`: the
// title `note #Two`, then the heading `Two`.
test.each([
  ['Markdown', card('a', 0, 0, { text: '**bold**' }), /^bold$/],
  ['a section of a note', fileCard('note.md', { subpath: '#Two' }), /^note #TwoTwo\s*second$/],
  ['a section that is not there', fileCard('note.md', { subpath: '#Three' }), /#Three not found$/],
  ['a file whose name is spelled otherwise', fileCard('Gro\u0308\u00dfe.md'), /^Gr.+e\s*big$/],
  ['a missing file', fileCard('gone.md'), /^Missing: gone.md$/],
  ['no file', fileCard('', { file: 7 }), /^Missing: no file$/],
  ['a file without a preview', fileCard('seeds.zip'), /^seeds.zip$/],
  ['a broken PDF', fileCard('broken.pdf'), /^broken.pdf$/],
  ['a link', card('a', 0, 0, { type: 'link', url: 'https://www.example.org/a' }), /^example.org/],
])('a card shows %s', async (_, node, text) => {
  await openBoard({ nodes: [node] });
  await expect.poll(() => textOf('a')).toMatch(text);
});

test('a background whose name is no Unicode text keeps no card from showing', async () => {
  await openBoard({ nodes: [card('g', 0, 0, { type: 'group', background: '\ud800.png' }), card('a')] });
  await expect.poll(() => textOf('a')).toBe('a');
});

test('a PDF card draws the first page as wide as itself', async () => {
  await openBoard({ nodes: [fileCard('good.pdf', { width: 300 })] });
  const canvas = await shown<HTMLCanvasElement>('.orvu-canvas-card-pdf canvas');
  // The pixel lies near the lower right corner of 300 by 150, so it is black only if the page
  // fills the card. An undrawn canvas gives `0,0,0,0` there, so the alpha of 255 shows that
  // something was painted.
  await expect.poll(() => canvas.getContext('2d')?.getImageData(290, 140, 1, 1).data.join()).toBe('0,0,0,255');
  expect(canvas.style.height).toBe('150px');
});

test('a note card follows its note, also on a board without a text card', async () => {
  host.files.write('changing.md', 'before');
  await openBoard({ nodes: [fileCard('changing.md')] });
  // Waits for the first text before the file changes. Otherwise the card might read the file only
  // once, after the change, and the test would pass without any following.
  await expect.poll(() => textOf('a')).toContain('before');
  host.files.write('changing.md', 'after');
  await expect.poll(() => textOf('a')).toContain('after');
});

test('from afar a card is its first line, and then a box', async () => {
  const { camera } = await openBoard({ nodes: [card('a', 0, 0, { text: '## Head\nmore' })] });
  camera.set({ x: 0, y: 0, zoom: 0.3 });
  // The heading marks and the second line are gone at this zoom. At 0.1 the text is an empty
  // string and not undefined, so the card itself has to stay in the page.
  await expect.poll(() => textOf('a')).toBe('Head');
  camera.set({ x: 0, y: 0, zoom: 0.1 });
  await expect.poll(() => textOf('a')).toBe('');
});

test('a damaged board shows the rest, runs nothing and stays as it is', async () => {
  const script = '<img src="x" onerror="window.ran = 1"><script>window.ran = 1</script> harmless';
  // Of these five entries two can be shown. `null` and `lost`, which has no position or size, drop
  // out; of the two cards called `a` the first wins, as its text shows; and `b` is kept although
  // its text is a number.
  const nodes = [
    null,
    { id: 'lost', type: 'text' },
    card('a', 0, 0, { text: script }),
    card('a'),
    card('b', 0, 200, { text: 5 }),
  ];
  // Only `f` joins two cards that are shown. `e` leads to `lost` and goes with it.
  const edges = [null, { id: 'e', fromNode: 'a', toNode: 'lost' }, { id: 'f', fromNode: 'a', toNode: 'b' }];
  const board = { nodes, edges, orvu: { ink: [null, { id: 's', x: 0, y: 0, points: '!' }] } };
  // Also asks for a card that can not be shown, which must not stop the board from opening.
  const { path } = await openBoard(board, { anchor: 'lost' });
  await expect.poll(() => textOf('a')).toContain('harmless');
  expect(all('[data-canvas-node]')).toHaveLength(2);
  expect(all('[data-canvas-edge]').map((edge) => edge.dataset.canvasEdge)).toEqual(['f']);
  expect(all('.orvu-canvas script, .orvu-canvas [onerror]')).toEqual([]);
  // Leaving the board is the moment at which pending changes would be written. The file has to be
  // the same text as before, so the entries that were skipped are not lost by merely looking at
  // the board.
  await openText('note.md');
  expect(host.files.read(path)).toBe(JSON.stringify(board));
  expect(lookupCanvasStore(path)).toBeNull();
});

test('what is no board says so', async () => {
  // An array is valid JSON but no object, so this fails on the shape of the data and not on
  // parsing.
  orvuContent.mount({ path: await writeBoard('[]'), surface: 'canvas', editable: true });
  expect((await shown('.orvu-canvas-state')).textContent).toBe('Not a canvasA canvas is a JSON object');
  orvuContent.mount({ path: 'gone.canvas', surface: 'canvas', editable: true });
  expect((await shown('.orvu-canvas-state')).textContent).toBe('Canvas not foundgone.canvas was deleted or moved.');
});

test('a board that can not be saved says so until it is', async () => {
  const { path, store } = await openBoard({ nodes: [card('a')] });
  host.fail('write', 'ORVU_ERROR: the disk is full', 99);
  store.apply('Move', (doc) => patchNodes(doc, { a: { x: 7 } }));
  await expect.poll(() => textShown('.orvu-canvas-unsaved')).toMatch(/Not saved.*disk is full.*Keep this page open/);
  // Has to come before the click: it lifts the write failure, and the button's new attempt would
  // otherwise fail as well.
  host.reset();
  all('.orvu-canvas-unsaved button')[0]?.click();
  await expect.poll(() => textShown('.orvu-canvas-unsaved')).toBe('');
  expect(parseCanvasText(host.files.read(path)).nodes[0]?.x).toBe(7);
});

test('a board that is deleted elsewhere while somebody writes in it says where the words are', async () => {
  const { path, store } = await openBoard({ nodes: [card('soon gone')] });
  store.apply('Edit', (doc) => patchNodes(doc, { 'soon gone': { text: 'not saved yet' } }));
  // Nothing is awaited between the edit and the removal, so the new words are still unsaved when
  // the file disappears.
  host.files.remove(path);
  // Takes the path out of the message and reads that file, so the message has to name the place
  // where the copy really is.
  const [, copy = ''] = /Your version is in (.+)\.$/.exec((await shown('.orvu-canvas-state')).textContent) ?? [];
  expect(host.files.read(copy)).toContain('not saved yet');
});

test('boards that hold each other show one picture, with the edges that lead into it', async () => {
  // The two boards contain each other, and `outer.canvas` also contains itself through `self`.
  // Drawing each portal's content in full would never end.
  await writeBoard({ nodes: [card('in'), { ...fileCard('outer.canvas', { portal: true }), y: 200 }] }, 'inner.canvas');
  // The far end names a card inside a portal: `a` is the portal's card on this board and `in` the
  // card on the inner one.
  const interdimensionalEdges = [{ id: 'e', fromNode: 'self', toNode: 'acportal||a||in' }];
  const self = card('self', 0, 300, { type: 'file', file: 'outer.canvas', portal: true });
  await openBoard(
    { nodes: [fileCard('inner.canvas', { portal: true, interdimensionalEdges }), self] },
    { path: 'outer.canvas' },
  );
  await shown('[data-canvas-node="a"] .orvu-canvas-portal-board > svg');
  await shown('[data-portal-edge="a"]');
  // The portal to its own board shows just its title and no nested picture.
  expect(textOf('self')).toBe('outer');
});

test('an edge into a collapsed group is drawn to it, and marked with its selected card', async () => {
  // The group covers 0 to 300 across and 200 to 500 down, so `b` and `c` lie inside it and make up
  // the 2 items.
  const group = card('g', 0, 200, { type: 'group', collapsed: true, width: 300, height: 300 });
  const edges = [
    { id: 'out', fromNode: 'a', toNode: 'b', toEnd: 'none', label: 'why' },
    { id: 'in', fromNode: 'b', toNode: 'c' },
  ];
  await openBoard({ nodes: [group, card('a'), card('b', 10, 250), card('c', 10, 380)], edges }, { anchor: 'a' });
  expect((await shown('.orvu-canvas-group-count')).textContent).toBe('2 items');
  // Both entries are the edge `out`, which two elements carry. `in` joins two hidden cards and is
  // not drawn at all. The state is `related` because `a`, at the other end of `out`, is selected
  // as the anchor.
  expect(all('[data-canvas-edge]').map(({ dataset }) => `${dataset.canvasEdge} ${dataset.state}`)).toEqual([
    'out related',
    'out related',
  ]);
  expect(all('.orvu-canvas-edge-arrow')).toEqual([]);
});

test('a card that was asked for is shown and selected, with handles unless the board is only read', async () => {
  const { path, camera, store } = await openBoard({ nodes: [card('a'), card('b', 9000, 9000)] }, { anchor: 'b' });
  // (9100, 9050) is the middle of card `b`, and 195 is half of a screen 390 wide, so the card
  // opens centred. This holds at once, while the later focus on `a` is polled for.
  expect(camera.toScreen({ x: 9100, y: 9050 })).toEqual({ x: 195, y: 417 });
  expect(document.querySelector('.orvu-canvas [role="status"]')?.textContent).toBe('b');
  expect(all('[data-canvas-handle][data-canvas-id="b"]')).toHaveLength(12);
  queueCanvasFocus(path, 'a');
  await expect.poll(() => Math.round(camera.toScreen({ x: 100, y: 50 }).x)).toBe(195);
  expect([...store.selection.value.nodes]).toEqual(['a']);
  orvuContent.setEditable(false);
  await expect.poll(() => all('[data-canvas-handle]')).toEqual([]);
});

// Enter stores the trimmed text, Escape keeps the old label, and a text of nothing but spaces
// removes the field instead of storing an empty string.
test.each([
  [' new {Enter}', 'new'],
  ['new{Escape}', 'old'],
  ['  {Enter}', undefined],
])('typing "%s" over a label leaves %s', async (keys, label) => {
  const session = await openBoard({ nodes: [card('g', 0, 0, { type: 'group', label: 'old' })] });
  session.labelEdit.value = { kind: 'group', id: 'g' };
  // The keyboard types into whatever has the focus, so the input must have it first. Focus
  // returning to the board then marks the end of the editing.
  await shown('.orvu-canvas-label-input:focus');
  await userEvent.keyboard(keys);
  await shown('.orvu-canvas:focus');
  expect(session.store.doc.value.nodes[0]?.label).toBe(label);
});

test('a link on a card opens its note', async () => {
  await openBoard({ nodes: [card('a', 0, 0, { text: '[[note]]' })] }, { editable: false });
  // Starts listening before the click, since an event that fires during the click would otherwise
  // be missed.
  const navigated = host.events.next('navigate');
  await userEvent.click(await shown('.orvu-canvas-card a'));
  expect(await navigated).toEqual({ target: 'note.md', kind: 'note' });
});

test('a finger pans without asking the host, and cards that came near are drawn afterwards', async () => {
  const nodes = Array.from({ length: 40 }, (_, index) => card(`c${index}`, 0, index * 200));
  const session = await openBoard({ nodes }, { editable: false, anchor: 'c0' });
  const { y } = session.camera.view.value;
  await touch('touchStart', { x: 200, y: 800 });
  await touch('touchMove', { x: 200, y: 760 });
  await shown('.orvu-canvas-world.is-moving');
  // Forgets the calls made while the board opened, so that the check below counts only those made
  // during the pan.
  host.reset();
  await touch('touchMove', { x: 200, y: 20 });
  // The finger has gone from 800 to 20 in all, which makes 780, including the first 40 that
  // started the move.
  await expect.poll(() => session.camera.view.value.y).toBeCloseTo(y + 780);
  // Card `c14` starts at 14 * 200 = 2800. During the move it gets only a title, which needs no
  // rendering by the host; its note follows once the finger is lifted.
  await shown('[data-canvas-node="c14"] > .orvu-canvas-card-title');
  expect(host.calls.filter(({ method }) => method.includes('render'))).toEqual([]);
  await touch('touchEnd');
  await shown('[data-canvas-node="c14"] > .orvu-note');
});

test('a second finger pinches about the point between the two', async () => {
  const session = await openBoard({ nodes: [card('a')] }, { editable: false });
  const between = session.camera.toWorld({ x: 200, y: 400 });
  // One finger is down before the other, so a pan that has begun must turn into a pinch. The
  // distance grows from 100 to 200, which doubles the zoom, and the middle stays at y 400.
  await touch('touchStart', { x: 200, y: 350 });
  await touch('touchStart', { x: 200, y: 350 }, { x: 200, y: 450 });
  await touch('touchMove', { x: 200, y: 300 }, { x: 200, y: 500 });
  await expect.poll(() => session.camera.view.value.zoom).toBeCloseTo(2);
  expect(session.camera.toScreen(between).y).toBeCloseTo(400);
  await touch('touchEnd');
  await expect.poll(() => session.gesture.value).toBeNull();
});

test('the wheel scrolls a long card first, else pans or zooms', async () => {
  const { camera } = await openBoard({ nodes: [card('a', 0, 0, { text: 'line\n\n'.repeat(30) })] });
  const body = await shown('[data-canvas-scroll]');
  // Events made by a script do not scroll an element by themselves, so the card's body stays at
  // its top throughout.
  const wheel = (init: WheelEventInit) => body.dispatchEvent(new WheelEvent('wheel', { bubbles: true, ...init }));
  const { x, y } = camera.view.value;
  wheel({ deltaY: 100 });
  wheel({ deltaY: -1, deltaMode: WheelEvent.DOM_DELTA_LINE });
  wheel({ deltaY: -30, shiftKey: true });
  // The first turn goes downwards, where the card can still scroll, and leaves the camera alone.
  // The second goes up from the top of the card and pans by one line, 16 pixels. With Shift the 30
  // count sideways.
  expect(camera.view.value).toEqual({ x: x - 30, y: y - 16, zoom: 1 });
  // Browsers also report a trackpad pinch as a wheel with `ctrlKey`. It zooms even though the card
  // could scroll this way.
  wheel({ deltaY: 100, ctrlKey: true });
  expect(camera.view.value.zoom).toBeCloseTo(0.8608);
});

test('a board in a note moves only after a tap, and a double click opens it', async () => {
  await writeBoard({ nodes: [card('a'), card('b', 5000, 0)] }, 'plan.canvas');
  host.files.write('holder.md', 'Above\n\n![[plan.canvas#b]]\n\nBelow');
  await openText('holder.md');
  const target = await shown('.orvu-canvas-embed [data-canvas-node="b"]');
  // The `#b` in the embed brings the card into view but does not select it, unlike the anchor of a
  // board opened by itself.
  expect(target.dataset.selected).toBeUndefined();
  const { x, y } = target.getBoundingClientRect();
  target.dispatchEvent(new WheelEvent('wheel', { bubbles: true, deltaX: 50 }));
  expect(target.getBoundingClientRect().x).toBe(x);

  // The tap gives the board the focus, and only then does the same kind of drag move it: 50 to the
  // left here.
  await touch('touchStart', { x: x + 100, y: y + 80 });
  await touch('touchEnd');
  await shown('.orvu-canvas:focus');
  await touch('touchStart', { x: x + 100, y: y + 10 });
  await touch('touchMove', { x: x + 50, y: y + 10 });
  await touch('touchEnd');
  await expect.poll(() => target.getBoundingClientRect().x).toBeCloseTo(x - 50);

  const navigated = host.events.next('navigate');
  target.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }));
  expect(await navigated).toEqual({ target: 'plan.canvas#b', kind: 'note' });
  await openText('note.md');
  // The store must be released with the note that embedded the board, although the board was never
  // opened by itself.
  expect(lookupCanvasStore('plan.canvas')).toBeNull();
});

test('on a phone that is turned, a board opens anew; once it was moved, its middle stays, also behind another screen', async ({
  onTestFinished,
}) => {
  // Registered first so that the screen is turned back even when an expectation fails; the size
  // would otherwise carry over to later tests.
  onTestFinished(() => page.viewport(390, 844));
  const board = { nodes: [card('a', 0, 0, { width: 600 }), card('b', 0, 1200, { width: 600 })] };
  const { camera, path } = await openBoard(board);
  const portrait = camera.view.value;
  // A card 600 wide fits into 390 at a zoom of 0.65 at most, and less with a margin. Turned to 844
  // it fits at full size. As nobody has moved the board yet, turning back gives exactly the first
  // view.
  expect(portrait.zoom).toBeLessThan(0.6);
  await page.viewport(844, 390);
  await expect.poll(() => camera.view.value.zoom).toBe(1);
  await page.viewport(390, 844);
  await expect.poll(() => camera.view.value).toEqual(portrait);

  // From here on the view counts as moved, so turning must keep its middle instead of fitting the
  // cards again.
  camera.panBy(-50, 70);
  // The zoom is multiplied by 100 because all numbers are compared to within 0.5; unscaled, a
  // quite different zoom would still pass.
  const middle = (of = camera) => [100 * of.view.value.zoom, ...Object.values(centreOf(of.viewport()))];
  const before = middle().map((n) => expect.closeTo(n, 0));
  await page.viewport(844, 390);
  await expect.poll(() => camera.size.value.width).toBe(844);
  expect(middle()).toEqual(before);
  // The screen turns while the board is closed, so its camera can not follow. The reopened board
  // has to find the same middle from what was remembered for its path.
  await openText('note.md');
  await page.viewport(390, 844);
  expect(middle((await openBoard(board, { path })).camera)).toEqual(before);
});
