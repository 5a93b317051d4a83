// Writes the glyphs that the interface itself draws into the page's own script, so that drawing it reads no catalogue.
// To add one, put its name into builtinGlyphs.txt, in alphabetical order:  node scripts/icons/makeBuiltinGlyphs.mjs

import { readFileSync, writeFileSync } from 'node:fs';

const readText = (path) => readFileSync(new URL(path, import.meta.url), 'utf8');
const drawings = JSON.parse(readText('../../static/icons.json'));
const presentNames = JSON.parse(readText('../../static/icon-aliases-lu.json'));

const names = readText('builtinGlyphs.txt').trim().split('\n');
const lines = names.map((name) => {
  const markup = drawings[name] ?? drawings[presentNames[name]];
  if (!markup) throw new Error(`There is no glyph named "${name}"`);
  return `  ${/^\w+$/.test(name) ? name : `'${name}'`}: '${markup}',`;
});

writeFileSync(
  new URL('../../src/shared/icons/builtinIconSymbols.ts', import.meta.url),
  `// Written by scripts/icons/makeBuiltinGlyphs.mjs; change the list there.

/** The glyphs that the interface itself draws: name → drawing in a 24 by 24 box. Lucide, ISC licence. */
export const builtinIconSymbols: Readonly<Record<string, string>> = {
${lines.join('\n')}
};
`,
);
console.log(`${names.length} built-in glyphs`);
