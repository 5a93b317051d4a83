/*
 * Searches a small vault written to the test host, through the same tree, settings and recent list
 * as the app. The bonuses for recent use are worked out once, at the first search, so the list has
 * to be written before any test runs.
 */
import { beforeAll, expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { refreshTree } from '../../bridge/vaultTree';
import { patchPreferences } from '../settings/preferences';
import { quickSwitcherSearch } from './fileSearch';

beforeAll(() => {
  for (const path of ['Tea.md', 'Drinks/Tea.canvas', 'Drinks/Teapot.png', 'Old/Tea.md', 'team.json', 'Milk.md']) {
    host.files.write(path, '');
  }
  host.files.write('.orvu/local.json', '{"version": 1, "mru": ["Milk.md", "Old/Tea.md", "Milk.md"]}');
  setVaultSettings(host.initOptions());
  refreshTree();
});

const found = (query: string, limit?: number) => quickSwitcherSearch(query, limit).map(({ path }) => path);

test('files are found by name, those used lately first', () => {
  expect(found('tea')).toEqual(['Old/Tea.md', 'Tea.md', 'Drinks/Tea.canvas', 'team.json', 'Drinks/Teapot.png']);
  expect(found('', 3)).toEqual(['Milk.md', 'Old/Tea.md', 'Tea.md']);
  // Milk.md is listed at places 0 and 2. The first counts, so 60 of the 6090 is its bonus, not 58.
  expect(quickSwitcherSearch('mil')).toEqual([{ path: 'Milk.md', kind: 'md', score: 6090, ranges: [[0, 3]] }]);
});

test('files that the settings hide are not found', () => {
  // hideAssets takes out Teapot.png and the glob Old/Tea.md; team.json stays.
  patchPreferences({ hideAssets: true, hiddenPaths: ['Old/**'] });
  expect(found('tea')).toEqual(['Tea.md', 'Drinks/Tea.canvas', 'team.json']);
});
