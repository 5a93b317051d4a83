/*
 * Checks board operations through the host's `call`, so the JSON on the way in and out is covered
 * too. Tables pair operations with the places, cards or error texts they should give. All tests
 * share one host, but each board travels in the arguments and comes back in the answer, so no test
 * depends on what another left behind.
 */
import { expect, test } from 'vitest';
import type { BoardOpsResult, CanvasFile } from '../../../src/bridge/records/boards';
import { board, card, edge, stroke } from '../../../tests/support/boardRecords';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

const page = createHost(memoryFiles()).connect(null, () => {});

function run(before: unknown, ...operations: object[]) {
  const answer = page.call('canvasOps', [JSON.stringify(before), JSON.stringify(operations), null]) as BoardOpsResult;
  const doc: CanvasFile = JSON.parse(answer.doc);
  // Places are put as "id x y" to keep the tables short. A board may hold null among its nodes,
  // hence the optional access.
  return { ...answer, doc, places: doc.nodes.map((node) => `${node?.id} ${node?.x} ${node?.y}`).join(', ') };
}

const near = (id: string, dir: string) => ({ op: 'add_node', id, kind: 'text', near: { id: 'a', dir } });
const three = board([card('a'), card('b', { x: 130, y: 20, width: 50 }), card('c', { x: 500, y: 300 })]);
const abc = ['a', 'b', 'c'];

// Plain cards measure 100 by 100. A new text card is 260 by 60 and keeps a gap of 40, so beside
// `a` it lands at 140 and 20. Aligning to the right uses the far edge, 600, so `b`, 50 wide, goes
// to 550. Distributing leaves 350 between the outer cards, 175 on each side of `b`. A tree grows
// along edges in either direction, with the left side for edges into the root. In the last tree
// `c` would overlap `a` at y 20, so it goes below, at 140. An aligned group carries its cards
// along.
test.each([
  [[near('n', 'right')], 'n 140 20', board([card('a')])],
  [[near('m', 'up'), near('n', 'up')], 'm -80 -100, n 220 -100', board([card('a')])],
  [[{ op: 'align', ids: abc, to: 'right' }], 'a 500 0, b 550 20, c 500 300', three],
  [[{ op: 'align', ids: abc, to: 'center_y' }], 'a 0 150, b 130 150, c 500 150', three],
  [[{ op: 'distribute', ids: abc, axis: 'x' }], 'a 0 0, b 275 20, c 500 300', three],
  [[{ op: 'tidy' }], 'a 0 0, b 140 0, c 0 140', three],
  [[{ op: 'layout', algo: 'grid' }], 'a 0 0, b 140 0, c 0 140', three],
  [
    [{ op: 'layout', algo: 'layered' }],
    'a 0 400, b 25 200, c 0 0',
    { ...three, edges: [edge('c', 'b'), edge('b', 'a')] },
  ],
  [
    [{ op: 'layout', algo: 'tree', root: 'c' }],
    'a 850 300, b 700 300, c 500 300',
    { ...three, edges: [edge('c', 'b'), edge('a', 'b')] },
  ],
  [
    [{ op: 'layout', algo: 'tree', root: 'a' }],
    'b 225 -70, c 200 70',
    { ...three, edges: [edge('a', 'b'), edge('a', 'c')] },
  ],
  [[{ op: 'layout', algo: 'tree', root: 'a', ids: ['c'] }], 'c -200 0', { ...three, edges: [edge('c', 'a')] }],
  [[{ op: 'layout', algo: 'tree', root: 'b', ids: ['c'] }], 'c -70 140', { ...three, edges: [edge('c', 'b')] }],
  [
    [{ op: 'align', ids: ['g', 'a', 'b'], to: 'left' }],
    'g -500 0, a -490 10, b -500 400',
    board([
      card('g', { type: 'group', width: 200, height: 200 }),
      card('a', { x: 10, y: 10 }),
      card('b', { x: -500, y: 400 }),
    ]),
  ],
])('%j gives %s', (operations, places, before) => {
  // A row names only the cards that matter to it, so the text is searched for and not compared
  // whole.
  expect(run(before, ...operations).places).toContain(places);
});

test('only what differs is reported, and all else goes back as it came', () => {
  // Null, an unknown type and a second card with the id `a` must all survive untouched; the
  // operation moves the first `a` only.
  const odd = [null, { id: 'u', type: 'future' }, card('a', { x: 7 })];
  const before = { extra: 1, ...board([card('a', { own: 1 }), card('b', { x: 50 })], [], [stroke('s')]) };
  // The far right edge is 150, that of `b`. So `a` moves to 50, and `b`, already in place, is not
  // reported as changed.
  const result = run({ ...before, nodes: [...before.nodes, ...odd] }, { op: 'align', ids: ['a', 'b'], to: 'right' });
  expect(result).toMatchObject({ created: [], changed: ['a'], deleted: [] });
  expect(result.doc).toEqual({ ...before, nodes: [card('a', { own: 1, x: 50 }), card('b', { x: 50 }), ...odd] });
});

test('a new group lies behind its cards, and ungrouping takes only it and its edges', () => {
  const { doc, created: [id = ''] = [] } = run(three, { op: 'group', ids: ['a', 'b'] });
  // First in the list means drawn first, thus behind. The two cards span 180 by 120, and 20 on
  // every side makes 220 by 160 from -20.
  expect(doc.nodes[0]).toEqual({ id, type: 'group', x: -20, y: -20, width: 220, height: 160 });
  // The added edge ends at the group, so it has to go with it; its id is made of its two ends.
  const ungrouped = run({ ...doc, edges: [edge('c', id)] }, { op: 'ungroup', id });
  expect([ungrouped.doc, ungrouped.deleted]).toEqual([three, [id, `c${id}`]]);
});

test.each([{ op: 'tidy' }, { op: 'layout', algo: 'grid' }])('%j takes along the ink on a card', (operation) => {
  const cards = [card('a'), card('b', { x: 300, y: 20 })];
  // Card `b` moves by -160 and -20, and the stroke on it goes from 330, 60 to 170, 40. The other
  // stroke lies on no card and stays.
  const ink = [stroke('on b', { x: 330, y: 60 }), stroke('beside', { x: 200, y: 0 })];
  const { doc, changed } = run(board(cards, [], ink), operation);
  const [b, onB] = [doc.nodes[1], doc.orvu?.ink?.[0]];
  expect(b).toMatchObject({ x: 140, y: 0 });
  expect([onB, doc.orvu?.ink?.[1]]).toEqual([stroke('on b', { x: 170, y: 40 }), ink[1]]);
  expect(changed).toEqual(['b', 'on b']);
});

// `constructor` is a name that plain objects inherit, so a bare lookup would find something.
// "graph of our sales" starts like a flowchart without being one.
test.each([
  [{ op: 'connect', from: 'a', to: 'gone' }, 'no card gone'],
  [near('b', 'up'), 'b is taken'],
  [{ op: 'ungroup', id: 'a' }, 'no group'],
  [{ op: 'constructor' }, 'no operation'],
  [{ op: 'from_mermaid', source: 'graph of our sales' }, 'no flowchart'],
  [{ op: 'from_mermaid', source: 'sequenceDiagram\nA->>B: hi' }, 'no flowchart'],
])('%j is refused', (operation, message) => {
  expect(() => run(three, operation)).toThrow(message);
});

// A node without a text shows its id, and `&` joins each node on one side to the other. In the
// last source the subgraph, end, style and broken lines make the four skipped; `ending` must not
// be taken for `end`, nor `__proto__` for anything but an id.
test.each([
  ['graph TD; A-->B; B --- C', 'A, B, C', 'A>B, B-C', 0],
  [
    'flowchart LR\n a["x [1]; y"] -->|yes| b{Ok?} -- no way --> c((End))',
    'x [1]; y, Ok? diamond, End circle',
    'x [1]; y>Ok? yes, Ok?>End no way',
    0,
  ],
  [
    'graph\n%% note\nA & B -.-> C[(Store)]\nA([Go<br>on]) == so ==> A2',
    'Go\non pill, B, Store database, A2',
    'Go\non>Store, B>Store, Go\non>A2 so',
    0,
  ],
  [
    'graph BT\nsubgraph s\n__proto__ --> ending\nend\nstyle A fill:red\nX --> [broken',
    '__proto__, ending',
    '__proto__>ending',
    4,
  ],
])('the flowchart %j becomes cards', (source, cards, edges, skipped) => {
  const { doc, ...result } = run(board([]), { op: 'from_mermaid', source, x: 10, y: 10 });
  const textOf = (id: string) => doc.nodes.find((node) => node.id === id)?.text;
  const lines = (list: (string | undefined)[][]) => list.map((words) => words.join(' ').trim()).join(', ');
  expect(lines(doc.nodes.map((node) => [node.text, node.styleAttributes?.shape]))).toBe(cards);
  // An arrow is the default and is not stored, so a `toEnd` that is present marks a plain line,
  // shown as "-".
  expect(lines(doc.edges.map((e) => [`${textOf(e.fromNode)}${e.toEnd ? '-' : '>'}${textOf(e.toNode)}`, e.label]))).toBe(
    edges,
  );
  expect(result.skipped).toBe(skipped);
  expect(doc.nodes.every(({ x, y, width }) => [x, y, width].every(Number.isInteger))).toBe(true);
});

test('as a note, groups are headings and cards stand in reading order', () => {
  const doc = board(
    [
      card('g', { type: 'group', label: 'Beds', width: 400, height: 200 }),
      card('b', { type: 'file', file: 'pear.png', x: 200, y: 5 }),
      card('a', { type: 'file', file: 'Garden/Plan.md', subpath: '#May', x: 10, y: 10 }),
      card('t', { text: '# Start\nhere\n', y: 500 }),
    ],
    [edge('t', 'a', { label: 'see' })],
  );
  // `t` lies far below the group yet comes first, because loose cards precede groups. Inside the
  // group `a` precedes `b` although it is 5 lower: they share a row, which is read from the left.
  expect(page.call('canvasToMarkdown', [JSON.stringify(doc)])).toBe(
    '# Start\nhere\n\n- see → [[Garden/Plan#May]]\n\n## Beds\n\n[[Garden/Plan#May]]\n\n![[pear.png]]\n',
  );
});
