import { expect, test } from 'vitest';
import { reconcile } from './reconcile';

const base = 'a\nb\nc\nd\ne';

test.each([
  ['nothing new on the disk', base, 'a\nB\nc\nd\ne', base, { kind: 'unchanged' }],
  ['the same edit on both sides', base, 'a\nB\nc\nd\ne', 'a\nB\nc\nd\ne', { kind: 'unchanged' }],
  ['the disk has a part of my edits', base, 'A\nb\nc\nd\nE', 'A\nb\nc\nd\ne', { kind: 'unchanged' }],
  ['nothing typed', base, base, 'x', { kind: 'swap', theirs: 'x' }],
  ['I have a part of its edits', base, 'A\nb\nc\nd\ne', 'A\nb\nc\nd\nE', { kind: 'swap', theirs: 'A\nb\nc\nd\nE' }],
  [
    'edits apart from each other',
    base,
    'A\nb\nc\nd\ne',
    'a\nb\nc\nd\ne\nf',
    { kind: 'merged', merged: 'A\nb\nc\nd\ne\nf' },
  ],
  [
    'one deletes, the other adds elsewhere',
    base,
    'a\nb\nc\ne',
    'x\na\nb\nc\nd\ne',
    { kind: 'merged', merged: 'x\na\nb\nc\ne' },
  ],
  ['one line edited twice', base, 'a\nb\nMINE\nd\ne', 'a\nb\ntheirs\nd\ne', { kind: 'conflict' }],
  ['neighbouring lines', base, 'a\nB\nc\nd\ne', 'a\nb\nC\nd\ne', { kind: 'conflict' }],
  ['both go on at the end', base, `${base}\nmine`, `${base}\ntheirs`, { kind: 'conflict' }],
  ['the file was emptied while I typed', base, 'a\nb\nMINE\nd\ne', '', { kind: 'conflict' }],
  ['only line ends differ', 'a\nb\nc', 'a\nb\nC', 'a\r\nb\r\nc', { kind: 'conflict' }],
])('%s', (_, from, mine, theirs, result) => {
  expect(reconcile('n.md', from, mine, theirs)).toEqual(result);
});

test('a merged board must still be a board', () => {
  const board = '{\n"a": 1,\n"b": 1,\n"c": 1,\n"d": 1\n}';
  const mine = board.replace('"a": 1', '"a": 2');
  expect(reconcile('b.canvas', board, mine, board.replace('"d": 1', '"d": 2')).kind).toBe('merged');
  expect(reconcile('b.canvas', board, mine, board.replace('\n}', '')).kind).toBe('conflict');
});
