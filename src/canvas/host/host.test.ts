import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, card, stroke } from '../../../tests/support/boardRecords';
import { openTestSession } from '../../../tests/support/testSession';
import { baseName } from '../../shared/pathParts';
import { currentToast } from '../../shared/toast/toast';
import { selectNodes } from '../commands/editBoard';
import { exportBoard, exportInkPng, staticPageForCapture } from './captures';
import { alignSelection, insertMermaid, layoutSelection, tidySelection } from './runBoardOps';

/**
 * The card's text holds markup characters and a control character that XML forbids; the SVG test
 * depends on both.
 */
const two = board([card('a', { text: '<b> & \u0007' }), card('b', { x: 300 })], [], [stroke('s')]);

test('records that the host did not touch stay the same objects', () => {
  const session = openTestSession(two);
  const before = session.store.doc.value;
  selectNodes(session, ['a', 'b']);
  // Card `a` already stands at the left edge, so only `b` moves, from 300 to 0.
  expect(alignSelection(session, 'left')).toEqual({ created: [], changed: ['b'], deleted: [], skipped: 0 });
  const { nodes, orvu } = session.store.doc.value;
  // The document went to the host and back as JSON, so identity holds only because the merge puts
  // our own records back.
  expect([nodes[0] === before.nodes[0], orvu?.ink?.[0] === before.orvu?.ink?.[0], nodes[1]?.x]).toEqual([
    true,
    true,
    0,
  ]);
});

// Several ids are named in the order of the board, not of the selection. With nothing selected the
// root is undefined, which JSON leaves out, so the whole board is meant.
test.each([
  [['a'], { root: 'a' }],
  [['b', 'a'], { ids: ['a', 'b'] }],
  [[], {}],
])('a tree layout of %j names %j', (ids, scope) => {
  const session = openTestSession(two);
  selectNodes(session, ids);
  layoutSelection(session, 'tree');
  const sent = host.calls.find(({ method }) => method === 'canvasOps')?.args[1];
  expect(JSON.parse(String(sent))).toEqual([{ op: 'layout', algo: 'tree', ...scope }]);
});

// The first two answers throw and end in a toast. The third names nothing as created, changed or
// deleted, so its document is ignored, with neither a toast nor an undo step.
test.each([
  [null, 'Tidy up failed: canvasOps returned no document'],
  [{ doc: '[]', changed: ['a'] }, 'Tidy up failed: A canvas is a JSON object'],
  [{ doc: '{}' }, undefined],
])('the answer %j leaves the board as it was', (answer, message) => {
  const session = openTestSession(two);
  host.answer('canvasOps', () => answer);
  tidySelection(session);
  expect([currentToast.value?.text, session.store.canUndo.value]).toEqual([message, false]);
});

// The edge line yields the two cards A and B; the style line is the one skipped.
test('a diagram is selected once it is there, and a toast tells what was left out', () => {
  const session = openTestSession(two);
  insertMermaid(session, 'graph TD\nA-->B\nstyle A fill:red');
  expect([session.store.selection.value.nodes.size, currentToast.value?.text]).toEqual([
    2,
    'Mermaid: skipped 1 unsupported line',
  ]);
});

test('a page is scaled down for its capture, and one without a size is refused', () => {
  // The literal `$&` would turn into the matched text if it were read as a replacement pattern, so
  // it has to come out unchanged.
  const page = (size: string) => `<head></head><svg class="orvu-canvas-static" ${size}>$&</svg>`;
  const { html, ...size } = staticPageForCapture(page('height="2048" width="8192.0"'));
  // The longer side, 8192, is halved to fit 4096, and 2048 becomes 1024 with it.
  expect(size).toEqual({ width: 4096, height: 1024 });
  expect(html).toMatch(/<\/style><\/head><svg [^>]*height="1024" width="4096">\$&<\/svg>$/);
  // The missing height becomes NaN, which is refused before any scaling.
  expect(() => staticPageForCapture(page('width="3"'))).toThrow('the canvas render has no size');
});

test('a note never replaces another and is opened; an SVG is well-formed', async () => {
  const session = openTestSession(two);
  const stem = session.path.replace('.canvas', '');
  // This name is taken, so the export has to go to the one with " 2".
  host.files.write(`${stem}.md`, 'mine');
  expect(await exportBoard(session, 'note')).toBe(`${stem} 2.md`);
  expect(host.events.all).toContainEqual({ name: 'navigate', payload: { target: `${stem} 2.md`, kind: 'note' } });
  await exportBoard(session, 'svg');
  const svg = new DOMParser().parseFromString(host.files.read(`${stem}.svg`), 'image/svg+xml');
  // Finding the text without a parser error shows that the markup was escaped and the control
  // character left out.
  expect([svg.querySelector('parsererror'), svg.querySelector('text')?.textContent?.trim()]).toEqual([null, '<b> &']);
});

test('a picture never destroys a photo of its name, and leaves it where it is when nothing is drawn', async () => {
  const session = openTestSession(two);
  const picture = session.path.replace('.canvas', '.png');
  const trashed = () => host.files.read(`.orvu/trash/${baseName(picture)}`);
  host.files.write(picture, 'photo');
  host.fail('host.shot', 'no screen');
  // The photo goes to the trash before the capture starts, so finding it here proves that the
  // failure moved it back.
  expect([await exportBoard(session, 'png'), host.files.read(picture)]).toEqual([null, 'photo']);
  host.answer('host.shot', (_: string, output: string) => {
    host.files.write(output, 'drawing');
    return output;
  });
  // On success the drawing takes the name and the photo stays in the trash.
  expect([await exportBoard(session, 'png'), host.files.read(picture), trashed()]).toEqual([
    picture,
    'drawing',
    'photo',
  ]);
});

test('captures take turns with their page, also after one has failed', async () => {
  const session = openTestSession(board([], [], [stroke('thin'), stroke('thick', { size: 9 })]));
  // Answers with the stroke width found in the page at the time of the shot, which reveals whose
  // drawing each capture got.
  host.answer('host.shot', (page: string) => /stroke-width:\d/.exec(host.files.read(page))?.[0]);
  host.fail('host.shot', 'no screen');
  const inks = () => ['thin', 'thick'].map((id) => exportInkPng(session, [id], 'ink.png'));
  // All three start together and queue in this order. The board's capture meets the failure, and
  // the two ink captures, which share one page file, must each still see their own stroke.
  expect(await Promise.all([exportBoard(session, 'png'), ...inks()])).toEqual([
    null,
    'stroke-width:4',
    'stroke-width:9',
  ]);
  // Only the board export reports by toast; a failed ink export would reject instead.
  expect(currentToast.value?.text).toBe('Export failed: no screen');
});
