/*
 * Runs queries against a small invented tree and expects the found paths in exact order. The
 * picture stands before the note of the same name in the tree, so only the ranking in searchFiles
 * can bring the note to the front.
 */
import { expect, test } from 'vitest';
import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { baseName } from '../../src/shared/pathParts';
import { namedFiles, searchFiles } from './fileRows';

const node = (p: string, c?: ExplorerNode[]): ExplorerNode => {
  const kind = c ? 'folder' : p.endsWith('.md') ? 'md' : 'asset';
  // namedFiles cuts the length of n off the end of p, so n has to be the last part of p.
  return { p, n: baseName(p), d: c !== undefined, k: kind, i: 'file', ...(c && { c }) };
};

const files = namedFiles([
  node('Garden', [node('Garden/compost.png'), node('Garden/Compost.md'), node('Garden/The compost.md')]),
  node('Kompost', [node('Kompost/Äpfel.md')]),
]);

test.each([
  ['compost', ['Garden/Compost.md', 'Garden/compost.png', 'Garden/The compost.md']],
  ['garden compost', ['Garden/Compost.md', 'Garden/The compost.md', 'Garden/compost.png']],
  ['garden/the', ['Garden/The compost.md']],
  ['apfel', ['Kompost/Äpfel.md']],
  ['beds', []],
])('%j finds %j', (query, paths) => {
  expect(searchFiles(files, query).map(({ p }) => p)).toEqual(paths);
});
