/*
 * Drives copy, cut, paste and drop through their real handlers on a session opened from a small
 * board, then compares the resulting document and toast. Clipboard and drag events are built by
 * hand around a `DataTransfer`, so what a cut writes can be handed straight to a paste. Failures
 * of the host are staged with `host.fail` just before the call that should meet them.
 */
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, card, edge, stroke } from '../../../tests/support/boardRecords';
import { openTestSession } from '../../../tests/support/testSession';
import { hostClipboard, installHostClipboard } from '../../bridge/hostClipboard';
import { currentToast } from '../../shared/toast/toast';
import { selectItems } from '../commands/editBoard';
import { canvasIds } from '../document/readCanvas';
import { copyBoardSelection } from './copy';
import { dropOnBoard } from './drop';
import { pasteFromClipboard, pasteIntoBoard, storeAttachments } from './paste';

function transferOf(text?: string): DataTransfer {
  const data = new DataTransfer();
  if (text !== undefined) data.setData('text/plain', text);
  return data;
}

/**
 * Serves for copy and cut too, since the handlers read the event's data and target but not its
 * type.
 */
const eventWith = (clipboardData: DataTransfer) => new ClipboardEvent('paste', { clipboardData });

test('a cut group comes back with its cards, inner edges and ink, by event and by menu', async () => {
  const group = card('g', { type: 'group', width: 200, height: 200 });
  const edges = [edge('g', 'a'), edge('a', 'far')];
  const session = openTestSession(board([group, card('a'), card('far', { x: 900 })], edges, [stroke('s')]));
  const data = transferOf();
  selectItems(session, { edges: ['ga'] });
  // An edge alone makes no payload, so the event is left to the page.
  expect(copyBoardSelection(session, eventWith(data), true)).toBe(false);
  selectItems(session, { nodes: ['g'], strokes: ['s'] });
  copyBoardSelection(session, eventWith(data), true);
  // Only the group was selected, yet `a` goes with it, and so do both edges.
  expect([...canvasIds(session.store.doc.value)]).toEqual(['far']);
  expect(Object.keys(JSON.parse(data.getData('text/plain')))).toEqual(['nodes', 'edges', 'center']);

  pasteIntoBoard(session, eventWith(data));
  installHostClipboard();
  // Only the plain text gets here, which has no strokes. The menu's paste finds the ink again
  // because this text equals that of the last copy.
  await hostClipboard.writeText(data.getData('text/plain'));
  await pasteFromClipboard(session, { x: 0, y: 0 });
  const doc = session.store.doc.value;
  // `far` stays, and each of the two pastes adds a group, a card, an edge and a stroke: 1 + 2 × 4
  // = 9.
  expect(canvasIds(doc).size).toBe(9);
  expect(doc.edges[1]).toMatchObject({ fromNode: doc.nodes[3]?.id, toNode: doc.nodes[4]?.id });
  const ink = (x: number, y: number) => stroke('', { id: expect.any(String), x, y });
  // The group's centre is (100, 100), so pasting at (0, 0) moves the stroke by -100 both ways.
  expect(doc.orvu?.ink).toEqual([ink(100, 300), ink(-100, -100)]);

  host.fail('host.readClipboardText', 'denied');
  await pasteFromClipboard(session, { x: 0, y: 0 });
  expect([currentToast.value?.text, session.store.doc.value]).toEqual(['Could not reach the clipboard.', doc]);
});

test.each([
  ['  indented\n', [{ type: 'text', text: '  indented' }]],
  [' HTTP://example.org/a ', [{ type: 'link', url: 'HTTP://example.org/a' }]],
  ['https://example.org now', [{ type: 'text' }]],
  ['{"nodes":[{"id":"a"}]}', [{ text: '{"nodes":[{"id":"a"}]}' }]],
  [JSON.stringify({ nodes: [card('a')], edges: [null, edge('a', 'gone')] }), [{ x: 150, y: 350 }]],
  ['flowchart LR\nA-->B', [{ text: 'A' }, { text: 'B' }]],
  ['graph of our sales', []],
  [' \n', []],
])('pasting %j', (text, nodes) => {
  const session = openTestSession(board([]));
  pasteIntoBoard(session, eventWith(transferOf(text)));
  // `toMatchObject` also compares the arrays' lengths, so a surplus card fails; `null` shows that
  // no editor was opened.
  expect([session.store.doc.value.nodes, session.editing.value]).toMatchObject([nodes, null]);
});

test('a dropped folder places 64 of its files, a path one, a domain a link', () => {
  for (let number = 0; number < 70; number++) host.files.write(`many/sub/${number}.md`, '');
  const session = openTestSession(board([]));
  for (const text of ['many', 'many/sub/7.md', 'example.org']) {
    dropOnBoard(session, new DragEvent('drop', { dataTransfer: transferOf(text) }));
  }
  // The folder's cards fill the first 64 places, which leaves those of the two later drops.
  expect(session.store.doc.value.nodes.slice(64)).toMatchObject([
    { file: 'many/sub/7.md' },
    { url: 'https://example.org' },
  ]);
  expect(currentToast.value?.text).toBe('Placed the first 64 of 70 files');
});

test('a file that can’t be stored is told of, and the others are kept', async () => {
  openTestSession(board([]));
  host.fail('write', 'disk full');
  // Files are stored one after another, each with its own catch, so the PDF's failure doesn't stop
  // the picture.
  const paths = await storeAttachments([new File(['a'], 'a.pdf'), new File(['b'], 'b.png', { type: 'image/png' })]);
  expect(paths).toEqual([expect.stringMatching(/Pasted image \d{14}\.png$/)]);
  expect(currentToast.value?.text).toBe('a.pdf was not added: disk full');
});
