import { expect, test } from 'vitest';
import { BoundedCache } from './boundedCache';

test('one entry too many drops the first one, even if that was used or written again', () => {
  const cache = new BoundedCache<string, number>(2);
  cache.set('a', 1).set('b', 2).set('a', 3);
  expect(cache.get('a')).toBe(3);
  cache.set('c', 4);
  expect([...cache]).toEqual([
    ['b', 2],
    ['c', 4],
  ]);
});
