import { randomBytes } from 'node:crypto';
import { build } from 'vite';
import { expect, test } from 'vitest';
import { startScriptLimit } from './startScriptLimit';

/** Builds a page with a limit of 2 KB, and a library of twice that in a chunk of its own. */
function buildPage(entry: string): Promise<unknown> {
  const modules = new Map([
    ['entry', entry],
    ['library', `console.log('${randomBytes(4096).toString('hex')}');`],
  ]);
  const output = { codeSplitting: { groups: [{ name: 'library', test: /^library$/ }] } };
  return build({
    configFile: false,
    logLevel: 'silent',
    plugins: [
      { name: 'modules', resolveId: (id) => (modules.has(id) ? id : null), load: (id) => modules.get(id) },
      startScriptLimit(2),
    ],
    build: { write: false, modulePreload: false, rolldownOptions: { input: 'entry', output } },
  });
}

test('chunks that load with the entry count against the limit, those on demand do not', async () => {
  await expect(buildPage("import 'library';")).rejects.toThrow('the limit is 2 KB');
  await expect(buildPage("import('library');")).resolves.toBeDefined();
});
