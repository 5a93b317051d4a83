/*
 * Checks what the page tells the host when something is opened, closed or edited, and what is
 * derived from the open leaf. Each test starts with one saved note open. Opening sends an event
 * and leaves the leaf as it is, so the tests read the host's recorded events.
 */
import { beforeEach, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { queueCanvasFocusFromLink } from './boardFocus';
import {
  activeDocumentPath,
  activeLeaf,
  activeNotePath,
  type Leaf,
  leafViewKind,
  setLeafDirty,
  setSingleLeaf,
} from './leaves';
import { closeLeaf, linkClickIntent, openFile, openNote, openTarget, showInActiveLeaf } from './navigate';

const leaf: Leaf = {
  id: 'a',
  kind: 'note',
  target: 'a.md',
  title: 'a',
  dirty: false,
  history: ['a.md'],
  historyIndex: 0,
  mode: 'live',
};

beforeEach(() => {
  host.reset();
  setSingleLeaf(leaf);
});

test('what is opened is asked of the host', () => {
  openNote('b.md');
  openFile('https://a.example', { kind: 'web', newTab: true });
  // A null target sends no event, so these four calls leave three; `newTab` and the ids for
  // closing are dropped on the way.
  expect(openTarget('tasks', null)).toBeNull();
  closeLeaf('x', 'y');
  expect(host.events.all).toEqual([
    { name: 'navigate', payload: { target: 'b.md', kind: 'note' } },
    { name: 'navigate', payload: { target: 'https://a.example', kind: 'web' } },
    { name: 'close', payload: {} },
  ]);
});

test('a link to a card opens the board there, once', () => {
  queueCanvasFocusFromLink('[[Plan.canvas#abc123|the plan]]', 'Plan.canvas');
  queueCanvasFocusFromLink('[[Plan.canvas]]', 'Plan.canvas');
  queueCanvasFocusFromLink('[[a#heading]]', 'a.md');
  // The note opened first doesn't use up the queued card, since its path is no canvas. The first
  // opening of the board takes it, so the second gets the bare path.
  for (const path of ['a.md', 'Plan.canvas', 'Plan.canvas']) openNote(path);
  expect(host.events.all.map(({ payload }) => payload)).toMatchObject([
    { target: 'a.md' },
    { target: 'Plan.canvas#abc123' },
    { target: 'Plan.canvas' },
  ]);
});

test('a screen that is open already is only shown something else', () => {
  setSingleLeaf({ ...leaf, kind: 'tasks', target: 'today' });
  expect(showInActiveLeaf('tasks', 'flagged', 'Flagged')).toBe('a');
  expect(activeLeaf.value).toMatchObject({ target: 'flagged', title: 'Flagged' });
  expect(host.events.all).toEqual([]);
  // Another kind than the open leaf's goes to the host instead, hence null and one event.
  expect(showInActiveLeaf('calendar', 'week', 'Calendar')).toBeNull();
  expect(host.events.all).toHaveLength(1);
});

test('the host hears when text becomes unsaved and when it is saved', () => {
  // The repeated `true` changes nothing and "other" is not open, so four calls make two events.
  for (const [id, dirty] of [
    ['a', true],
    ['a', true],
    ['other', false],
    ['a', false],
  ] as const)
    setLeafDirty(id, dirty);
  expect(host.events.all.map(({ payload }) => payload)).toEqual([
    { path: 'a.md', dirty: true },
    { path: 'a.md', dirty: false },
  ]);
});

// A folder's document is the note named after it, "Trips/Lake/Lake.md"; the empty path has none
// and so shows as "none".
test.each([
  [{}, 'markdown', 'a.md', 'a.md'],
  [{ target: 'Plan.canvas' }, 'canvas', 'Plan.canvas', 'Plan.canvas'],
  [{ kind: 'folder', target: 'Trips/Lake' }, 'folder', null, 'Trips/Lake/Lake.md'],
  [{ kind: 'folder', target: '' }, 'none', null, null],
  [{ kind: 'mail-thread', target: '7' }, 'mail', null, null],
  [{ kind: 'voice', target: 'all' }, 'voice', null, null],
] as const)('a leaf with %j shows "%s"', (patch, kind, notePath, documentPath) => {
  setSingleLeaf({ ...leaf, ...patch });
  expect(leafViewKind(activeLeaf.value)).toBe(kind);
  expect([activeNotePath.value, activeDocumentPath.value]).toEqual([notePath, documentPath]);
});

// Alt is looked at first, so it wins over the middle button; Ctrl or Meta then turns the split
// from right to down.
test.each([
  [{ altKey: true, button: 1 }, { split: 'right' }],
  [{ altKey: true, metaKey: true }, { split: 'down' }],
  [{ ctrlKey: true }, { newTab: true }],
  [{ button: 1 }, { newTab: true }],
  [{}, {}],
])('a click with %j asks for %j', (keys, intent) => {
  expect(linkClickIntent(new MouseEvent('click', keys))).toEqual(intent);
});
