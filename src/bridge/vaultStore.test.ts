/*
 * Checks what the store's proxy sends to the host and makes of the answers: bytes go out as base64
 * and come back as bytes, while `reindex` and `watch` take paths of their own. The store is made
 * once and shared by the tests; calls and settings are set up anew before each.
 */
import { beforeEach, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { setVaultSettings } from './vaultSettings';
import { deliverWatchEvents, vaultStore } from './vaultStore';

const lastArgs = () => host.calls.at(-1)?.args;

beforeEach(() => {
  host.reset();
  setVaultSettings(host.initOptions());
});

test('texts and bytes come back as they were written', () => {
  const store = vaultStore();
  store.write('a.md', 'ü\r\n', '');
  expect(store.readText('a.md')).toBe('ü\r\n');
  const { hash } = store.write('new folder/a.bin', new Uint8Array([0, 255, 7]), null);
  // Marked as `{ base64 }` because `write` takes text as well, and a bare string would be stored
  // as text.
  expect(lastArgs()).toEqual(['new folder/a.bin', { base64: 'AP8H' }, null]);
  expect(store.read('new folder/a.bin')).toEqual(new Uint8Array([0, 255, 7]));
  // The hash belongs to the other file, so it can't be what `a.md` has now.
  expect(() => store.write('a.md', 'mine', hash)).toThrow(/^ORVU_CONFLICT/);
});

test('bytes of other methods travel bare, and exports come back as bytes', () => {
  vaultStore().thumbPut('x.webp', new Uint8Array([1]));
  expect(lastArgs()).toEqual(['x.webp', 'AQ==']);
  host.answer('sheetExport', () => 'AP8H');
  expect(vaultStore().sheetExport('a.csv', 'a', 'csv')).toEqual(new Uint8Array([0, 255, 7]));
});

test('a promise may resolve to the store', async () => {
  // Resolving a promise looks for `then` on the value. If the proxy answered that name with a host
  // method, the promise would call it and wait.
  const store = await Promise.resolve(vaultStore());
  expect(store.readText).toBe(vaultStore().readText);
});

test.each([
  [undefined, false],
  [{ full: true }, true],
])('indexing again with %o', async (options, full) => {
  // Without options `full` goes out as a plain false, not as undefined.
  await vaultStore().reindex(options);
  expect(host.calls.at(-1)).toMatchObject({ method: 'host.rescan', args: [full] });
});

test('one listener hears of changed files, the latest', () => {
  const heard: string[] = [];
  const first = vaultStore().watch((batch) => heard.push(`first ${batch}`));
  vaultStore().watch((batch) => heard.push(`second ${batch}`));
  deliverWatchEvents('[]');
  first.close();
  deliverWatchEvents('[]');
  expect(heard).toEqual(['second []']);
});
