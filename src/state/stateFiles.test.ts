/*
 * Checks how `StateFile` loads, merges and saves a record, and what the two normalisers keep of
 * stored state. The tests share one path for the current file and one for its predecessor, and
 * work on the test host, which can refuse calls and lists the ones made. Most build a `StateFile`,
 * disturb the file under it, and compare the record in memory with what `saved` reads back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { readJsonObjectFile } from '../bridge/userFiles';
import { setVaultSettings } from '../bridge/vaultSettings';
import { currentToast, dismissToast } from '../shared/toast/toast';
import { StateFile } from './StateFile';
import { normaliseUserState, type UserState } from './userStateFormat';
import { normaliseWorkspaceState } from './workspaceStateFormat';

setVaultSettings(host.initOptions());

const path = '.orvu/users/local/state.json';
const older = '.orvu/local.json';
const defaults = normaliseUserState({});
const options = {
  path: () => path,
  // Null stands for a record that can't be understood, here one whose version isn't 1.
  read: (stored: Readonly<Record<string, unknown>>) => (stored.version === 1 ? normaliseUserState(stored) : null),
  defaults,
  saveDelayMs: 400,
};
/**
 * With these options a missing file is first filled from the older place and saved without waiting
 * for a change.
 */
const takingOver = {
  ...options,
  takeOver: () => normaliseUserState(readJsonObjectFile(older)),
  isWrittenAtOnce: true,
};

// Both files go before each test, or a record left by one would be loaded by the next.
beforeEach(() => {
  for (const file of [path, older]) if (host.files.exists(file)) host.files.remove(file);
  host.reset();
});
afterEach(() => vi.useRealTimers());

/**
 * A text is written as it stands, which lets a test store broken JSON; anything else is encoded
 * first.
 */
const put = (record: unknown, file = path) =>
  host.files.write(file, typeof record === 'string' ? record : JSON.stringify(record));
const saved = () => normaliseUserState(JSON.parse(host.files.read(path)));
const writes = () => host.calls.filter(({ method }) => method === 'write').length;

test('changes are written together, whole, a moment after the last one', () => {
  vi.useFakeTimers();
  put({ version: 1, iconRecents: ['star'] });
  const file = new StateFile(options);
  file.patch({ insertRecents: ['table'] });
  vi.advanceTimersByTime(300);
  // The second change starts the wait of 400 ms again: 699 ms after the first change nothing is
  // written yet, and one more millisecond brings the single write.
  file.patch({ reservedNoticed: ['due'] });
  vi.advanceTimersByTime(399);
  expect(writes()).toBe(0);
  vi.advanceTimersByTime(1);
  expect(host.files.read(path)).toBe(JSON.stringify(file.record, null, 2));
  expect(saved()).toMatchObject({ iconRecents: ['star'], insertRecents: ['table'], reservedNoticed: ['due'] });
  // Nothing is unsaved any more, so the count of writes must stay at one.
  file.flush();
  expect(writes()).toBe(1);
});

test('a new file takes over what an older version kept elsewhere, at once', () => {
  put({ version: 1, tasks: { showDone: true } }, older);
  expect(new StateFile(takingOver).record.tasks.showDone).toBe(true);
  expect(saved().tasks.showDone).toBe(true);
});

test.each([
  ['broken', () => put('{"version": 1, "iconRec', older)],
  ['unreadable', () => host.files.write(older, new Uint8Array([0xff, 0xfe]))],
])('a new file starts with the defaults when what it would take over is %s', (_, spoil) => {
  spoil();
  const file = new StateFile(takingOver);
  expect(file.record).toEqual(normaliseUserState({}));
  // The defaults are saved at once too, and the unreadable older file leads to no copy.
  expect(saved()).toEqual(file.record);
  expect(host.calls.map(({ method }) => method)).not.toContain('conflictSidecar');
});

test('what cannot be read for a moment is not replaced by defaults', () => {
  put({ version: 1, iconRecents: ['star'] });
  // The first of the two failures leaves the new record at its defaults, the second keeps the
  // first flush from writing. The next flush can read again, and joins the waiting change to the
  // stored record.
  host.fail('readText', 'ORVU_ERROR: busy', 2);
  const file = new StateFile(takingOver);
  expect(file.record.iconRecents).toEqual([]);
  file.patch({ insertRecents: ['table'] });
  file.flush();
  expect(saved()).toMatchObject({ iconRecents: ['star'], insertRecents: [] });
  file.flush();
  expect(saved()).toMatchObject({ iconRecents: ['star'], insertRecents: ['table'] });
});

test.each([
  ['half a file', '{"version": 1, "iconRec'],
  ['a record of a later version', JSON.stringify({ version: 2, iconRecents: { all: [] } }, null, 2)],
])('%s gives the defaults and stays in a copy once something is written', (_, text) => {
  put(text);
  const file = new StateFile(takingOver);
  expect(file.record).toEqual(normaliseUserState({}));
  // Loading alone leaves the file untouched. The copy is made when a change is about to replace
  // the text, and must hold that text exactly.
  expect(host.files.read(path)).toBe(text);
  file.patch({ insertRecents: ['table'] });
  file.flush();
  expect(saved().insertRecents).toEqual(['table']);
  expect(host.calls.find(({ method }) => method === 'conflictSidecar')?.args.slice(0, 2)).toEqual([path, text]);
});

test('a refused write is told once for all files, and made up for by itself', () => {
  vi.useFakeTimers();
  const [file, other] = [path, older].map((path) => new StateFile({ ...options, path: () => path, isTold: true }));
  host.fail('write settings', 'ORVU_ERROR: the disk is full', 3);
  file?.patch({ insertRecents: ['table'] });
  vi.advanceTimersByTime(400);
  expect(currentToast.value).toMatchObject({ text: "Settings can't be saved yet: the disk is full", tone: 'error' });
  dismissToast();
  other?.patch({ insertRecents: ['list'] });
  vi.advanceTimersByTime(5400);
  // Writes are still refused at this point, but the message that was dismissed must not come back
  // for the second file.
  expect([currentToast.value, host.files.exists(path)]).toEqual([null, false]);
  vi.advanceTimersByTime(10_000);
  expect(saved().insertRecents).toEqual(['table']);
  expect(host.files.exists(older)).toBe(true);
  vi.advanceTimersByTime(100_000);
  // Three refused writes and one success for each of the two files make five; the long wait shows
  // that no retry goes on after that.
  expect(writes()).toBe(5);

  host.fail('write settings', 'ORVU_ERROR: the disk is full', 1);
  file?.patch({ insertRecents: [] });
  vi.advanceTimersByTime(400);
  expect(currentToast.value).not.toBeNull();
  // This time nobody dismisses the message: the retry that succeeds takes it away.
  vi.advanceTimersByTime(5000);
  expect(currentToast.value).toBeNull();
});

test('a change from another device joins what is unsaved here', () => {
  put({ version: 1, iconRecents: ['star'] });
  const file = new StateFile(options);
  expect(file.record.iconRecents).toEqual(['star']);
  file.patch({ insertRecents: ['table'] });
  put({ version: 1, iconRecents: ['moon'], insertRecents: ['list'] });
  file.reload();
  // `iconRecents` wasn't changed here, so the other device's value counts. `insertRecents` was
  // changed on both sides, so the lists are joined with this device's entries first.
  expect(file.record).toMatchObject({ iconRecents: ['moon'], insertRecents: ['table', 'list'] });
  // No flush is needed: the reload itself has saved the joined record.
  expect(saved()).toEqual(file.record);
});

test.each([
  ['half-written', () => put('{"version"')],
  ['gone', () => host.files.remove(path)],
  [
    'half-written and then gone',
    (file: StateFile<UserState>) => {
      put('{"version"');
      file.reload();
      host.files.remove(path);
    },
  ],
])('a file that is %s for a moment wipes nothing', (_, disturb) => {
  put({ version: 1, iconRecents: ['star'] });
  // A trap: if the missing file were taken for a new one, the older record would be taken over and
  // "old" would show.
  put({ version: 1, iconRecents: ['old'] }, older);
  const file = new StateFile(takingOver);
  expect(file.record.iconRecents).toEqual(['star']);
  disturb(file);
  file.reload();
  expect(file.record.iconRecents).toEqual(['star']);
  file.patch({ insertRecents: ['table'] });
  file.flush();
  // The flush writes the whole record from memory, so "star" is back in the file even where it was
  // gone.
  expect(saved()).toMatchObject({ iconRecents: ['star'], insertRecents: ['table'] });
});

test('without a vault the state lives in memory', () => {
  setVaultSettings(host.initOptions({ vaultRoot: null }));
  const file = new StateFile(takingOver);
  file.patch({ insertRecents: ['table'] });
  file.flush();
  // Put back before the check, so a failure here doesn't leave the later tests without a vault.
  setVaultSettings(host.initOptions());
  expect([file.record.insertRecents, host.calls.length]).toEqual([['table'], 0]);
});

const many = <T>(count: number, item: (index: number) => T) => Array.from({ length: count }, (_, index) => item(index));
const session = (start: number) => ({ start, end: 1, minutes: 1, task: null, title: null });
const recent = (updatedAt: number) => ({ agent: 'omp', sessionId: 's', cwd: '', title: null, updatedAt });

test('the user state keeps what is valid and recent', () => {
  const state = normaliseUserState({
    version: 1,
    recents: { limit: 75, notesOnly: true },
    canvas: { inkTool: { size: 5, color: 'red' } },
    calendar: { sources: { events: false, other: true } },
    pomodoro: { sessions: [...many(1200, session), { start: 'x' }] },
    agents: { recent: many(250, recent) },
    old: 1,
  });
  // One odd number doesn't spoil its record: 75 comes out as 100 and 5 as 4, while the valid
  // neighbours stay and missing fields are filled in.
  expect(state.recents).toEqual({ notesOnly: true, groupByDay: true, limit: 100 });
  expect(state.canvas.inkTool).toEqual({ tool: 'pen', color: 'red', size: 4 });
  expect(state.calendar.sources).toEqual({
    events: false,
    tasks: true,
    daily: true,
    notes: true,
    mentions: false,
    system: true,
  });
  // Sessions are cut at the front: of 1200, the last 1000 stay, so the first left starts at 200.
  // The entry with a text as its start is dropped and takes no place.
  expect([state.pomodoro.sessions.length, state.pomodoro.sessions[0]?.start]).toEqual([1000, 200]);
  // Recent agents are cut at the end instead: of 250, the first 200 stay, up to index 199.
  expect([state.agents.recent.length, state.agents.recent.at(-1)?.updatedAt]).toEqual([200, 199]);
  expect(state).not.toHaveProperty('old');
});

test('the workspace state keeps what is valid and recent', () => {
  const tab = { leafId: 'a', paneId: 'b', more: 1 };
  const state = normaliseWorkspaceState({
    version: 1,
    treeExpanded: { home: ['a', 1] },
    sidebarView: 'search',
    tasks: { detailWidth: 1000, sheetWidth: 359.6 },
    mailListWidth: 100,
    agentTabs: [{ ...tab, key: 'new:1' }, { ...tab, key: '1' }, tab],
    bases: { activeView: Object.fromEntries(many(70, (index) => [`${index}.base`, 'Table'])) },
    canvas: {
      views: {
        bad: { x: 0, y: 0, zoom: 0 },
        ...Object.fromEntries(many(250, (x) => [`${x}.canvas`, { x, y: 0, zoom: 1 }])),
      },
    },
    iconFamily: 'constructor',
  });
  // Widths are brought into range and rounded: 1000 becomes 720, 100 becomes 300 and 359.6 becomes
  // 360. Tabs without a key or with a "new:" key go, while the unknown field `more` stays in the
  // one that is kept. "constructor" is a name that plain objects inherit, so a careless lookup
  // would take it for an icon family.
  expect(state).toMatchObject({
    treeExpanded: ['a'],
    sidebarView: 'files',
    tasks: { detailWidth: 720, sheetWidth: 360 },
    mailListWidth: 300,
    agentTabs: [{ ...tab, key: '1' }],
    iconFamily: 'all',
    peek: { w: 460, h: 380 },
  });
  expect(Object.keys(state.bases.activeView)).toHaveLength(64);
  // The view with zoom 0 is dropped, and of the 250 others the first 50 make room, so "50.canvas"
  // leads.
  expect(Object.keys(state.canvas.views).slice(0, 1)).toEqual(['50.canvas']);
});
