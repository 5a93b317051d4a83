import { expect, test } from 'vitest';
import { matchesAnyGlob } from './globs';

test.each([
  ['**/*.png', ['a.png', 'x/y/a.png'], ['a.png/b', 'apng']],
  ['Garden/*', ['Garden/a.md'], ['Garden/Beds/a.md', 'Garden']],
  ['*.md', ['a.md'], ['x/a.md', 'a.mdx']],
  ['Old**', ['Old/x/y.md', 'Older.md'], ['x/Old']],
  ['day ?.md', ['day 1.md', 'day 🌱.md'], ['day /.md', 'day 10.md']],
  ['a+(b)[c]{1}^$|\\.md', ['a+(b)[c]{1}^$|\\.md'], ['aab.md']],
])('the pattern %s', (pattern, matching, others) => {
  expect([...matching, ...others].filter((path) => matchesAnyGlob(['never', pattern], path))).toEqual(matching);
});
