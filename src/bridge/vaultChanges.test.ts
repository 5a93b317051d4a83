/*
 * Drives the change pipeline against a test host: files are written there, batches are handed in
 * directly or through the store's watcher, and signals, listeners and recorded host calls are
 * checked. Tree, revision and error are module state that lives on from one test to the next, so
 * revisions are compared as differences and listeners are mostly taken off again.
 */
import { effect } from '@preact/signals';
import { beforeEach, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import type { WatchEvent } from './records/vault';
import {
  fanOutWatchEvents,
  loadVault,
  noteWritten,
  onNoteWritten,
  onVaultChanges,
  vaultRevision,
} from './vaultChanges';
import { setVaultSettings } from './vaultSettings';
import { deliverWatchEvents } from './vaultStore';
import { filePathSet, refreshTree, vaultError, vaultFiles, vaultFolders, vaultNoteCount, vaultTree } from './vaultTree';

const timesCalled = (method: string) => host.calls.filter((call) => call.method === method).length;
const changes = (...paths: string[]): WatchEvent[] => paths.map((path) => ({ path, kind: 'modify' }));
/**
 * Nine notes, one more than the eight events up to which a batch is checked path by path.
 */
const manyNotes = Array.from({ length: 9 }, (_, index) => `many/${index}.md`);

beforeEach(() => {
  // Comes first: without a vault in the settings, `refreshTree` could only report an error.
  setVaultSettings(host.initOptions());
  for (const path of ['Garden/Beds/plan.canvas', 'Garden/Garden.md', 'top.md', ...manyNotes])
    host.files.write(path, 'x');
  refreshTree();
  // Last, so that the tree read just above doesn't count in `timesCalled`.
  host.reset();
});

test('the tree tells files and folders in its order, and counts notes', () => {
  expect(vaultFolders.value).toEqual(['Garden', 'Garden/Beds', 'many']);
  expect(vaultFiles.value.map((file) => file.path)).toEqual([
    'Garden/Beds/plan.canvas',
    'Garden/Garden.md',
    ...manyNotes,
    'top.md',
  ]);
  // Nine in `many`, `Garden.md` and `top.md`; the canvas is a file but doesn't count as a note.
  expect(vaultNoteCount.value).toBe(11);
});

test('a refresh replaces only what changed', () => {
  const [garden, many] = vaultTree.value;
  const files = vaultFiles.value;
  const paths = filePathSet.value;
  refreshTree();
  expect(vaultFiles.value).toBe(files);

  host.files.write('many/new.md', 'x');
  refreshTree();
  expect(vaultTree.value[0]).toBe(garden);
  expect(vaultTree.value[1]).not.toBe(many);
  // The folder is a new object because its list of children grew, yet the children that stayed the
  // same are carried over into it.
  expect(vaultTree.value[1]?.children[0]).toBe(many?.children[0]);
  expect(filePathSet.value).not.toBe(paths);
  host.files.remove('many/new.md');
});

test('a refused refresh keeps the old tree and says why, until the next one works', () => {
  const before = vaultTree.value;
  // Fails one call only: the second refresh below gets through and clears the error.
  host.fail('tree', 'the folder is gone');
  refreshTree();
  expect(vaultError.value).toBe('the folder is gone');
  expect(vaultTree.value).toBe(before);
  refreshTree();
  expect(vaultError.value).toBeNull();
});

// The first two rows sit on either side of the limit: eight known files leave the tree alone, nine
// have it read. `Garden` is a folder, so it is missing from `filePathSet` and counts as unknown.
// Paths under `.orvu/` touch neither tree nor revision, but listeners still get them.
test.each<[string, WatchEvent[], { trees: number; revisions: number }]>([
  ['known files', changes('top.md', ...manyNotes.slice(0, 7)), { trees: 0, revisions: 1 }],
  ['many files', changes(...manyNotes), { trees: 1, revisions: 1 }],
  ['a new file or a folder', changes('Garden'), { trees: 1, revisions: 1 }],
  ['a deleted file', [{ path: 'top.md', kind: 'delete' }], { trees: 1, revisions: 1 }],
  ['settings alone', changes('.orvu/explorer.json', '.orvu/new.json'), { trees: 0, revisions: 0 }],
])('after a change of %s', (_, events, { trees, revisions }) => {
  const heard: unknown[] = [];
  const before = vaultRevision.value;
  const stop = onVaultChanges((batch) => heard.push(batch));
  fanOutWatchEvents(events);
  stop();
  // The listener is off by now, so this batch must not turn up in `heard`.
  fanOutWatchEvents([]);
  expect(heard).toEqual([events]);
  expect(timesCalled('tree')).toBe(trees);
  expect(vaultRevision.value - before).toBe(revisions);
});

test('who follows the revision sees the new tree, once for each batch', () => {
  const seen: boolean[] = [];
  const stop = effect(() => {
    // Reading the value is what subscribes the effect to the revision.
    vaultRevision.value;
    seen.push(filePathSet.value.has('many/new.md'));
  });
  host.files.write('many/new.md', 'x');
  fanOutWatchEvents([{ path: 'many/new.md', kind: 'create' }]);
  stop();
  host.files.remove('many/new.md');
  // The first entry is the run on creation. The revision goes up before the tree is read, so
  // without the batch around both the effect would also run in between and add another false.
  expect(seen).toEqual([false, true]);
});

test('a listener that fails silences nobody', () => {
  const heard: string[] = [];
  const stop = onVaultChanges(() => {
    throw new Error('broken cache');
  });
  onVaultChanges(([event]) => heard.push(event?.path ?? ''));
  fanOutWatchEvents(changes('top.md'));
  stop();
  expect(heard).toEqual(['top.md']);
  // Listeners are told after any refresh of the tree, so the refresh can't wipe out what they
  // report.
  expect(vaultError.value).toBe('broken cache');
});

test('what changes during the first look at the vault is told afterwards, in order', async () => {
  const heard: string[] = [];
  const stop = onVaultChanges((events) => heard.push(...events.map((event) => event.path)));
  const finishRescan = host.hold('host.rescan');
  // Runs up to the held rescan before it returns, so the watcher is in place for the two batches
  // that follow.
  const loaded = loadVault();
  deliverWatchEvents(JSON.stringify(changes('top.md')));
  deliverWatchEvents(JSON.stringify(changes('Garden/Garden.md')));
  expect(heard).toEqual([]);
  finishRescan();
  await loaded;
  // Both batches were collected and are handed on as one, after the rescan and the second reading
  // of the tree.
  expect(heard).toEqual(['top.md', 'Garden/Garden.md']);
  deliverWatchEvents(JSON.stringify(changes('many/1.md')));
  // Valid JSON but no list, so it is dropped without an error and the count stays at three.
  deliverWatchEvents('{}');
  expect(heard).toHaveLength(3);
  stop();
});

test('a vault that can not be indexed is followed all the same', async () => {
  host.fail('host.rescan', 'the disk is slow');
  await loadVault();
  // The failed rescan skips the second `refreshTree`, which would have cleared this message.
  expect(vaultError.value).toBe('the disk is slow');
  const heard: unknown[] = [];
  const stop = onVaultChanges((events) => heard.push(events));
  deliverWatchEvents(JSON.stringify(changes('top.md')));
  stop();
  expect(heard).toHaveLength(1);
});

test('a window without a vault says so', async () => {
  setVaultSettings(host.initOptions({ vaultRoot: null }));
  // The missing vault ends up in `vaultError`; the promise itself doesn't reject.
  await loadVault();
  expect(vaultError.value).toBe('no vault in this window');
});

// Slashes at the end of the folder are cut and one is put back for the comparison, so `calendar`
// doesn't match `calendars.md`. An empty folder stands for the whole vault. Without a path neither
// the calendar nor the listeners are told.
test.each([
  { eventsFolder: 'calendar/', path: 'calendar/a.md', toldCalendar: 1 },
  { eventsFolder: 'calendar', path: 'calendars.md', toldCalendar: 0 },
  { eventsFolder: '', path: 'top.md', toldCalendar: 1 },
  { eventsFolder: '', path: undefined, toldCalendar: 0 },
])('the page wrote $path, events lie in "$eventsFolder"', ({ eventsFolder, path, toldCalendar }) => {
  const heard: string[] = [];
  const stop = onNoteWritten((written) => heard.push(written));
  host.answer('vaultConfig', () => ({ eventsFolder }));
  noteWritten(path);
  stop();
  expect(timesCalled('host.calendarSyncNotesChanged')).toBe(toldCalendar);
  expect(heard).toEqual(path === undefined ? [] : [path]);
});

test('a note stays written when the host can not say where events lie', () => {
  host.fail('vaultConfig', 'no settings');
  noteWritten('top.md');
  // Without settings the folder falls back to "", which takes in every path, so the calendar is
  // told once too often rather than missing an event.
  expect(timesCalled('host.calendarSyncNotesChanged')).toBe(1);
});
