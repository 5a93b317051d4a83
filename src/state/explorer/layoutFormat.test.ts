import { expect, test } from 'vitest';
import { emptyLayout, normaliseLayout } from './layoutFormat';

const task = { id: 'task', icon: 'check', label: 'Task', blurb: '' };
const read = (stored: Record<string, unknown>) =>
  normaliseLayout({ version: 5, ...stored }, () => [task]) ?? emptyLayout;

test.each([
  [
    'covers',
    { covers: { a: { path: 'p', y: 140 }, b: { path: 'p' }, c: { path: '' } } },
    { covers: { a: { path: 'p', y: 100 }, b: { path: 'p', y: 50 } } },
  ],
  [
    'sorts',
    { folderSort: { a: { sort: 'size', filter: ' ' }, b: { filter: ' plan ' } } },
    { folderSort: { b: { filter: 'plan' } } },
  ],
  ['lists', { order: { a: ['x', 1], b: 'x' }, pinned: { a: [''] } }, { order: { a: ['x'] } }],
  [
    'sheets',
    { sheets: { a: { headerRow: false, widths: {} }, b: { widths: { 0: 80, x: 80, 1: 'wide' } } } },
    { sheets: { b: { widths: { 0: 80 } } } },
  ],
  [
    'the order of version 2',
    { version: 2, order: { a: ['x'] }, workspaces: [{ id: 'work' }, { id: 'home', order: { '': ['y'] } }] },
    { order: { '': ['y'] } },
  ],
  [
    'icons of version 3 that mean a type',
    { version: 3, defaultIcons: { a: 'check', b: 'check', c: 'leaf' }, folderType: { b: 'meeting' } },
    { defaultIcons: { c: 'leaf' }, folderType: { a: 'task', b: 'meeting' } },
  ],
])('reads %s', (_, stored, expected) => {
  expect(read(stored)).toEqual({ ...emptyLayout, ...expected });
});
