/*
 * Puts the host's clipboard in place of the browser's and checks which request, if any, each kind
 * of copy ends in.
 */
import { beforeEach, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { installHostClipboard } from './hostClipboard';

/**
 * The bytes 1, 2, 3 are "AQID" in base64, which is how the picture reaches the host.
 */
const picture = new Blob([new Uint8Array([1, 2, 3])], { type: 'image/png' });
const text = new Blob(['words'], { type: 'text/plain' });
const html = new Blob(['<b>words</b>'], { type: 'text/html' });

beforeEach(() => host.reset());

test('what the page copies, the host has', async () => {
  installHostClipboard();
  await navigator.clipboard.writeText('a line');
  expect(await navigator.clipboard.readText()).toBe('a line');
});

// Within one item the picture wins even when the text is listed first. An item with neither kind
// is passed over for the next.
test.each([
  ['a picture with its text', [{ 'text/plain': text, 'image/png': picture }], ['host.copyImage', ['AQID']]],
  ['the first item that can be copied', [{ 'text/html': html }, { 'text/plain': text }], ['host.copyText', ['words']]],
  ['nothing that could be copied', [{ 'text/html': html }], undefined],
])('copying %s', async (_, items, expected) => {
  installHostClipboard();
  await navigator.clipboard.write(items.map((item) => new ClipboardItem(item as Record<string, Blob>)));
  // With no call recorded, `at(0)` gives undefined, as the last case expects.
  expect(host.calls.map(({ method, args }) => [method, args]).at(0)).toEqual(expected);
  expect(host.calls.length).toBeLessThan(2);
});
