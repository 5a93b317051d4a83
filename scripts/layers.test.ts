import { expect, test } from 'vitest';
import { layerProblems } from './layers.mjs';

const problems = (file: string, source: string) => layerProblems(file, source, ['vitest']);

test.each([
  ['src/shared/a.ts', '../tasks/b'],
  ['src/shared/text/a.ts', '../../bridge/records/vault'],
  ['src/bridge/a.ts', '../state/b'],
  ['src/bridge/records/a.ts', '../hostCall'],
  ['src/state/a.ts', '../mail/b'],
  ['src/state/tasks/a.ts', '../../tasks/b'],
  ['src/editor/a.ts', '../canvas/b'],
  ['src/components/a.tsx', '../live/b'],
  ['src/tasks/a.ts', '../shell/mount'],
  ['src/tasks/a.ts', '/src/shell/mount'],
  ['src/tasks/a.ts', './rows/../../shell/mount'],
  ['src/tasks/a.ts', './tasks.css'],
  ['src/tasks/a.ts', './b.test'],
  ['src/tasks/a.ts', '../../tests/support/pageHost'],
  ['src/tasks/a.ts', 'vitest/browser'],
  ['src/tasks/a.ts', '../utils/b'],
  ['src/tasks/a.ts', '../../../elsewhere'],
  ['src/shell/a.ts', '../../host/core/host'],
  ['src/shell/a.ts', '../design/components/main'],
  ['src/shell/a.ts', 'path'],
  ['src/editor/preview/a.ts', '../widgets/b'],
  ['src/editor/find/a.ts', '../currentEditor'],
  ['src/editor/dialect/a.ts', '../text/b'],
  ['src/editor/dialect/a.ts', '../../shared/b'],
  ['src/design/components/a.ts', '../../shared/b'],
  ['host/core/a.ts', 'node:fs'],
  ['host/core/a.ts', '../server/b'],
  ['host/core/a.ts', '../../src/bridge/paths'],
  ['host/core/a.ts', '../../src/editor/setup/b'],
  ['host/server/a.ts', '../../src/state/b'],
  ['host/app/a.ts', '../../src/shell/b'],
  ['host/app/a.ts', './gallery/b'],
])('%s may not import %s', (file, specifier) => {
  expect(problems(file, `import { b } from '${specifier}';`)).toHaveLength(1);
});

test.each([
  ['src/shell/a.ts', '../voice/b'],
  ['src/calendar/a.ts', '../tasks/b'],
  ['src/tasks/a.ts', '../editor/dialect/b'],
  ['src/editor/widgets/a.ts', '../preview/b'],
  ['src/editor/dialect/a.ts', '@lezer/markdown'],
  ['src/state/a.test.ts', '../../tests/support/pageHost'],
  ['host/core/a.ts', '../../src/bridge/records/vault'],
  ['host/core/a.ts', '../../src/shared/text/b'],
  ['host/server/a.ts', 'node:fs'],
  ['host/app/gallery/a.tsx', '../../../src/mail/b'],
])('%s may import %s', (file, specifier) => {
  expect(problems(file, `import { b } from '${specifier}';`)).toEqual([]);
});

test.each([
  `import type { B } from '../shell/b';`,
  `import { type B } from '../shell/b';`,
  `import '../shell/b';`,
  `export { b, c } from '../shell/b';`,
  `export type { B } from '../shell/b';`,
  `export * from '../shell/b';`,
  `const load = () => import('../shell/b');`,
  // biome-ignore lint/suspicious/noTemplateCurlyInString: source text with a template in it
  'const load = (name: string) => import(`../shell/${name}.ts`);',
  `type B = typeof import('../shell/b');`,
  `const all = import.meta.glob(['./*.ts', '../shell/*.ts']);`,
])('%s counts as an import', (statement) => {
  expect(problems('src/tasks/a.ts', `// Größe 🍐\n${statement}`)).toEqual([
    { line: 2, text: expect.stringContaining('src/tasks/ may not import src/shell/') },
  ]);
});

test('imports in comments and texts are none', () => {
  const source = `// import '../shell/b';\nexport const sample = "import('../shell/b')";`;
  expect(problems('src/tasks/a.ts', source)).toEqual([]);
});

test.each(['src/utils/a.ts', 'src/a.ts', 'src/utils/a.test.ts', 'host/testing/a.ts'])('%s lies in no layer', (file) => {
  expect(problems(file, '')).toHaveLength(1);
});
