/*
 * Checks that layout entries follow a moved path and vanish with a deleted one.
 */
import { expect, test } from 'vitest';
import { movedLayout, prunedLayout } from './fileLayout';
import { isAtOrUnder } from './pathParts';

/**
 * Builds the same layout for any folder name, so the expected result is simply this with the new
 * name. "Garden shed" only begins like "Garden" and must stay untouched.
 */
const layout = (folder: string, order: readonly string[]) => ({
  version: 5,
  panels: ['info'],
  order: { '': order, [folder]: ['b.md', 'a.md'] },
  icons: { [folder]: 'leaf', [`${folder}/a.md`]: 'sun', 'Garden shed': 'home' },
  covers: { 'Tea.md': { path: `${folder}/sky.png`, y: 20 } },
  pinned: { Home: [`${folder}/a.md`, 'Tea.md'] },
});

// Within the same parent the new name takes the old one's place in the order; moved into "Home",
// it leaves the root's list.
test.each([
  ['Plot', ['Plot', 'Home']],
  ['Home/Garden', ['Home']],
])('all that the layout says of a folder follows it to %s', (to, order) => {
  expect(movedLayout(layout('Garden', ['Garden', 'Home']), 'Garden', to)).toEqual(layout(to, order));
});

test('an icon that a former file of the new name has left is not taken for its own', () => {
  const icons = { 'a.md': 'sun', 'b.md': 'moon' };
  expect(movedLayout({ icons }, 'a.md', 'b.md')).toEqual({ icons: { 'b.md': 'sun' } });
});

test('of what is gone the layout says nothing any more', () => {
  const { version, panels, covers } = layout('Garden', []);
  const before = {
    ...layout('Garden', ['Garden', 'Home']),
    covers,
    pinned: { Home: ['Garden/a.md'], '': ['Tea.md', 'Garden'] },
  };
  // The pins of "Home" held only a path that is gone, so the emptied list goes too.
  const rest = { icons: { 'Garden shed': 'home' }, order: { '': ['Home'] }, pinned: { '': ['Tea.md'] } };
  expect(prunedLayout(before, (path) => isAtOrUnder(path, 'Garden'))).toEqual({ version, panels, covers, ...rest });
});
