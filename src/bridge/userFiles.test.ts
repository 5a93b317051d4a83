/*
 * Puts each row's content, or no file at all, at one path of the test host and reads it two ways:
 * `openJsonObjectFile` must tell the four states apart, while `readJsonObjectFile` turns unusable
 * content into `{}` and only a missing file into null.
 */
import { expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { openJsonObjectFile, readJsonObjectFile } from './userFiles';

test.each([
  ['{"a":1}', 'object', { a: 1 }],
  ['[1]', 'broken', {}],
  ['{"a":', 'broken', {}],
  [new Uint8Array([0xff, 0xfe]), 'unreadable', {}],
  [undefined, 'missing', null],
])('the settings file %j is %s', (content, kind, object) => {
  if (content !== undefined) host.files.write('.orvu/x.json', content);
  else host.files.remove('.orvu/x.json');
  expect(openJsonObjectFile('.orvu/x.json').kind).toBe(kind);
  expect(readJsonObjectFile('.orvu/x.json')).toEqual(object);
});
