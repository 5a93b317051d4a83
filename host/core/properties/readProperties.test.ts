/*
 * Compares the fast reader with the `yaml` library on random blocks of one to four lines, many of
 * them odd or broken. The fast reader may give up on a block by returning null, but what it does
 * return must match the library's result.
 */
import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { readPlainProperties } from './plainProperties';
import { parseProperties } from './readProperties';

const keys = ['a', 'B_c', 'ärger', 'null', 'a', '- b', '"q"', 'x y', '2', ' a'] as const;
// biome-ignore format: one line for each kind
const values = [
  'word', 'two  words ', 'Ä (x)!', 'a, b', 'a?b', 'null', 'True', 'no', '~', '=',
  '0', '-1.50', '007', '1e3', '0x1f', '.5', '12345678901234567890',
  '2026-10-14', '2026-99-99', '2026-10-14T09:30', '2026-10-14 09:30:00',
  '"a, b"', "'it''s'", '"\\"', "'x'", '""', '"a" b', '[[Note]]', '[[A, b]]',
  '[a, 1, "x"]', '[]', '[ ]', '[a,]', '[a b , c]', "['a', d]", '[[[A]], b]', '{a: 1}',
  'a: b', 'a:', 'a #c', '# c', 'a\tb', '\u00a0a', '-', '- a', '? a', '&a b', '*a', '!x y', '|', '>', '...',
] as const;
const indents = ['', '  ', '    '] as const;

test('the fast reader of properties agrees with the YAML parser on whatever it reads', () => {
  const random = new SeededRandom(21);
  const lines = [
    () => `${random.pick(keys)}: ${random.pick(values)}`,
    () => `key: ${random.pick(values)}`,
    () => `${random.pick(keys)}:`,
    () => `${random.pick(indents)}- ${random.pick(values)}`,
    () => `  - ${random.pick(values)}`,
    () => random.pick(indents) + random.pick(values),
    () => '',
  ] as const;
  let read = 0;
  for (let round = 0; round < 15_000; round++) {
    const block = Array.from({ length: 1 + random.below(4) }, () => random.pick(lines)());
    // The empty last entry ends the block with a line break, which the fast reader needs behind
    // every key and item.
    const yaml = block.concat('').join(random.pick(['\n', '\n', '\r\n']));
    const plain = readPlainProperties(yaml);
    if (!plain) continue;
    read += 1;
    // The `Map` keeps the last value of a repeated key, as `parseProperties` does. A null from
    // there fails too: the fast reader then accepted what the library rejects.
    expect([...new Map(plain)], JSON.stringify(yaml)).toEqual(parseProperties(yaml));
  }
  // Without this, a fast reader that always gave up would pass.
  expect(read).toBeGreaterThan(1000);
});
