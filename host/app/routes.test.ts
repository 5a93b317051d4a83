/*
 * Pins down where `routeOf` leads for each kind of visit, and how the name of a conflict copy is
 * turned into a title and a label.
 */
import { expect, test } from 'vitest';
import { copyLabel, originalTitle, routeOf } from './routes';

/**
 * Without an anchor the key holds undefined, which `toEqual` treats like a missing key.
 */
const screen = (surface: string, path: string, anchor?: string) => ({ kind: 'screen', surface, path, anchor });

// The "#" splits off an anchor only after ".canvas", so "C# notes.md" stays whole. A kind that
// names a surface wins over the extension: "Page.htm" is a page as "note", but a screen as "code".
test.each([
  ['note', 'Garden/Tea.md', screen('markdown', 'Garden/Tea.md')],
  ['note', 'Lists/SEEDS.XLSX', screen('sheet', 'Lists/SEEDS.XLSX')],
  ['note', 'a.b/run.mjs', screen('code', 'a.b/run.mjs')],
  ['note', 'Beds #2.canvas#card-1', screen('canvas', 'Beds #2.canvas', 'card-1')],
  ['note', 'C# notes.md', screen('markdown', 'C# notes.md')],
  ['note', 'Page.htm', { kind: 'page', path: 'Page.htm' }],
  ['note', 'a.b/README', { kind: 'download', path: 'a.b/README' }],
  ['note', '.md', { kind: 'download', path: '.md' }],
  ['folder', 'Garden', screen('folder', 'Garden')],
  ['tasks', 'saved:a-dry-day', screen('tasks', 'saved:a-dry-day')],
  ['mail-thread', 'key', screen('mail-thread', 'key')],
  ['code', 'Page.htm', screen('code', 'Page.htm')],
  ['canvas', 'Beds.canvas#c', screen('canvas', 'Beds.canvas', 'c')],
  ['mail', 'mailbox:3@acc_1', screen('mail', 'mailbox:3@acc_1')],
  ['web', 'https://example.org/a.md', { kind: 'web', address: 'https://example.org/a.md' }],
  ['pomodoro', '', { kind: 'missing', name: 'pomodoro' }],
])('%s %s', (kind, target, route) => {
  expect(routeOf({ target, kind })).toEqual(route);
});

// The stamp 20260131-070559 has to show day 31 and 7:05, with or without a leading zero.
test('a copy of a file has its title, and says whose version it holds and of when', () => {
  const copy = 'Tea.conflict-20260131-070559 Your version 2.md';
  expect(originalTitle(copy)).toBe('Tea');
  expect(copyLabel(copy)).toMatch(/^Your version, .*31.*0?7:05/);
  expect(copyLabel('Tea.conflict.md')).toBeNull();
});
