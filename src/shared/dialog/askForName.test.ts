/*
 * Checks that `nameRefusal` lets a name keep the kind of oddity its old name had: "Rust #1.md" may
 * become "Rust #2", but "Rust.md" may not become "Rust #1".
 */
import { expect, test } from 'vitest';
import { nameRefusal } from './askForName';

test.each([
  ['Rust.md', 'Rust 1 (language)', null],
  ['Rust.md', 'Rust #1', expect.stringContaining('no link can hold “#”')],
  ['Rust.md', 'Rust [1]', expect.stringContaining('no link can hold “[”')],
  ['Rust #1.md', 'Rust #2', null],
  ['Rust.md', '.rust', "“.rust” can't be a name"],
  ['.rust', '.go', null],
  ['Rust.md', 'a/b', "“a/b” can't be a name"],
])('"%s" may be renamed to "%s" unless that hides it or cuts off its links', (old, name, refusal) => {
  expect(nameRefusal(`Notes/${old}`, name)).toEqual(refusal);
});
