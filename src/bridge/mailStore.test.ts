/*
 * Follows the mail store through a failed, a refused and a successful opening, then checks how its
 * methods travel to the host. The module keeps the opened store between tests, so the second test
 * uses the one that the first has opened, and their order matters.
 */
import { beforeEach, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { mailStore, mailStoreError } from './mailStore';
import { pushMembers } from './pushHubs';
import { setVaultSettings } from './vaultSettings';

const ready = () => pushMembers.mailEvent({ t: 'ready', kind: 'app' });
const timesOpened = () => host.calls.filter((call) => call.method === 'host.mailStoreOpen').length;

beforeEach(() => host.reset());

test('the store is asked for again only after the host says that it is ready', () => {
  setVaultSettings(host.initOptions());
  host.fail('host.mailStoreOpen', 'mail_store_too_new: update first');
  expect(mailStore()).toBeNull();
  // The failure is remembered as null, so this second call doesn't ask the host again.
  expect(mailStore()).toBeNull();
  expect(mailStoreError.value).toBe('mail_store_too_new: update first');

  ready();
  host.answer('host.mailStoreOpen', () => false);
  expect(mailStore()).toBeNull();
  expect(mailStoreError.value).toBeNull();

  ready();
  host.answer('host.mailStoreOpen', () => true);
  const store = mailStore();
  expect(store).not.toBeNull();
  // The event only clears a store that is null. An open one is kept, so callers go on with the
  // same object.
  ready();
  expect(mailStore()).toBe(store);
  // One opening each for the failure, the refusal and the success.
  expect(timesOpened()).toBe(3);
});

test('files travel as base64, and slow methods do not block', async () => {
  const answers: Record<string, unknown> = {
    attachment: 'AQI=',
    inlinePart: { mime: 'image/png', bytes: 'AQI=' },
    threads: { rows: [], next: null },
  };
  // All store methods share `host.mail`, with their own name as its first argument, so the fake
  // answers by name.
  host.answer('host.mail', (method: string) => answers[method] ?? null);
  const store = mailStore();

  expect(store?.threads('inbox', null, null, 100)).toEqual(answers.threads);
  await expect(store?.attachment('m1', '2')).resolves.toEqual(new Uint8Array([1, 2]));
  await expect(store?.inlinePart('m1', '3')).resolves.toEqual({ mime: 'image/png', bytes: new Uint8Array([1, 2]) });
  // Bytes are turned into base64 wherever they stand among the arguments; the null path passes
  // unchanged.
  store?.addDraftFile('d1', null, new Uint8Array([1, 2]), 'a.pdf');
  expect(host.calls.at(-1)?.args).toEqual(['addDraftFile', ['d1', null, 'AQI=', 'a.pdf']]);
});
