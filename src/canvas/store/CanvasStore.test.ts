/*
 * Drives a CanvasStore from two sides: the user's edits go in through the store, while the changes
 * of other programs go straight into the host's files. Before each test a board with the cards a
 * and b is written under a new path and its store acquired; afterwards the store is released.
 * Saves, retries and watch events take time, so a test has to advance the faked clock or flush
 * before it compares file and store. Boards are compared as strings of card ids, so that 'abc'
 * means these three cards in this order.
 */
import '../../../tests/support/fakeTimers';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, boardFileText, card, edge, idsOf, stroke } from '../../../tests/support/boardRecords';
import { letHost } from '../../../tests/support/otherHost';
import type { CanvasFile } from '../../bridge/records/boards';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultError } from '../../bridge/vaultTree';
import { currentToast, dismissToast } from '../../shared/toast/toast';
import { preparePathMove } from '../../state/files/pathMoves';
import { parseCanvasText } from '../document/canvasText';
import { addCanvasItems, appendStrokes, deleteCanvasItems, patchNodes, reorderNodes } from '../document/editCanvas';
import { canvasNodeIndex, inkStrokesOf } from '../document/readCanvas';
import { type CanvasStore, emptyCanvasSelection } from './CanvasStore';
import { acquireCanvasStore, lookupCanvasStore, releaseCanvasStore } from './canvasStores';
import { flushBoards } from './flushBoards';

setVaultSettings(host.initOptions());

const fullDisk = 'ORVU_ERROR: the disk is full';
/**
 * Gives each test a path of its own, so that nothing kept by path meets the board of an earlier
 * test.
 */
let boards = 0;
let path: string;
let store: CanvasStore;

/**
 * The id is also the label of the step, so the letters that undo and redo answer in the tests name
 * the card that was added.
 */
const add = (id: string, coalesce?: string) => store.apply(id, (doc) => addCanvasItems(doc, [card(id)]), { coalesce });
const shown = () => idsOf(store.doc.value.nodes).join('');
const inFile = (file = path) => idsOf(parseCanvasText(host.files.read(file)).nodes).join('');
/**
 * Fits both the toast about a conflict and the vault error about a failed save, because each ends
 * with the path of the copy.
 */
const namedCopy = (message: string | null | undefined) => /is in (.+)$/.exec(message ?? '')?.[1] ?? 'no copy';
const writeOutside = (ids: string) => host.files.write(path, boardFileText(board([...ids].map((id) => card(id)))));
/**
 * Longer than the 400 ms before an autosave and shorter than the 4000 ms before a retry: one wait
 * brings a save, but not the second try of a save that failed.
 */
const wait = () => vi.advanceTimersByTime(1000);

beforeEach(() => {
  host.reset();
  dismissToast();
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
  path = `board${boards++}.canvas`;
  writeOutside('ab');
  // Lets the events of this first write pass before there is a store that listens.
  wait();
  store = acquireCanvasStore(path);
});

afterEach(() => releaseCanvasStore(store));

test('a change is saved after a pause, or when the host asks, and its echo changes nothing', () => {
  add('c');
  // One millisecond short of the autosave pause.
  vi.advanceTimersByTime(399);
  expect([inFile(), store.dirty.value]).toEqual(['ab', true]);
  wait();
  // Had the echo been taken for a change by others, the newest step would not be 'c' any more.
  expect([inFile(), store.dirty.value, store.undoLabel()]).toEqual(['abc', false, 'c']);
  add('d');
  flushBoards();
  expect(inFile()).toBe('abcd');
});

test('a card that others have just added stays, also where the host has no hash for boards', () => {
  releaseCanvasStore(store);
  letHost('noHashOfSheetsAndBoards');
  store = acquireCanvasStore(path);
  add('c');
  writeOutside('abd');
  flushBoards();
  wait();
  // Sorted, because the test is about which cards survive and not about their order.
  expect([...inFile()].sort().join('')).toBe('abcd');
});

test('a board that ends as it began stays the same to the byte', () => {
  // Parsing and formatting would turn 1.0 into 1. Undo brings back the very document that was
  // saved, and for that one the store takes the old text as it is instead of formatting it.
  const text = '{ "nodes": [], "own": 1.0 }';
  host.files.write(path, text);
  wait();
  add('c');
  store.undo();
  releaseCanvasStore(store);
  expect(host.files.read(path)).toBe(text);
});

test('all views share one store, which saves when the last one leaves', () => {
  expect(acquireCanvasStore(path)).toBe(store);
  add('c');
  releaseCanvasStore(store);
  expect(lookupCanvasStore(path)).toBe(store);
  releaseCanvasStore(store);
  expect([lookupCanvasStore(path), inFile()]).toEqual([null, 'abc']);
});

// The cards c and d share a key and become one step, which keeps the label of its first change;
// endCoalesce makes e a step of its own in spite of the same key. Undoing e leaves the selection
// of a and d alone, and undoing 'c' removes d from the board and so from the selection.
test('a gesture is one step, and undoing it drops its cards from the selection', () => {
  add('c', 'drag');
  add('d', 'drag');
  store.endCoalesce();
  add('e', 'drag');
  const whole = store.doc.value;
  store.select({ ...emptyCanvasSelection, nodes: new Set(['a', 'd']) });
  expect([store.undo(), store.undo(), store.undo(), shown()]).toEqual(['e', 'c', null, 'ab']);
  expect([...store.selection.value.nodes]).toEqual(['a']);
  // A change that answers the same document is not recorded, so the two steps that were undone can
  // still be redone.
  expect(store.apply('nothing', (doc) => doc)).toBe(false);
  expect([store.redo(), store.redo(), store.canRedo.value]).toEqual(['c', 'e', false]);
  expect(store.doc.value).toBe(whole);
});

test('the history holds 200 steps', () => {
  // Makes 201 steps, one too many. The oldest is dropped, so undoing the other 200 ends at the
  // board after the first add, 'abc', and not at 'ab'.
  for (let step = 0; step <= 200; step++) add('c');
  while (store.canUndo.value) store.undo();
  expect(shown()).toBe('abc');
});

test('a run of outside changes is reviewed as one, and each can be undone', () => {
  for (const ids of ['abc', 'bcd']) {
    writeOutside(ids);
    wait();
  }
  // Measured from 'ab', where the run began, to 'bcd'. Undo then goes back by one outside change
  // only, to 'abc', and clears the review.
  expect(store.externalReview.value).toMatchObject({ added: ['c', 'd'], changed: [], removed: ['a'] });
  expect([store.undo(), shown(), store.externalReview.value]).toEqual(['External edit', 'abc', null]);
});

test('undo takes back what the user did, and leaves what others did since', () => {
  store.apply('Move', (doc) => patchNodes(doc, { a: { x: 500 } }));
  add('c');
  wait();
  // Starts from the file as the store has saved it, so that the outside change contains the move
  // and the card c and conflicts with neither.
  const both = parseCanvasText(host.files.read(path));
  host.files.write(path, boardFileText(addCanvasItems(patchNodes(both, { b: { text: 'theirs' } }), [card('t')])));
  wait();
  const at = () => [shown(), canvasNodeIndex(store.doc.value).get('a')?.x, textOf('b')];
  // The outside change came later, yet the newest step of the user is the one undone.
  expect([store.undo(), at()]).toEqual(['c', ['abt', 500, 'theirs']]);
  expect([store.undo(), at()]).toEqual(['Move', ['abt', card('a').x, 'theirs']]);
  expect([store.redo(), store.redo(), at()]).toEqual(['Move', 'c', ['abct', 500, 'theirs']]);
  wait();
  expect(inFile()).toBe('abct');
});

/**
 * With the id as key, writing on in one card stays a single step until endCoalesce.
 */
const write = (id: string, text: string) =>
  store.apply('Edit text', (doc) => patchNodes(doc, { [id]: { text } }), { coalesce: id });
const textOf = (id: string, doc = store.doc.value) => canvasNodeIndex(doc).get(id)?.text;
const cards = (...fields: object[]) => board(fields.map((each, index) => card('abcdef'.charAt(index), each)));

// Each row has a change by the user, a change by others and the nodes that must result. Only the
// fields given are compared, so {} is a card that has to be there but is not looked at; the number
// of cards must match. For a place that both have changed, the user's value wins.
test.each<[string, (doc: CanvasFile) => CanvasFile, (doc: CanvasFile) => CanvasFile, object[]]>([
  [
    'a card each',
    (doc) => addCanvasItems(doc, [card('m')]),
    (doc) => addCanvasItems(doc, [card('t')]),
    [{ id: 'a' }, { id: 'b' }, { id: 't' }, { id: 'm' }],
  ],
  [
    'a text, and the colour of its card',
    (doc) => patchNodes(doc, { a: { text: 'one two three' } }),
    (doc) => patchNodes(doc, { a: { color: '4' } }),
    [{ text: 'one two three', color: '4' }, {}],
  ],
  [
    'a text, and the order of the cards',
    (doc) => patchNodes(doc, { b: { text: 'mine' } }),
    (doc) => reorderNodes(doc, ['a'], 'front'),
    [{ id: 'b', text: 'mine' }, { id: 'a' }],
  ],
  [
    'a place twice',
    (doc) => patchNodes(doc, { a: { x: 1 } }),
    (doc) => patchNodes(doc, { a: { x: 2 } }),
    [{ x: 1 }, {}],
  ],
  [
    'a new text in a card that was deleted',
    (doc) => deleteCanvasItems(doc, ['a']),
    (doc) => patchNodes(doc, { a: { text: 'new' } }),
    [{ text: 'new' }, { id: 'b' }],
  ],
  [
    'an edge to a card that was deleted',
    (doc) => addCanvasItems(doc, [], [edge('a', 'b')]),
    (doc) => deleteCanvasItems(doc, ['a']),
    [{ id: 'b' }],
  ],
])('%s: the changes of both go together', (_, mine, theirs, result) => {
  // Taken before the user's change, so that both sides start from the same board and neither knows
  // of the other.
  const before = store.doc.value;
  store.apply('Mine', mine);
  host.files.write(path, JSON.stringify(theirs(before)));
  wait();
  const { nodes, edges } = parseCanvasText(host.files.read(path));
  expect(nodes).toMatchObject(result);
  // The store shows what the file holds, and no toast means that no version had to give way to a
  // copy. The edges are empty in the last row, too: an edge goes with its card.
  expect([store.doc.value.nodes, edges, currentToast.value]).toEqual([nodes, [], null]);
});

test('of one text, too, the changes of both go together, and undo takes back the own', () => {
  letHost('reconcilesOnlyFiles');
  write('a', 'Plant the beans\nand peas');
  wait();
  // Without this, the second text would join the first step, as the key is the same, and undo
  // would also take back the text that is already saved.
  store.endCoalesce();
  const saved = store.doc.value;
  write('a', 'Water the beans\nand peas');
  host.files.write(path, boardFileText(patchNodes(saved, { a: { text: 'Plant the beans\nand sweet peas' } })));
  wait();
  expect(textOf('a', parseCanvasText(host.files.read(path)))).toBe('Water the beans\nand sweet peas');
  store.undo();
  expect(textOf('a')).toBe('Plant the beans\nand sweet peas');
});

test('the strokes of both stay, also when they are the first', () => {
  store.apply('Draw', (doc) => appendStrokes(doc, [stroke('m')]));
  host.files.write(path, boardFileText(board([card('a')], [], [stroke('t')])));
  wait();
  // The file's stroke comes first and the own one after it.
  expect(idsOf(inkStrokesOf(parseCanvasText(host.files.read(path))))).toEqual(['t', 'm']);
});

test('of a text that both have changed the file wins, and the own version is in a copy', () => {
  write('a', 'mine');
  add('c');
  host.files.write(path, boardFileText(cards({ text: 'theirs' }, {})));
  wait();
  expect([shown(), inFile(), textOf('a')]).toEqual(['abc', 'abc', 'theirs']);
  expect(textOf('a', parseCanvasText(host.files.read(namedCopy(currentToast.value?.text))))).toBe('mine');
  // Where an outside change replaces the user's own words, it is recorded as an ordinary step, so
  // the first undo brings them back.
  expect([store.undo(), textOf('a')]).toEqual(['Merge external edit', 'mine']);
});

test('a copy keeps what the board gave up, also when the board goes into a copy, too', () => {
  write('a', 'mine');
  add('c');
  // The disk fills up only when the first copy is being made. The own text goes into that copy and
  // the boards are merged, but the save that follows fails, and the merged board needs a second
  // copy.
  host.before('conflictSidecar', () => host.fail('write', fullDisk));
  host.files.write(path, boardFileText(cards({ text: 'theirs' }, {})));
  releaseCanvasStore(store);
  // The toast names the first copy, with the text that gave way, and the vault error the second.
  // They must differ, or the merged board would have replaced the only text with 'mine'.
  const copies = [currentToast.value?.text, vaultError.value].map(namedCopy);
  expect(copies.map((copy) => textOf('a', parseCanvasText(host.files.read(copy))))).toEqual(['mine', 'theirs']);
  store = acquireCanvasStore(path);
});

test('what somebody writes stays under the caret, and the other version is in one copy', () => {
  const letGo = store.keepOpen('a');
  // A set, because the later rounds write on in the first copy and raise no new toast: the three
  // names must come out as one.
  const copies = new Set<string>();
  for (const [mine, theirs] of [
    ['m', 'th'],
    ['mi', 'thei'],
    ['min', 'theirs'],
  ] as const) {
    write('a', mine);
    host.files.write(path, boardFileText(cards({ text: theirs }, {})));
    wait();
    copies.add(namedCopy(currentToast.value?.text));
    expect([textOf('a'), textOf('a', parseCanvasText(host.files.read(path)))]).toEqual([mine, mine]);
  }
  expect([...copies].map((copy) => textOf('a', parseCanvasText(host.files.read(copy))))).toEqual(['theirs']);
  letGo();
});

test('a card in which somebody writes stays when an old board is put back, or the card is deleted', () => {
  const old = host.files.read(path);
  const letGo = store.keepOpen('a');
  // Each save adds the text that it replaces to those typed over in the open card: first the
  // card's original text, then 'one'. The old board below comes with such a text, which must not
  // win against 'one two'.
  for (const text of ['one', 'one two']) {
    write('a', text);
    wait();
  }
  host.files.write(path, old);
  wait();
  expect([textOf('a'), textOf('a', parseCanvasText(host.files.read(path)))]).toEqual(['one two', 'one two']);
  host.files.write(path, boardFileText(board([card('b')])));
  wait();
  expect([shown(), inFile(), textOf('a')]).toEqual(['ab', 'ab', 'one two']);
  letGo();
  // The same deletion as before, which now goes through because nobody writes in the card any
  // more.
  host.files.write(path, boardFileText(board([card('b')])));
  wait();
  expect([shown(), inFile()]).toEqual(['b', 'b']);
});

test.each(['conflictSidecar', 'canvasFormat'])('while %s fails, both versions stay', (method) => {
  // Enough failures for every try in this test, including the one that preparePathMove brings
  // about.
  host.fail(method, fullDisk, 9);
  write('a', 'mine');
  host.files.write(path, boardFileText(cards({ text: 'theirs' }, {})));
  wait();
  expect([textOf('a'), textOf('a', parseCanvasText(host.files.read(path))), store.dirty.value]).toEqual([
    'mine',
    'theirs',
    true,
  ]);
  expect(vaultError.value).toContain(fullDisk);
  // A move is refused while the board is dirty, so that unsaved changes are not left behind at the
  // old path.
  expect(() => preparePathMove(path)).toThrow('could not be saved');
  host.reset();
});

test('a board that can not be saved says so, and is saved as soon as the disk takes it', () => {
  host.fail('write', fullDisk, 2);
  add('c');
  wait();
  expect([inFile(), vaultError.value]).toEqual(['ab', `${path}: ${fullDisk}`]);
  // The saves at 400 and 4400 ms use up the two failures, and the retry at 8400 ms gets through.
  vi.advanceTimersByTime(10_000);
  expect([inFile(), store.dirty.value]).toEqual(['abc', false]);
});

test('a byte-order mark stays', () => {
  host.files.write(path, `\uFEFF${boardFileText(cards({}))}`);
  wait();
  add('c');
  wait();
  expect(host.files.read(path)).toBe(`\uFEFF${boardFileText(board([card('a'), card('c')]))}`);
});

test('what can not be saved at closing goes into a copy, or waits for the disk', () => {
  host.fail('write', fullDisk);
  add('c');
  releaseCanvasStore(store);
  expect(inFile(namedCopy(vaultError.value))).toBe('abc');

  store = acquireCanvasStore(path);
  // With the copy failing as well, the text is parked and written once the disk takes it, although
  // the store is gone by then. The result is 'abd' without c, because c went into the copy and
  // never into the file.
  for (const method of ['write', 'conflictSidecar']) host.fail(method, fullDisk);
  add('d');
  releaseCanvasStore(store);
  vi.advanceTimersByTime(10_000);
  expect(inFile()).toBe('abd');
});

test.each([
  ['at once', 0, 0],
  ['and the new name comes late', 0, 1000],
  ['and the old name goes after the next save', 1000, 0],
])('a board that another program renames, %s, is saved there with all its cards', (_, beforeRemoval, beforeCopy) => {
  const moved = `moved ${path}`;
  const text = host.files.read(path);
  add('c');
  // In the last row the new file is there before c is saved under the old name. It therefore holds
  // an earlier text of the board, and the c that it lacks has to count as new, not as deleted by
  // others.
  if (beforeRemoval > 0) host.files.write(moved, text);
  vi.advanceTimersByTime(beforeRemoval);
  host.files.remove(path);
  vi.advanceTimersByTime(beforeCopy);
  host.files.write(moved, text);
  add('d');
  vi.advanceTimersByTime(5000);
  expect([inFile(moved), host.files.exists(path), store.path, lookupCanvasStore(moved)]).toEqual([
    'abcd',
    false,
    moved,
    store,
  ]);
  expect([store.undo(), store.undo(), shown()]).toEqual(['d', 'c', 'ab']);
  // A copy would mean that the store had given the board up as deleted instead of waiting for its
  // new name.
  expect(host.calls.some(({ method }) => method === 'conflictSidecar')).toBe(false);
});

test.each([
  ['missing', () => host.files.remove(path)],
  ['invalid', () => host.files.write(path, '{')],
])('a board that was %s comes back, with its unsaved cards one undo away', (kind, spoil) => {
  add('c');
  spoil();
  // A missing board may turn up under another name.
  vi.advanceTimersByTime(3000);
  // A store that isn't ready refuses changes and undo, but it keeps the document it had. That is
  // how 'abc' can become the state before the 'External edit' below.
  expect([store.status.value.kind, add('d'), store.undo()]).toEqual([kind, false, null]);
  writeOutside('x');
  wait();
  expect([store.status.value.kind, store.readOnly.value, shown()]).toEqual(['ready', false, 'x']);
  expect([store.undo(), shown()]).toEqual(['External edit', 'abc']);
});

test('an undo holds after a save that was written but reported as failed', () => {
  // Writes the file and then throws, so the store believes that 'ab' is still on the disk while it
  // holds 'abc'.
  host.before('write', (file: string, text: string, hash: string) => {
    vaultStore().write(file, text, hash);
    throw new Error('ORVU_ERROR: no answer');
  });
  add('c');
  store.flush();
  // The board now equals the last version known to be saved. The store must write all the same,
  // since the failed save may have reached the disk; otherwise c would stay in the file or come
  // back as a card of somebody else.
  store.undo();
  wait();
  expect([shown(), inFile()]).toEqual(['ab', 'ab']);
});

test('a board that was undone to its saved state follows the file', () => {
  add('c');
  // Leaves the store dirty with nothing to write. Such a save doesn't touch the file, so the store
  // has to read it separately to find 'x'.
  store.undo();
  writeOutside('x');
  wait();
  expect([shown(), inFile()]).toEqual(['x', 'x']);
});

test('a board that the host could not read is there as soon as it can', () => {
  releaseCanvasStore(store);
  host.fail('readText', 'ORVU_ERROR: no answer');
  store = acquireCanvasStore(path);
  expect(store.status.value.kind).toBe('missing');
  // The file exists and only the answer was lacking, so the store looks again by itself after 4000
  // ms, without any watch event.
  vi.advanceTimersByTime(4000);
  expect([store.status.value.kind, shown()]).toEqual(['ready', 'ab']);
});
