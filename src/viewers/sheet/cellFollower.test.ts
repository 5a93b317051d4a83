/*
 * Checks where a cell is found again after others have changed its sheet. The table follows the
 * "5" in the Trains row, at row 3 and column 1, and null stands for a cell that isn't found.
 */
import { expect, test } from 'vitest';
import { cellFollower } from './cellFollower';

const sheet = (text: string) => text.split('\n').map((line) => line.split(','));
const budget = 'Item,2025,2026\nRent,1,2\nFood,3,4\nTrains,5,6\nBooks,7,8';

// In the last case only "5" of the row's three texts is left, which is no majority. The neighbours
// still give row 3, but not as the same row, so the result is null.
test.each([
  ['a row is inserted above', 'Item,2025,2026\nCoal,0,0\nRent,1,2\nFood,3,4\nTrains,5,6\nBooks,7,8', [4, 1]],
  ['a row above goes', 'Item,2025,2026\nFood,3,4\nTrains,5,6\nBooks,7,8', [2, 1]],
  ['rows are sorted', 'Item,2025,2026\nBooks,7,8\nFood,3,4\nRent,1,2\nTrains,5,6', [4, 1]],
  ['a column is inserted before', 'Item,,2025,2026\nRent,,1,2\nFood,,3,4\nTrains,,5,6\nBooks,,7,8', [3, 2]],
  ['a column before goes', '2025,2026\n1,2\n3,4\n5,6\n7,8', [3, 0]],
  ['its neighbour changes', 'Item,2025,2026\nRent,1,2\nFood,3,4\nTrains,5,66\nBooks,7,8', [3, 1]],
  [
    'its row is changed and one is inserted',
    'Coal,0,0\nItem,2025,2026\nRent,1,2\nFood,3,4\nTrains,5,66\nBooks,7,8',
    [4, 1],
  ],
  ['its own text changes', 'Item,2025,2026\nRent,1,2\nFood,3,4\nTrains,55,6\nBooks,7,8', null],
  ['its row goes', 'Item,2025,2026\nRent,1,2\nFood,3,4\nBooks,7,8', null],
  ['another row takes its place', 'Item,2025,2026\nRent,1,2\nFood,3,4\nBoats,5,9\nBooks,7,8', null],
])('a cell is found when %s', (_, after, place) => {
  const [row, col] = place ?? [];
  expect(cellFollower(sheet(budget), sheet(after))({ row: 3, col: 1 })).toEqual(place && { row, col });
});

// The data ends at 1 before and at 2 after, so row 1 becomes 1 - 1 + 2 = 2.
test('an empty line below the data goes on being the one below', () => {
  expect(cellFollower(sheet('a,b'), sheet('a,b\nc,d'))({ row: 1, col: 0 })).toEqual({ row: 2, col: 0 });
});
