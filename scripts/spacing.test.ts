import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const sheetsIn = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.css'))
    .map((name) => join(folder, name));

/** Steps of the scale by their size, such as `8px`. */
const steps = new Map(
  Array.from(readFileSync('src/design/tokens.css', 'utf8').matchAll(/(--orvu-sp-\d): (\d+px)/g), ([, name, size]) => [
    size,
    name,
  ]),
);

test('space between things is a step of the scale, and plain pixels only what centres a mark', () => {
  const found = [...sheetsIn('src'), ...sheetsIn('host')].flatMap((sheet) =>
    Array.from(
      readFileSync(sheet, 'utf8').matchAll(/^ *(?:(?:row-|column-)?gap|padding[\w-]*|margin[\w-]*): .*;$/gm),
      ([line]) => line.trim(),
    ).flatMap((line) => {
      const sizes = line.match(/(?<![\w.-])\d+px/g) ?? [];
      const plain = sizes.filter((size) => steps.has(size) || (/gap:/.test(line) && size !== '1px'));
      return plain.map((size) => `${sheet}: ${line} (${steps.get(size) ?? 'no step'})`);
    }),
  );
  expect(steps.size).toBe(7);
  expect(found).toEqual([]);
});
