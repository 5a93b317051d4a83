import { afterEach, beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import type { VoiceMessage } from '../../src/bridge/records/voice';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import {
  loadVoiceSettings,
  setVoiceDevice,
  setVoicePerson,
  setVoiceSecret,
} from '../../src/voice/engine/voiceSettings';
import { voiceDevice, voicePerson } from '../../src/voice/engine/voiceState';
import { historyStore, loadHistory } from '../../src/voice/history/historyStore';
import { mergeDictionaryCsv } from '../../src/voice/person/dictionaryCsv';
import { goToSetupStep, type SetupStep } from '../../src/voice/setup/setupState';
import { startPage } from '../support/testPage';
import '../../src/design/sheets/app.css';

beforeAll(() => {
  startPage();
  document.getElementById('surface')?.style.setProperty('height', '100vh');
});
afterEach(async () => {
  dismissToast();
  host.reset();
  await setVoiceDevice({ setupDone: true });
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });
const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const toasted = (text: string) => expect.poll(() => currentToast.value?.text).toBe(text);
const show = (view: string) => orvuContent.mount({ path: view, surface: 'voice', editable: true });
const word = (word: string) => ({ word, replace: null, by: 'you' }) as const;
const words = () => voicePerson.value?.dictionary.map(({ word }) => word);
const controls = () => host.calls.filter(({ method }) => method === 'host.voiceControl').map(({ args }) => args[0]);
const rest = { raw: '', words: 1, ms: 1000, app: 'Chat', inserted: true, audio: true, pending: false };
const entry = (text: string) => ({ ...rest, id: text, text, at: Date.now() });

async function showSetup(step: SetupStep | 'intro'): Promise<void> {
  await setVoiceDevice({ setupDone: false });
  goToSetupStep(step);
  show('insights');
}

test('the setup stands before every page, and ends only when the host has stored that', async () => {
  await setVoiceDevice({ voiceVault: null });
  await showSetup('intro');
  await expect.element(button('Transcribe a file')).toBeDisabled();
  await button('Set up Voice').click();
  for (const title of ['Speech engine', 'Shortcut', 'Meetings']) {
    await button('Skip').click();
    await sees(title);
  }
  expect(controls()).toContainEqual({ t: 'dictate-cancel' });
  await field("Remind me to tell people I'm recording").click();
  await expect.poll(() => voicePerson.value?.consentReminder).toBe(false);
  await button('Continue').click();
  await button('Continue').click();

  host.answer('host.voiceSetDevice', () => ({ ok: false, error: 'Locked.' }));
  await button('Start using Voice').click();
  await sees('Locked.');
  host.reset();
  await button('Start using Voice').click();
  await sees('Words this week');
});

test('a key goes to the host alone, is stored before its test, and holds the step when it is lost', async () => {
  await showSetup('engine');
  await page.getByRole('radio', { name: 'Your own key' }).click();
  host.fail('host.voiceSetSecret', 'no keychain for s3cret');
  await field('Deepgram key').fill('s3cret');
  await button('Continue').click();
  await sees("Couldn't store the key. Paste it again.");

  let isStored = false;
  host.answer('host.voiceSetSecret', () => (isStored = true));
  host.answer('host.voiceRequest', () =>
    isStored ? { ok: true, data: null } : { ok: false, error: { code: 'key_refused' } },
  );
  const release = host.hold('host.voiceSetSecret');
  await field('Deepgram key').fill(' s3cret ');
  await button('Test').click();
  await expect.element(button('Test')).toBeDisabled();
  release();
  await sees('Works');
  await expect.element(field('Deepgram key')).toHaveValue('');
  const told = host.calls.filter(({ args }) => JSON.stringify(args).includes('s3cret'));
  expect(new Set(told.map(({ method, args }) => `${method} ${args}`))).toEqual(
    new Set(['host.voiceSetSecret deepgram,s3cret']),
  );
});

test.each([
  ['{Control>}ab{/Control}', 'Ctrl+B'],
  ['{Shift>}{Control>}a{/Shift}{/Control}', 'Ctrl+Shift+A'],
  ['{Control>}{Escape}{/Control}', 'Ctrl+Escape'],
  ['{Escape}', 'Alt+Q'],
  ['q', 'Alt+Q'],
])('pressing %s leaves the shortcut %s', async (keys, chord) => {
  await setVoiceDevice({ holdKey: 'Alt+Q' });
  await showSetup('shortcut');
  await button('Hold to talk').click();
  await sees('Press keys…');
  await userEvent.keyboard(keys);
  await expect.poll(() => controls().at(-1)).toEqual({ t: 'hotkeys-pause', paused: false });
  await expect.poll(() => voiceDevice.value?.holdKey).toBe(chord);
});

test('quick edits of the dictionary all count, and a word that was not saved returns', async () => {
  await setVoicePerson({ dictionary: [word('pear'), word('plum'), { ...word('fig'), by: 'learned' }] });
  show('dictionary');
  const release = host.hold('host.voiceSetPerson');
  for (const name of ['Remove pear', 'Keep', 'Remove plum']) await button(name).click();
  release();
  await expect.poll(() => voicePerson.value?.dictionary).toEqual([word('fig')]);

  await field('Word').fill('FIG');
  await button('Add').click();
  await toasted('FIG is already in the dictionary');
  host.fail('host.voiceSetPerson', 'gone');
  await field('Word').fill('quince');
  await button('Add').click();
  await toasted("Couldn't save the dictionary");
  await expect.element(field('Word')).toHaveValue('quince');
  await button('Add').click();
  await expect.poll(words).toEqual(['fig', 'quince']);

  const otherDevice = host.connectAnother(null, () => {});
  await otherDevice.request('host.voiceSetPerson', [{ dictionary: [word('medlar')] }]);
  await field('Word').fill('sloe');
  await button('Add').click();
  await expect.poll(words).toEqual(['medlar', 'sloe']);
});

test('a word that is saved while a page still loads the settings stays in sight', async () => {
  await setVoicePerson({ dictionary: [word('pear')] });
  const release = host.hold('host.voiceSecretKeys');
  const loading = loadVoiceSettings();
  await setVoicePerson({ dictionary: [word('pear'), word('plum')] });
  release();
  await loading;
  expect(words()).toEqual(['pear', 'plum']);
});

test('an import adds new words as far as there is room, and claims no more than was saved', async () => {
  await setVoicePerson({ dictionary: Array.from({ length: 1998 }, (_, index) => word(`w${index}`)) });
  const file = new Blob(['word,replace\nW1\na\nA\nb\nc']);
  await mergeDictionaryCsv(new Blob(['a,b']));
  await toasted('The first row must be: word,replace');
  host.fail('host.voiceSetPerson', 'gone');
  await mergeDictionaryCsv(file);
  await toasted("Couldn't save the dictionary");
  await mergeDictionaryCsv(file);
  await toasted('Added 2 words');
  expect(words()?.slice(1997)).toEqual(['w1997', 'a', 'b']);
});

test('a snippet is added, and its text is kept when the page goes while it is typed in', async () => {
  show('snippets');
  await field('Say').fill(' my address ');
  await field('Insert').fill('Pear Lane');
  show('dictionary');
  await sees('Dictionary');
  show('snippets');
  await button('Add').click();
  await field('Insert for my address').fill('Pear Lane 2\n');
  show('insights');
  const stored = [{ say: 'my address', insert: 'Pear Lane 2\n' }];
  await expect.poll(() => voicePerson.value?.snippets).toEqual(stored);
  show('snippets');
  await button('Remove my address').click();
  await toasted('Removed “my address”');
  expect(voicePerson.value?.snippets).toEqual([]);
  currentToast.value?.action?.run();
  await expect.poll(() => voicePerson.value?.snippets).toEqual(stored);
});

test('styles and kinds of apps are stored; a refused choice springs back', async () => {
  await setVoicePerson({ appCategories: { Letters: 'email' } });
  show('styles');
  await field('Email style').selectOptions('custom');
  await field('Email instructions').fill('short');
  await field('Code style').click();
  await userEvent.keyboard('{Escape}');
  await field('Kind of app for Letters').selectOptions('Automatic');
  await expect.poll(() => voicePerson.value?.styles.email).toEqual({ custom: 'short' });
  await sees('Apps you dictate into show up here.');
  host.answer('host.voiceSetPerson', () => ({ ok: false }));
  await field('Code style').selectOptions('formal');
  await expect.element(field('Code style')).toHaveValue('as-spoken');
});

test('history follows new entries, transcribes again and deletes', async () => {
  await setVoiceSecret('groq', 'key');
  host.answer('host.voiceRequest', () => ({
    ok: true,
    data: { entries: [{ ...entry('silent'), audio: false }], text: 'heard again' },
  }));
  show('history');
  await sees('silent');
  await host.push('voiceEvent', { t: 'history-added', entry: entry('misheard') });
  await button('More').click();
  await page.getByText('Transcribe again with…').click();
  await page.getByText('Groq key').click();
  await sees('heard again');
  await sees('2 words');
  host.fail('host.voiceRequest', 'gone');
  await button('Delete').first().click();
  await toasted("Couldn't delete it");
  await button('Delete').first().click();
  await expect.element(page.getByText('heard again')).not.toBeInTheDocument();
});

test('history shows the answer to the latest search, and keeps it when a load fails', async () => {
  const slow = Promise.withResolvers<void>();
  host.answer('host.voiceRequest', async ({ query }: VoiceMessage) => {
    if (query === 'old') await slow.promise;
    return query ? { ok: true, data: { entries: [entry(`${query}`)] } } : { ok: false, error: { code: 'busy' } };
  });
  const search = (text: string) => {
    historyStore.historyQuery.value = text;
    return loadHistory();
  };
  const old = search('old');
  await search('new');
  slow.resolve();
  await old;
  await search('');
  expect(historyStore.historyEntries.value.map(({ text }) => text)).toEqual(['new']);
  expect(historyStore.historyError.value).toBe("Couldn't read history (busy).");
});
