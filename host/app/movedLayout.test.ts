import { expect, test } from 'vitest';
import { movedLayout, prunedLayout } from './movedLayout';

const layout = (folder: string, order: readonly string[]) => ({
  version: 5,
  panels: ['info'],
  order: { '': order, [folder]: ['b.md', 'a.md'] },
  icons: { [folder]: 'leaf', [`${folder}/a.md`]: 'sun', 'Garden shed': 'home' },
  covers: { 'Tea.md': { path: `${folder}/sky.png`, y: 20 } },
  pinned: { Home: [`${folder}/a.md`, 'Tea.md'] },
});

test.each([
  ['Plot', ['Plot', 'Home']],
  ['Home/Garden', ['Home']],
])('all that the layout says of a folder follows it to %s', (to, order) => {
  expect(movedLayout(layout('Garden', ['Garden', 'Home']), 'Garden', to)).toEqual(layout(to, order));
});

test('of a deleted folder the layout says nothing any more', () => {
  const { version, panels, covers } = layout('Garden', []);
  const rest = { icons: { 'Garden shed': 'home' }, order: { '': ['Home'] }, pinned: { Home: ['Tea.md'] } };
  expect(prunedLayout(layout('Garden', ['Garden', 'Home']), 'Garden')).toEqual({ version, panels, covers, ...rest });
});
