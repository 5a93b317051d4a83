/*
 * Checks what the service functions make of the host's answers, with a fake host in place of the
 * real one. Most cases sit in one table: a row sets the answer for a method, calls the service and
 * compares the outcome, which shows that malformed answers turn into null, an empty list or an
 * error. The tests after it cover effects beyond the returned value, such as recorded calls, read
 * permission for a picked file and news to subscribers.
 */
import { beforeEach, expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { liveDocJoin, liveStatus } from '../liveEvents';
import { subscribeVoiceDevice } from '../pushHubs';
import { resourceFs } from '../resourceFiles';
import { setVaultSettings } from '../vaultSettings';
import { fetchAccount, spacesRemote } from './account';
import { systemEvents } from './calendar';
import { captureShot, linkPreview, openVaultFileWith, pickImage, saveCsvFile } from './files';
import { approveSend } from './mail';
import { voiceHost } from './voice';

// Later tests count calls from zero and look at `host.calls[0]`, so no call may be left over from
// the test before.
beforeEach(() => host.reset());

const off = { state: 'off', rooms: [] };
const approval = { approval: 'a1', hash: 'h', sendAt: 5 };

// Each row holds the host method, the call, the host's answer and the expected result. An `Error`
// as answer makes the host throw; as expected result it means that the promise rejects. So
// `account_id: 7` gives null because the id must be a string, while `approveSend` turns a thrown
// error into an answer with `ok: false`.
test.each<[string, () => Promise<unknown>, unknown, unknown]>([
  ['host.pickImage', pickImage, null, null],
  ['host.linkPreview', () => linkPreview('https://a.example'), { title: 'A' }, null],
  ['host.linkPreview', () => linkPreview('https://a.example'), { status: 'ok' }, { status: 'ok' }],
  ['host.saveFile', () => saveCsvFile('Table', 'a,b'), null, null],
  ['host.shot', () => captureShot('a.html', 'a.png', 10, 20), 'a.png', 'a.png'],
  ['host.shot', () => captureShot('a.html', 'a.png', 10, 20), null, new Error('the capture wrote nothing')],
  ['host.systemEvents', () => systemEvents('2026-10-14', '2026-10-15'), null, []],
  ['host.accountMe', fetchAccount, { account_id: 7 }, null],
  ['host.accountMe', fetchAccount, { account_id: 'x' }, { account_id: 'x' }],
  ['host.spacesRemote', spacesRemote, {}, []],
  ['host.liveStatus', liveStatus, { state: 'open' }, off],
  ['host.liveDocJoin', () => liveDocJoin('a.md'), null, null],
  [
    'host.mail',
    () => approveSend(approval),
    new Error('mail_stale: it changed'),
    { ok: false, error: 'mail_stale: it changed' },
  ],
  ['host.voiceHistoryAudio', () => voiceHost.historyAudio('h1'), null, null],
  ['host.voiceHistoryAudio', () => voiceHost.historyAudio('h1'), 'AQI=', new Uint8Array([1, 2])],
])('%s', async (method, ask, answer, expected) => {
  host.answer(method, () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  const result = ask();
  if (expected instanceof Error) await expect(result).rejects.toThrow(expected);
  else await expect(result).resolves.toEqual(expected);
});

test('a file of the vault is handed over by its full path, whatever comes of it', () => {
  setVaultSettings(host.initOptions({ vaultRoot: null }));
  expect(openVaultFileWith('a/b.pdf')).toBe(false);
  expect(host.calls).toHaveLength(0);

  setVaultSettings(host.initOptions({ vaultRoot: '/v' }));
  // The failure is swallowed inside `openWith`, so true says only that the request was made.
  host.fail('host.openWith', 'no app for it');
  expect(openVaultFileWith('a/b.pdf')).toBe(true);
  // Nothing is awaited before this check, so the call has to be recorded by the time the function
  // returns.
  expect(host.calls[0]).toMatchObject({ method: 'host.openWith', args: ['/v/a/b.pdf'] });
});

test('a picked picture may be read', async () => {
  host.answer('host.pickImage', () => '/picked/1/cat.png');
  host.answer('host.readPickedFile', () => 'AQI=');
  // `pickImage` allows the path before it resolves; without that the read below would throw
  // ENOENT.
  const path = await pickImage();
  expect(resourceFs.readFileSync(path ?? '')).toEqual(new Uint8Array([1, 2]));
});

test('saved voice settings are told to everybody, refused ones to nobody', async () => {
  const heard: unknown[] = [];
  subscribeVoiceDevice((settings) => heard.push(settings));
  host.answer('host.voiceSetDevice', () => ({ ok: true, device: { micId: 'm' }, person: null }));
  host.answer('host.voiceSetPerson', () => ({ ok: false, error: 'locked' }));
  await voiceHost.setDevice({ micId: 'm' });
  await expect(voiceHost.setPerson({ tidy: true })).resolves.toEqual({ ok: false, error: 'locked' });
  // One entry proves that the refused change was not delivered, and that `ok` is left out of what
  // subscribers get.
  expect(heard).toEqual([{ device: { micId: 'm' }, person: null }]);
});
