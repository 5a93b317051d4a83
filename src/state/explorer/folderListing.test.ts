/*
 * Puts a layout into the shared explorer state, lists one small tree and compares the names; the
 * state is reset after each test.
 */
import { afterEach, expect, test } from 'vitest';
import type { VaultEntry } from '../../bridge/records/vault';
import { baseName } from '../../shared/pathParts';
import { setExplorerLayout } from './explorerLayout';
import { listFolderChildren } from './folderListing';
import { emptyLayout } from './layoutFormat';

function entry(path: string, mtime_ms: number, children?: VaultEntry[]): VaultEntry {
  return {
    path,
    name: baseName(path),
    is_dir: !!children,
    kind: children ? 'folder' : 'md',
    mtime_ms,
    children: children ?? [],
  };
}

/**
 * By change, Plans counts as 7 because of b.md and precedes Ideas at 5, while PLANNING.md at 9
 * still follows both folders.
 */
const children = [
  entry('P/Ideas', 5, [entry('P/Ideas/plan.md', 1)]),
  entry('P/Plans', 1, [entry('P/Plans/a.md', 2), entry('P/Plans/b.md', 7)]),
  entry('P/P.md', 1),
  entry('P/PLANNING.md', 9),
];

const names = (entries: readonly VaultEntry[]): string =>
  entries.map((item) => (item.is_dir ? `${item.name}(${names(item.children)})` : item.name)).join(' ');

afterEach(() => setExplorerLayout(emptyLayout));

// The filter looks at direct children only: Ideas goes although plan.md lies in it, and Plans
// keeps a.md and b.md.
test.each([
  ['by name, without its own note', {}, 'Ideas(plan.md) Plans(a.md b.md) PLANNING.md'],
  ['by a filter', { filter: 'plan' }, 'Plans(a.md b.md) PLANNING.md'],
  ['by the newest change inside, at every depth', { sort: 'modified' }, 'Plans(b.md a.md) Ideas(plan.md) PLANNING.md'],
  ['by hand, the rest behind', { sort: 'manual' }, 'PLANNING.md Ideas(plan.md) Plans(b.md a.md)'],
] as const)('a folder is listed %s', (_, sort, expected) => {
  // Missing and repeated names in an order must add no rows.
  const order = { P: ['gone', 'PLANNING.md', 'PLANNING.md'], 'P/Plans': ['b.md'] };
  setExplorerLayout({ ...emptyLayout, order, folderSort: { P: sort } });
  expect(names(listFolderChildren('P', children))).toBe(expected);
});

test('a list in which nothing changes is the given one', () => {
  // The root has no note of its own, so P.md stays and the same array comes back.
  expect(listFolderChildren('', children)).toBe(children);
});
