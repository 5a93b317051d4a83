import '../../../tests/support/fakeTimers';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, boardFileText, card, idsOf } from '../../../tests/support/boardRecords';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultError } from '../../bridge/vaultTree';
import { currentToast } from '../../shared/toast/toast';
import { preparePathMove } from '../../state/files/pathMoves';
import { parseCanvasText } from '../document/canvasText';
import { addCanvasItems, patchNodes } from '../document/editCanvas';
import { type CanvasStore, emptyCanvasSelection } from './CanvasStore';
import { acquireCanvasStore, lookupCanvasStore, releaseCanvasStore } from './canvasStores';
import { flushBoards } from './flushBoards';

setVaultSettings(host.initOptions());

const fullDisk = 'ORVU_ERROR: the disk is full';
let boards = 0;
let path: string;
let store: CanvasStore;

const add = (id: string, coalesce?: string) => store.apply(id, (doc) => addCanvasItems(doc, [card(id)]), { coalesce });
const shown = () => idsOf(store.doc.value.nodes).join('');
const inFile = (file = path) => idsOf(parseCanvasText(host.files.read(file)).nodes).join('');
const namedCopy = (message: string | null | undefined) => /is in (.+)$/.exec(message ?? '')?.[1] ?? 'no copy';
const writeOutside = (ids: string) => host.files.write(path, boardFileText(board([...ids].map((id) => card(id)))));
const wait = () => vi.advanceTimersByTime(1000);

beforeEach(() => {
  host.reset();
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
  path = `board${boards++}.canvas`;
  writeOutside('ab');
  wait();
  store = acquireCanvasStore(path);
});

afterEach(() => releaseCanvasStore(store));

test('a change is saved after a pause, or when the host asks, and its echo changes nothing', () => {
  add('c');
  vi.advanceTimersByTime(399);
  expect([inFile(), store.dirty.value]).toEqual(['ab', true]);
  wait();
  expect([inFile(), store.dirty.value, store.undoLabel()]).toEqual(['abc', false, 'c']);
  add('d');
  flushBoards();
  expect(inFile()).toBe('abcd');
});

test('a board that ends as it began stays the same to the byte', () => {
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

test('a gesture is one step, and undoing it drops its cards from the selection', () => {
  add('c', 'drag');
  add('d', 'drag');
  store.endCoalesce();
  add('e', 'drag');
  const whole = store.doc.value;
  store.select({ ...emptyCanvasSelection, nodes: new Set(['a', 'd']) });
  expect([store.undo(), store.undo(), store.undo(), shown()]).toEqual(['e', 'c', null, 'ab']);
  expect([...store.selection.value.nodes]).toEqual(['a']);
  expect(store.apply('nothing', (doc) => doc)).toBe(false);
  expect([store.redo(), store.redo(), store.canRedo.value]).toEqual(['c', 'e', false]);
  expect(store.doc.value).toBe(whole);
});

test('the history holds 200 steps', () => {
  for (let step = 0; step <= 200; step++) add('c');
  while (store.canUndo.value) store.undo();
  expect(shown()).toBe('abc');
});

test('a run of outside changes is reviewed as one, and each can be undone', () => {
  for (const ids of ['abc', 'bcd']) {
    writeOutside(ids);
    wait();
  }
  expect(store.externalReview.value).toMatchObject({ added: ['c', 'd'], changed: [], removed: ['a'] });
  expect([store.undo(), shown(), store.externalReview.value]).toEqual(['External edit', 'abc', null]);
});

test('edits in different places are merged', () => {
  store.apply('Move', (doc) => patchNodes(doc, { a: { x: 7 } }));
  writeOutside('abc');
  wait();
  expect([inFile(), store.doc.value.nodes[0]?.x, store.undoLabel()]).toEqual(['abc', 7, 'Merge external edit']);
});

test.each([
  ['edits in the same place', null],
  ['a merge that is broken', '{"nodes":['],
  ['a merge that doubles a card', boardFileText(board([...'abcxc'].map((id) => card(id))))],
  ['a merge that lacks a card', boardFileText(board([card('a'), card('b'), card('x')]))],
])('after %s the file wins, and the own version is in a copy', (_, merged) => {
  if (merged) host.answer('reconcile', () => ({ kind: 'merged', merged }));
  add('c');
  writeOutside('abx');
  wait();
  expect([shown(), inFile(), inFile(namedCopy(currentToast.value?.text))]).toEqual(['abx', 'abx', 'abc']);
  expect([store.undo(), shown()]).toEqual(['External edit', 'abc']);
});

test('a text never lands on another card that has taken its place in the file', () => {
  const [a, b] = [card('a', { text: '' }), card('b', { text: '' })];
  host.files.write(path, boardFileText(board([a, b])));
  wait();
  store.apply('Edit text', (doc) => patchNodes(doc, { b: { text: 'mine' } }));
  host.files.write(path, boardFileText(board([b, a])));
  wait();
  expect(store.doc.value.nodes).toEqual([b, a]);
  expect(parseCanvasText(host.files.read(namedCopy(currentToast.value?.text))).nodes[1]?.text).toBe('mine');
});

test.each(['conflictSidecar', 'reconcile', 'canvasFormat'])('while %s fails, both versions stay', (method) => {
  host.fail(method, fullDisk, 9);
  add('c');
  writeOutside('abx');
  wait();
  expect([shown(), inFile(), store.dirty.value]).toEqual(['abc', 'abx', true]);
  expect(vaultError.value).toContain(fullDisk);
  expect(() => preparePathMove(path)).toThrow('could not be saved');
  host.reset();
});

test('what can not be saved at closing goes into a copy, or waits for the disk', () => {
  host.fail('write', fullDisk);
  add('c');
  releaseCanvasStore(store);
  expect(inFile(namedCopy(vaultError.value))).toBe('abc');

  store = acquireCanvasStore(path);
  for (const method of ['write', 'conflictSidecar']) host.fail(method, fullDisk);
  add('d');
  releaseCanvasStore(store);
  vi.advanceTimersByTime(10_000);
  expect(inFile()).toBe('abd');
});

test.each([
  ['missing', () => host.files.remove(path)],
  ['invalid', () => host.files.write(path, '{')],
])('a board that was %s comes back, with its unsaved cards one undo away', (kind, spoil) => {
  add('c');
  spoil();
  wait();
  expect([store.status.value.kind, add('d'), store.undo()]).toEqual([kind, false, null]);
  writeOutside('x');
  wait();
  expect([store.status.value.kind, store.readOnly.value, shown()]).toEqual(['ready', false, 'x']);
  expect([store.undo(), shown()]).toEqual(['External edit', 'abc']);
});

test('an undo holds after a save that was written but reported as failed', () => {
  host.before('write', (file: string, text: string, hash: string) => {
    vaultStore().write(file, text, hash);
    throw new Error('ORVU_ERROR: no answer');
  });
  add('c');
  store.flush();
  store.undo();
  wait();
  expect([shown(), inFile()]).toEqual(['ab', 'ab']);
});

test('a board that was undone to its saved state follows the file', () => {
  add('c');
  store.undo();
  writeOutside('x');
  wait();
  expect([shown(), inFile()]).toEqual(['x', 'x']);
});
