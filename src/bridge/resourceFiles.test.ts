/*
 * Drives `resourceFs` against a fake host that would answer for a picked file from the start, so a
 * refusal can only come from the page's own check of the path.
 */
import { expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { bytesToBase64 } from './base64';
import { allowPickedFile, resourceFs } from './resourceFiles';

test('resources of the bundle and picked files can be read, and nothing else', () => {
  const base64 = bytesToBase64(new TextEncoder().encode('{"ü":1}'));
  host.answer('host.readBundleFile', (path: string) => (path === 'icons.json' ? base64 : null));
  host.answer('host.readPickedFile', () => base64);

  expect(resourceFs.readFileSync('bundle:resources/icons.json', 'utf-8')).toBe('{"ü":1}');
  // Size counts bytes, not characters: the seven characters of the text take eight bytes, since
  // "ü" needs two in UTF-8.
  expect(resourceFs.statSync('bundle:resources/icons.json').size).toBe(8);

  // The count must stay the same below: refused paths fail before any request goes out.
  const asked = host.calls.length;
  expect(() => resourceFs.readFileSync('/etc/passwd')).toThrow(
    expect.objectContaining({ code: 'ENOENT', path: '/etc/passwd' }),
  );
  expect(resourceFs.existsSync('/picked/1/cat.png')).toBe(false);
  expect(() => resourceFs.readdirSync('bundle:resources/')).toThrow('ENOENT');
  expect(host.calls).toHaveLength(asked);

  allowPickedFile('/picked/1/cat.png');
  expect(resourceFs.existsSync('/picked/1/cat.png')).toBe(true);
});
