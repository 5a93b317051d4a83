import { expect, test } from 'vitest';
import '../../../tests/support/pageHost';
import { appLocked, startAppLock } from './appLock';
import { cryptoShim } from './cryptoShim';
import { spaceInvite, webLinkCreate } from './desktopOnly';
import { appLockChannels, ipcRenderer } from './ipcRenderer';
import { pathModule } from './pathModule';

test('the channel between windows is silent, unlocked, and fails by name for the rest', () => {
  expect(ipcRenderer.on('app-lock', () => {}).once('x')).toBe(ipcRenderer);
  expect(ipcRenderer.sendSync(appLockChannels.locked)).toBe(false);
  expect(() => ipcRenderer.sendSync('other')).toThrow('ipcRenderer.sendSync(other) is unavailable on mobile');
  expect(() => ipcRenderer.send('user-state-written')).not.toThrow();
  expect(() => ipcRenderer.send('other')).toThrow('ipcRenderer.send(other) is unavailable on mobile');
  // Reading the property throws already, so it is not called here.
  expect(() => ipcRenderer.invoke).toThrow('ipcRenderer.invoke is unavailable on mobile');
});

test('keys get no further than the lock screen', () => {
  const reached: string[] = [];
  // The lock's listener sits on the window in the capture phase, so it runs before the one added
  // next and can stop the event there.
  startAppLock();
  addEventListener('keydown', ({ key }) => reached.push(key));
  // Without `bubbles`, a key pressed on the body would never reach the plain listener on the
  // window.
  const press = (key: string) => document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  press('a');
  appLocked.value = true;
  press('b');
  appLocked.value = false;
  press('c');
  expect(reached).toEqual(['a', 'c']);
});

// The two kinds of failure differ: `webLinkCreate` throws during the call itself, so it needs a
// wrapping function, while `spaceInvite` returns a promise that rejects.
test('what only the desktop can do fails as its callers expect', async () => {
  expect(() => webLinkCreate('a', {})).toThrow('webLinkCreate is unavailable on mobile');
  await expect(spaceInvite('a', [])).rejects.toThrow('spaceInvite is unavailable on mobile');
});

// The calls run while the table is built, so the first column holds results, and a test is titled
// by its result.
test.each([
  [pathModule.basename('/a/b.md/', '.md'), 'b'],
  [pathModule.basename('.md', '.md'), '.md'],
  [pathModule.dirname('a'), '.'],
  [pathModule.dirname('/a/'), '/'],
  [pathModule.dirname('/a/b/c'), '/a/b'],
  [pathModule.extname('/a.b/c.tar.gz'), '.gz'],
  [pathModule.extname('/a/.gitignore'), ''],
  [pathModule.join('/vault/', './a', '../b.md'), '/vault/b.md'],
  [pathModule.relative('/v/a/b', '/v/c/d.md'), '../../c/d.md'],
])('%s', (path, expected) => {
  expect(path).toBe(expected);
});

test('a hash is that of all its parts together, and only SHA-256 in hex is to be had', () => {
  // Bytes 98 and 99 are "bc", so the digest must equal that of "abc" in one piece.
  const hash = cryptoShim.createHash('sha256').update('a').update(Uint8Array.of(98, 99));
  expect(hash.digest('hex')).toBe('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad');
  expect(() => hash.digest('base64')).toThrow('digest(base64) is unavailable on mobile');
  expect(() => cryptoShim.createHash('md5')).toThrow('createHash(md5) is unavailable on mobile');
});
