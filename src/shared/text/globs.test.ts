/*
 * Checks which paths a glob covers as a whole, and that patterns full of wildcards still come to
 * an end quickly.
 */
import { expect, test } from 'vitest';
import { matchesAnyGlob } from './globs';

test.each([
  ['**/*.png', ['a.png', 'x/y/a.png'], ['a.png/b', 'apng']],
  ['Garden/*', ['Garden/a.md'], ['Garden/Beds/a.md', 'Garden']],
  ['*.md', ['a.md'], ['x/a.md', 'a.mdx']],
  ['Old**', ['Old/x/y.md', 'Older.md'], ['x/Old']],
  ['day ?.md', ['day 1.md', 'day 🌱.md'], ['day /.md', 'day 10.md']],
  ['**/x/***/y**/', ['x/b/y', 'b/x/a/yc/'], ['x/y', 'y/']],
  ['a+(b)[c]{1}^$|\\.md', ['a+(b)[c]{1}^$|\\.md'], ['aab.md']],
])('the pattern %s', (pattern, matching, others) => {
  // The pattern "never" fits none of the paths, so a match shows that one pattern of several is
  // enough.
  expect([...matching, ...others].filter((path) => matchesAnyGlob(['never', pattern], path))).toEqual(matching);
});

// The final "?" passes the early check of the path's end, so the wildcards are really tried; no
// path has an "x".
test.each(['*a'.repeat(90), '**/*a'.repeat(40), '****/'.repeat(40)])('no pattern holds up the page: %s', (pattern) => {
  const paths = Array.from({ length: 100 }, (_, index) => `${'aa/a'.repeat(30)}${index}`);
  expect(paths.filter((path) => matchesAnyGlob([`${pattern}x?`, `x${pattern}`], path))).toEqual([]);
});
