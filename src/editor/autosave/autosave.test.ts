import '../../../tests/support/fakeTimers';
import { effect } from '@preact/signals';
import { beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { TestPane } from '../../../tests/support/testPane';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultError } from '../../bridge/vaultTree';
import { diffWords } from '../../shared/text/lineDiff';
import { mergeText } from '../../shared/text/mergeText';
import { saveDelayMs } from './AutosaveSession';
import { reviewFile } from './autosave';
import { setCollabBinding } from './coeditHooks';

const path = 'note.md';
const lines = 'one\ntwo\nthree\nfour\nfive';

let panes: TestPane[] = [];
const messages: string[] = [];

setVaultSettings(host.initOptions());
effect(() => {
  if (vaultError.value !== null) messages.push(vaultError.value);
});

beforeEach(() => {
  for (const pane of panes) pane.close();
  panes = [];
  pass();
  host.files.remove(path);
  for (const copy of copies()) host.files.remove(copy);
  host.reset();
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
});

function open(text?: string | Uint8Array): TestPane {
  if (text !== undefined) host.files.write(path, text);
  const pane = new TestPane(path);
  panes.push(pane);
  return pane;
}

/** Long enough for watch events, and for two editors to save one after the other. */
function pass(): void {
  vi.advanceTimersByTime(200 + 2 * saveDelayMs);
}

function fileText(): string | null {
  return host.files.exists(path) ? host.files.read(path) : null;
}

/** Paths of the conflict copies. */
function copies(): string[] {
  const names = vaultStore()
    .tree()
    .map((entry) => entry.path);
  return names.filter((name) => name.includes('.conflict-'));
}

function copyTexts(): string[] {
  return copies().map((copy) => host.files.read(copy));
}

function writes(): unknown[] {
  return host.calls.filter(({ method }) => method === 'write').map(({ args }) => args[1]);
}

test('typing asks nothing of the host; one write follows 400 ms after the last letter', () => {
  const pane = open('');
  pass();
  const asked = host.calls.length;
  for (const letter of 'word') {
    vi.advanceTimersByTime(399);
    pane.type(letter);
  }
  vi.advanceTimersByTime(399);
  expect(host.calls).toHaveLength(asked);
  expect(pane.dirty).toEqual([true]);
  pass();
  expect(writes()).toEqual(['word']);
  expect(pane.dirty).toEqual([true, false]);
  expect(pane.saved).toHaveLength(1);
});

test('steady typing is saved every 5 s', () => {
  const pane = open('');
  for (let key = 0; key < 70; key++) {
    pane.type('x');
    vi.advanceTimersByTime(150);
  }
  expect(writes()).toEqual(['x'.repeat(34), 'x'.repeat(68)]);
});

test('a change from outside is taken in and written on, also while the index lags behind the file', () => {
  const pane = open(lines);
  let indexed = vaultStore().meta(path);
  host.files.write(path, `zero\n${lines}`);
  vaultStore().reindexPath(path);
  const current = vaultStore().meta(path);
  host.answer('meta', () => indexed);
  host.answer('reindexPath', () => {
    indexed = current;
  });
  pass();
  expect(pane.text).toBe(`zero\n${lines}`);
  pane.type('!');
  expect(pane.save().status).toBe('saved');
  expect([fileText(), copies()]).toEqual([`zero\n${lines}!`, []]);
});

const fiveMegabytes = 'A line of a long note, with ümläuts and 🌻.\n\n'.repeat(110_000);

test.each([
  ['Windows line ends', 'a\r\nb\r\nc\r\n'],
  ['mixed line ends', 'a\r\nb\nc\rd'],
  ['no last line end', '# a\n\tb'],
  ['a byte-order mark', '\uFEFFa\nb\n'],
  ['a line of 100,000 characters', 'ab '.repeat(33_000)],
  ['5 MB', fiveMegabytes],
])('a file with %s stays the same to the byte, and a typed letter changes nothing else', (_, text) => {
  const bytes = new TextEncoder().encode(text);
  const untouched = open(bytes);
  untouched.leave();
  untouched.close();
  pass();
  expect(writes()).toEqual([]);

  const pane = open();
  pane.type('x', 1);
  pane.leave();
  // Compared first: a failure would print the whole file.
  expect(fileText() === `${text[0]}x${text.slice(1)}`).toBe(true);
});

test.each<[string, (pane: TestPane) => unknown]>([
  ['an editor that is closed', (pane) => pane.close()],
  ['a page that goes away', () => dispatchEvent(new Event('pagehide'))],
])('%s saves at once, even when another program has just changed the file', (_, leave) => {
  const pane = open(lines);
  pane.type('my ', 0);
  host.files.write(path, `${lines}!`);
  leave(pane);
  expect(fileText()).toBe(`my ${lines}!`);
});

test('edits that are undone before they are saved are not written', () => {
  const pane = open(lines);
  pane.type('!');
  pane.undo();
  pass();
  expect(writes()).toEqual([]);
  expect(pane.dirty).toEqual([true, false]);
});

test('an editor without edits follows its file, and that is nothing to undo', () => {
  const pane = open(lines);
  host.files.write(path, 'new');
  pass();
  expect(pane.text).toBe('new');
  expect(pane.undo()).toBe(false);
  expect(pane.dirty).toEqual([]);
  expect(writes()).toEqual([]);
});

test('changes in other lines are taken in, and saved with the edits; undo takes them back as one step', () => {
  const pane = open(lines);
  pane.type('!');
  host.files.write(path, `zero\n${lines.replace('three', '3')}`);
  vi.advanceTimersByTime(60);
  const joined = 'zero\none\ntwo\n3\nfour\nfive!';
  expect(pane.text).toBe(joined);
  pass();
  expect(fileText()).toBe(joined);
  pane.undo();
  expect(pane.text).toBe('one\ntwo\nthree\nfour\nfive!');
  pane.undo();
  expect(pane.text).toBe('one\ntwo\nthree\nfour\nfive');
});

test('of changes in the same line nothing is written over before the user decides', () => {
  const pane = open(lines);
  pane.type('!');
  const theirs = `${lines}?`;
  host.files.write(path, theirs);
  vi.advanceTimersByTime(60);
  expect(messages.at(-1)).toBe('note.md changed outside the app while you were editing');
  expect(copyTexts()).toEqual([theirs]);

  pane.type('!');
  pass();
  pane.type('!');
  pane.leave();
  expect(messages.at(-1)).toMatch(/^note\.md could not be saved; your version is in note\.conflict-.+\.md$/);
  expect([fileText(), pane.text]).toEqual([theirs, `${lines}!!!`]);
  expect(copyTexts().sort()).toEqual([`${lines}!!!`, theirs]);

  pane.keepMine();
  expect(fileText()).toBe(`${lines}!!!`);
  pane.type('!');
  pass();
  expect(fileText()).toBe(`${lines}!!!!`);
});

test('"Keep mine" does not write over what has changed since the question', () => {
  const pane = open(lines);
  pane.type('!');
  host.files.write(path, `${lines}?`);
  pass();
  host.files.write(path, `zero\n${lines}?`);
  pane.keepMine();
  pane.save();
  expect(fileText()).toBe(`zero\n${lines}!`);
});

test('a file that is deleted outside comes back with the next save of an edit', () => {
  const pane = open(lines);
  host.files.remove(path);
  // It may turn up under another name.
  vi.advanceTimersByTime(1900);
  expect(messages.at(-1)).not.toMatch('deleted');
  pass();
  expect(messages.at(-1)).toBe('note.md was deleted outside the app; unsaved text in this tab is the only copy');
  expect(pane.save()).toEqual({ status: 'clean' });
  pane.type('!');
  pass();
  expect([fileText(), copyTexts()]).toEqual([null, [`${lines}!`]]);
  expect(pane.save().status).toBe('saved');
  expect([fileText(), copyTexts()]).toEqual([`${lines}!`, []]);
});

test('a file that its first save will make counts as deleted by nobody', () => {
  const pane = open();
  const told = messages.length;
  reviewFile(pane.view);
  pane.type('first');
  reviewFile(pane.view);
  pass();
  expect([fileText(), messages.slice(told)]).toEqual(['first', []]);
});

test('what is typed into a deleted file is saved once that is put back', () => {
  const pane = open(lines);
  host.files.remove(path);
  pane.type('!');
  vi.advanceTimersByTime(5000);
  expect(copyTexts()).toEqual([`${lines}!`]);
  host.files.write(path, lines);
  pass();
  expect(fileText()).toBe(`${lines}!`);
  pane.type('?');
  pass();
  expect(fileText()).toBe(`${lines}!?`);
});

test('editors of one file share what they save', () => {
  const [one, other] = [open(lines), open()];
  one.type('1');
  one.save();
  expect(other.text).toBe(`${lines}1`);
  expect(other.undo()).toBe(false);
  one.type('2');
  other.type('0', 0);
  pass();
  expect([one.text, other.text, fileText()]).toEqual(Array(3).fill(`0${lines}12`));
});

test.each([
  ['while it was opened', 'readText', 0],
  ['right before a save, and again before the next try', 'write', 2],
])('a file that changes %s keeps what is new', (_, method, times) => {
  host.files.write(path, lines);
  const change = () => host.files.write(path, `new\n${fileText()}`);
  if (times === 0) host.before(method, change);
  const pane = open();
  for (let time = 0; time < times; time++) host.before(method, change);
  pane.type('!');
  pass();
  pass();
  expect(fileText()).toMatch(/^(new\n)+one\ntwo\nthree\nfour\nfive!$/);
});

test.each([
  ['the file itself', lines, [`${lines}!`]],
  ['a copy, when others have changed the file', 'theirs', ['theirs', `${lines}!`]],
])('what a full disk would not take comes back with the file, or lands in %s', (_, meanwhile, after) => {
  const pane = open(lines);
  pane.type('!');
  host.fail('write', 'ORVU_ERROR: the disk is full', 10);
  host.fail('conflictSidecar', 'ORVU_ERROR: the disk is full', 10);
  pane.close();
  expect(fileText()).toBe(lines);
  const again = open();
  expect([again.text, again.dirty]).toEqual([`${lines}!`, [true]]);

  again.close();
  host.reset();
  if (meanwhile !== lines) host.files.write(path, meanwhile);
  vi.advanceTimersByTime(5000);
  expect([fileText(), ...copyTexts()]).toEqual(after);
  expect(open().text).toBe(after[0]);
});

test('a text that is tried again and again costs no more than one try when the disk takes it', () => {
  const pane = open(lines);
  pane.type('!');
  host.fail('write', 'ORVU_ERROR: the disk is full', 50);
  host.fail('conflictSidecar', 'ORVU_ERROR: the disk is full', 50);
  for (let time = 0; time < 50; time++) pane.save();
  host.reset();
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
  host.files.write(path, `zero\n${lines}`);
  pass();
  expect(fileText()).toBe(`zero\n${lines}!`);
  expect(host.calls.filter(({ method }) => method === 'reconcile').length).toBeLessThan(4);
});

test('what the disk refused counts as saved once it was taken back', () => {
  const pane = open(lines);
  for (const method of ['write', 'conflictSidecar']) host.fail(method, 'ORVU_ERROR: read-only', 50);
  pane.type('!');
  pass();
  expect(pane.save()).toMatchObject({ status: 'failed' });
  pane.view.dispatch({ changes: { from: lines.length, to: lines.length + 1 }, userEvent: 'delete' });
  expect([pane.save().status, pane.save().status, pane.dirty.at(-1)]).toEqual(['saved', 'clean', false]);
});

test('a copy goes once the disk takes the text, though more was typed since', () => {
  const pane = open(lines);
  pane.type('!');
  host.fail('write', 'ORVU_ERROR: full');
  pane.save();
  expect(copyTexts()).toEqual([`${lines}!`]);
  pane.type('?');
  pass();
  expect([fileText(), copies()]).toEqual([`${lines}!?`, []]);
});

test('a host that takes copies only gets one of each text', () => {
  const pane = open(lines);
  pane.type('!');
  host.fail('write', 'ORVU_ERROR: read-only', 10);
  for (let time = 0; time < 3; time++) pane.save();
  expect(copyTexts()).toEqual([`${lines}!`]);
});

test('a file that the host has no hash for is saved, and never over what it doesn’t hold any more', () => {
  host.answer('meta', () => null);
  const pane = open(lines);
  pane.type('!');
  pass();
  expect([fileText(), copies()]).toEqual([`${lines}!`, []]);
  host.answer('meta', () => null);
  const late = open();
  host.before('write', () => host.files.write(path, `zero\n${lines}!`));
  late.type('!');
  pass();
  pass();
  expect([fileText(), copies()]).toEqual([`zero\n${lines}!!`, []]);
});

test('what is undone after a save whose answer was lost is undone in the file, too', () => {
  const pane = open(lines);
  pane.type('', 0, 4);
  host.before('write', (file: string, text: string, expected: string) => {
    vaultStore().write(file, text, expected);
    throw new Error('ORVU_ERROR: no answer');
  });
  expect(pane.save()).toEqual({ status: 'failed', message: 'ORVU_ERROR: no answer' });
  pane.undo();
  pane.leave();
  expect(fileText()).toBe(lines);
});

/** Others write in the pane, too. */
function shareText(pane: TestPane, known: readonly string[] = []): void {
  const knownTexts = new Set(known);
  setCollabBinding(pane.view, {
    active: () => true,
    known: (version) => knownTexts.has(version),
    remember: (version) => knownTexts.add(version),
    merge: (base, mine, theirs) => mergeText(base.text, mine, theirs),
    apply: (text) => pane.view.dispatch({ changes: diffWords(pane.text, text) }),
    stopCapturing: () => {},
  });
}

test.each([
  ['that the others know already is nothing new', 'one two?', ['one two?'], 'ones two', 'ones two'],
  ['in the same line is taken in', 'one 2', [], 'ones 2', 'ones 2'],
  ['in the same place is a conflict', 'uno two', [], 'ones two', 'uno two'],
])('while others write too, a change outside %s', (_, theirs, known, text, file) => {
  const pane = open('one two');
  shareText(pane, known);
  pane.type('s', 3);
  host.files.write(path, theirs);
  pass();
  expect([pane.text, fileText()]).toEqual([text, file]);
});

test('while others write too, a pane that closes takes in all that changes outside during its last save', () => {
  const pane = open('one two');
  shareText(pane);
  pane.type('s', 3);
  for (const theirs of ['zero one two', 'zero one two three'])
    host.before('write', () => host.files.write(path, theirs));
  pane.close();
  expect(fileText()).toBe('zero ones two three');
});
