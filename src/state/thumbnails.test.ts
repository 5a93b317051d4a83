/*
 * Runs the thumbnail code against a test host, from the first address that a view gets to the
 * stored small version. Settings and the change listener are set up once for the file, while the
 * host is reset before each test. What the thumbnail module remembers of pictures lives outside
 * the tests, so each test uses a file name of its own.
 */
import { effect } from '@preact/signals';
import { beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { fileUrl } from '../bridge/fileUrl';
import { fanOutWatchEvents } from '../bridge/vaultChanges';
import { setVaultSettings } from '../bridge/vaultSettings';
import { patchPreferences } from './settings/preferences';
import { imageUrl, startThumbnails } from './thumbnails';

setVaultSettings(host.initOptions());
startThumbnails();

beforeEach(() => host.reset());

async function picture(width: number, height: number, colour: string): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (context) context.fillStyle = colour;
  context?.fillRect(0, 0, width, height);
  return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/png' })).arrayBuffer());
}

/** Addresses that a view of the picture is given, one after the other. */
function addressesOf(path: string): string[] {
  const addresses: string[] = [];
  // `imageUrl` reads the thumbnail revision, so the effect runs again whenever any picture's
  // address changes; repeats are dropped because that picture may be another one.
  effect(() => {
    const address = imageUrl(path);
    if (address !== addresses.at(-1)) addresses.push(address);
  });
  return addresses;
}

const thumbnailAddress = expect.stringMatching(/\/vault\/\.orvu\/thumbs\/[^/]+\.webp$/);

test('a large picture is shown as it is until its small version is there', async () => {
  host.files.write('a.png', await picture(1280, 800, 'red'));
  const addresses = addressesOf('a.png');
  await vi.waitFor(() => expect(addresses).toEqual([fileUrl('a.png'), thumbnailAddress]));
  const small = await createImageBitmap(await (await fetch(addresses[1] ?? '')).blob());
  // The longest side is brought to 640, so 1280 × 800 is halved to 640 × 400.
  expect([small.width, small.height]).toEqual([640, 400]);
  imageUrl('a.png');
  expect(host.calls.filter((call) => call.method === 'thumbLookup')).toHaveLength(1);
});

test('a picture that changes gets a new small version, even while the old one is made', async () => {
  const [red, blue] = [await picture(10, 10, 'red'), await picture(10, 20, 'blue')];
  host.files.write('b.png', red);
  const addresses = addressesOf('b.png');
  // Nothing is awaited since the effect began the red thumbnail, so the file changes while that
  // one is still in progress.
  host.files.write('b.png', blue);
  fanOutWatchEvents([{ path: 'b.png', kind: 'modify' }]);
  await vi.waitFor(() => expect(addresses).toEqual([expect.any(String), fileUrl('b.png'), thumbnailAddress]));
  const small = await createImageBitmap(await (await fetch(addresses[2] ?? '')).blob());
  expect(small.height).toBe(20);
  // The red run finds another name remembered for the path and returns before storing, which
  // leaves only the blue one.
  expect(host.calls.filter((call) => call.method === 'thumbPut')).toHaveLength(1);
});

test('what is no picture is tried once', async () => {
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => {});
  host.files.write('c.png', 'no picture');
  const addresses = addressesOf('c.png');
  await vi.waitFor(() => expect(warning).toHaveBeenCalledOnce());
  imageUrl('c.png');
  // Leaves a frame for a second attempt to show itself before the warnings are counted again.
  await new Promise(requestAnimationFrame);
  expect(addresses).toEqual([fileUrl('c.png')]);
  expect(warning).toHaveBeenCalledOnce();
});

test('drawings have no small version, nor has any picture when the user wants none', async () => {
  host.files.write('d.png', await picture(10, 10, 'red'));
  expect(imageUrl('d.svg')).toBe(fileUrl('d.svg'));
  patchPreferences({ thumbnails: false });
  expect(imageUrl('d.png')).toBe(fileUrl('d.png'));
  // Covers lookups as well as stores: both paths must return before the host is asked.
  expect(host.calls.filter(({ method }) => method.startsWith('thumb'))).toEqual([]);
});
