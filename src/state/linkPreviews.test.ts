/*
 * Checks when the host is asked for a preview, in what order, and how its answers reach the cache
 * and the redraw counter. The cache and the set of asked addresses live as long as the module, so
 * the tests share them and use different addresses.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { setVaultSettings } from '../bridge/vaultSettings';
import { linkPreviewGen, linkPreviewOf, requestLinkPreview } from './linkPreviews';
import { patchPreferences } from './settings/preferences';

setVaultSettings(host.initOptions());

/**
 * The "#" in the icon's path shows whether it is escaped: it has to come back as "%23".
 */
const page = { title: 'The hut', description: null, siteName: null, iconPath: '/cache/a#1.png', cardPath: null };
const asked = () => host.calls.filter(({ method }) => method === 'host.linkPreview').map(({ args }) => args[0]);
const arrived = (url: string) => vi.waitFor(() => expect(linkPreviewOf(url)).not.toBeNull());

beforeEach(() => {
  // Promises stay real; `vi.waitFor` moves the faked timeouts on while it polls, which lets the
  // delayed announcement fire.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  host.answer('host.linkPreview', (url: string) => ({ ...page, url, status: 'ok' }));
});
afterEach(() => {
  // A pending announcement has to run before the real timers return: dropped, it would leave
  // `isAnnouncing` set, and the counter would never rise again.
  vi.runAllTimers();
  vi.useRealTimers();
  host.reset();
});

test('an address is asked once, however often it is shown', async () => {
  const url = 'https://once.example/';
  requestLinkPreview(url);
  requestLinkPreview(url);
  await arrived(url);
  requestLinkPreview(url);
  expect(asked()).toEqual([url]);
  expect(linkPreviewOf(url)).toEqual({
    url,
    title: 'The hut',
    description: null,
    siteName: null,
    iconUrl: 'http://assets.test/cache/a%231.png',
    cardUrl: null,
    status: 'ok',
  });
});

test('hundreds of addresses wait for each other, and what is on the screen comes first', async () => {
  const release = host.hold('host.linkPreview');
  const urls = Array.from({ length: 200 }, (_, index) => `https://many.example/${index}`);
  for (const url of urls) requestLinkPreview(url);
  expect(asked()).toEqual(urls.slice(0, 4));

  const before = linkPreviewGen.value;
  release();
  await vi.waitFor(() => expect(asked()).toHaveLength(200));
  // Four requests are under way at first; the rest are taken newest first, so number 199 is fifth
  // and number 4 is last.
  expect(asked()[4]).toBe(urls.at(-1));
  await arrived('https://many.example/4');
  await vi.waitFor(() => expect(linkPreviewGen.value).toBeGreaterThan(before));
  expect(linkPreviewGen.value - before).toBeLessThan(20);
});

test('no answer about a page counts as one; a request that fails is not made again', async () => {
  const before = linkPreviewGen.value;
  host.answer('host.linkPreview', () => null);
  requestLinkPreview('https://unknown.example/');
  await arrived('https://unknown.example/');
  expect(linkPreviewOf('https://unknown.example/')).toMatchObject({ title: null, status: 'error' });
  await vi.waitFor(() => expect(linkPreviewGen.value).toBe(before + 1));

  const url = 'https://busy.example/';
  host.answer('host.linkPreview', () => ({ ...page, url, status: 'ok' }));
  host.fail('host.linkPreview', 'busy');
  requestLinkPreview(url);
  requestLinkPreview('https://next.example/');
  await arrived('https://next.example/');
  vi.runAllTimers();
  // The failed address stays in the pending set, so this request returns early and nothing is
  // cached.
  requestLinkPreview(url);
  expect([asked().filter((other) => other === url), linkPreviewOf(url)]).toEqual([[url], null]);
});

test('whoever wants no previews has none asked for', async () => {
  const release = host.hold('host.linkPreview');
  const urls = Array.from({ length: 6 }, (_, index) => `https://private.example/${index}`);
  for (const url of urls) requestLinkPreview(url);
  patchPreferences({ linkPreviews: false });
  requestLinkPreview('https://late.example/');
  // The four already sent are still answered; the next `askNext` empties the queue, so numbers 4
  // and 5 are dropped.
  release();
  await arrived('https://private.example/3');
  expect(asked()).toEqual(urls.slice(0, 4));
});
