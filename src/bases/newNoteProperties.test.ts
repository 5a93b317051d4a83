import { expect, test } from 'vitest';
import type { FilterOp } from '../bridge/records/bases';
import { filterDefaults } from './newNoteProperties';

test.each<[property: string, op: FilterOp, value: string, folder: string | null]>([
  ['file.folder', 'inFolder', '/Books/', 'Books'],
  ['file.folder', 'eq', 'Books', 'Books'],
  ['file.folder', 'ne', 'Books', null],
  ['note.shelf', 'eq', 'Books', null],
])('where %s %s %s, a new note begins in %s', (property, op, value, folder) => {
  expect(filterDefaults([{ property, op, values: [value] }])).toMatchObject({ folder });
});
