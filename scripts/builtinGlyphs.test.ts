import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { builtinIconSymbols } from '../src/shared/icons/builtinIconSymbols';

const source = new URL('../src/', import.meta.url);
const namedGlyph = /(?:\bicon(?:=|: )|<Icon name=|iconMarkup\()['"]([a-z0-9-]+)['"]/g;

/** One that isn't built in makes the page read a catalogue of 700 KB before it can draw itself. */
test('every glyph that the interface names is in builtinGlyphs.txt', () => {
  const files = readdirSync(source, { recursive: true, encoding: 'utf8' });
  const code = files.filter((file) => /(?<!\.test)\.tsx?$/.test(file));
  const names = code.flatMap((file) =>
    Array.from(readFileSync(new URL(file, source), 'utf8').matchAll(namedGlyph), ([, name = '']) => name),
  );
  expect(names).toContain('calendar-range');
  expect(names.filter((name) => !Object.hasOwn(builtinIconSymbols, name))).toEqual([]);
});
