/*
 * Checks `mergeChanges` with a table of base, mine, theirs and the expected result, and then what
 * it hands back where one side has nothing new. The table compares by value, so the order of a
 * list counts but that of a record's fields doesn't.
 */
import { expect, test } from 'vitest';
import { mergeChanges } from './mergeChanges';

const item = (id: string, name = '') => ({ id, name });

// In the row where both emptied the list, "x" is gone from theirs and "y" from mine, each
// unchanged on the other side, so both go. Both lists still exist, which makes the result [] and
// not undefined.
test.each([
  ['what only they changed is theirs', { a: 1, b: 1 }, { a: 2, b: 1 }, { a: 1, b: 2 }, { a: 2, b: 2 }],
  ['what both changed is mine', { a: 1 }, { a: 2 }, { a: 3 }, { a: 2 }],
  ['entries go and come on either side', { a: 1, b: 1 }, { b: 1, c: 1 }, { a: 1, d: 1 }, { c: 1, d: 1 }],
  ['what one removed and the other changed follows mine', { a: 1, b: 1 }, { b: 2 }, { a: 2 }, { b: 2 }],
  [
    'at any depth',
    { m: { a: { x: 1 } } },
    { m: { a: { x: 2 } } },
    { m: { a: { x: 1 }, b: 1 } },
    { m: { a: { x: 2 }, b: 1 } },
  ],
  ['names of the language are names', {}, { constructor: 1 }, { toString: 1 }, { constructor: 1, toString: 1 }],
  ['lists of texts, in my order', ['a', 'b', 'c'], ['c', 'b', 'a', 'x'], ['a', 'c', 'y'], ['c', 'a', 'x', 'y']],
  ['a list that went with its last text', { a: ['x'] }, {}, { a: ['x', 'y'] }, { a: ['y'] }],
  ['a list that both emptied', { a: ['x', 'y'] }, { a: ['x'] }, { a: ['y'] }, { a: [] }],
  [
    'records by their ids',
    [item('a')],
    [item('a', 'A'), item('b')],
    [item('a'), item('c')],
    [item('a', 'A'), item('b'), item('c')],
  ],
  ['any other list is one value', [{ h: 1 }], [{ h: 2 }], [{ h: 3 }], [{ h: 2 }]],
  ['a value of another kind', { a: 1 }, { a: { b: 1 } }, { a: [1] }, { a: { b: 1 } }],
])('%s', (_, base, mine, theirs, expected) => {
  expect(mergeChanges(base, mine, theirs)).toEqual(expected);
});

test('where nothing is new, my own objects stay', () => {
  const mine = { a: { x: 1 }, b: { x: 1 } };
  // `toBe` compares identity: the clone is equal as JSON, yet `mine` itself must come back.
  expect(mergeChanges({}, mine, structuredClone(mine))).toBe(mine);
  expect(mergeChanges(mine, mine, { ...mine, b: { x: 2 } })).toHaveProperty('a', mine.a);
});
