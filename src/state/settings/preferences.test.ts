import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultError } from '../../bridge/vaultTree';
import { currentToast } from '../../shared/toast/toast';
import { applyDeviceOverrides, deviceShowDoneTasks } from './deviceOverrides';
import { flushPreferencePatch, reloadPreferences, savedPreferences } from './preferenceFiles';
import { patchPreferences, preferences, startPreferences } from './preferences';
import { defaultPreferences } from './preferenceTable';

const vaultFile = '.orvu/preferences.json';
const userFile = '.orvu/users/local/preferences.json';

// The path of the user file depends on the current user's id, so the vault settings come before
// the start.
setVaultSettings(host.initOptions());
startPreferences();

beforeEach(() => host.reset());
// One test switches to fake timers; without this the tests after it would keep them.
afterEach(() => vi.useRealTimers());

const stored = (path: string): unknown => JSON.parse(host.files.read(path));
const writtenPaths = () => host.calls.filter(({ method }) => method === 'write').map(({ args }) => args[0]);

/** As another device would leave it. */
function arrive(path: string, settings: unknown): void {
  // A string is written as it is, so that a test can also leave text that isn't valid JSON.
  host.files.write(path, typeof settings === 'string' ? settings : JSON.stringify(settings));
  reloadPreferences();
}

test('a new vault has the defaults, and no file until something is set', () => {
  expect(preferences.value).toEqual({ ...defaultPreferences, propertiesPlacement: 'page' });
  expect(host.files.exists(vaultFile) || host.files.exists(userFile)).toBe(false);
});

test('personal settings in the vault file count, and move along, until there is a user file', () => {
  const shared = { theme: 'dark', taskFolder: 'Work' };
  arrive(vaultFile, shared);
  expect(preferences.value.theme).toBe('dark');

  patchPreferences({ uiZoom: 1.2 });
  // With the read failing, the flush must not create a user file: one without the theme would end
  // the vault file's say in personal settings, and 'dark' would be lost. The next flush makes the
  // move whole.
  host.fail('readText', 'ORVU_ERROR: busy');
  flushPreferencePatch();
  expect(host.files.exists(userFile)).toBe(false);
  flushPreferencePatch();
  expect(stored(userFile)).toEqual({ theme: 'dark', uiZoom: 1.2, propertiesRevision: 2 });
  expect(stored(vaultFile)).toEqual(shared);

  // Now that a user file exists, the vault's theme no longer counts and the default does. The
  // taskFolder in it is in the wrong file and is passed over.
  arrive(userFile, { taskFolder: 'Mine' });
  expect(preferences.value).toMatchObject({ theme: 'system', taskFolder: 'Work' });
});

test('changes show at once and are written together, each into its file, the shared one first', () => {
  arrive(vaultFile, {});
  arrive(userFile, {});
  host.reset();
  vi.useFakeTimers();
  patchPreferences({ uiZoom: 1.2 });
  vi.advanceTimersByTime(140);
  patchPreferences({ accentHue: 200, taskFolder: 'To do' });
  expect(preferences.value).toMatchObject({ uiZoom: 1.2, accentHue: 200, taskFolder: 'To do' });
  vi.advanceTimersByTime(140);
  expect(writtenPaths()).toEqual([]);
  // The delay of 150 ms starts again with each change: the second came at 140, so nothing is
  // written at 280, and both files are at 290.
  vi.advanceTimersByTime(10);
  expect(writtenPaths()).toEqual([vaultFile, userFile]);
  expect(host.files.read(vaultFile)).toBe('{\n  "taskFolder": "To do"\n}\n');
  expect(stored(userFile)).toEqual({ uiZoom: 1.2, accentHue: 200, propertiesRevision: 2 });
});

test('values of this device lie over the stored ones and are written nowhere', () => {
  arrive(userFile, {});
  // hideAssets is dropped because its rule turns 'yes' into false, which differs from what was
  // given. showDoneTasks is no preference and is kept apart from the record.
  applyDeviceOverrides({ treeSort: 'modified', hideAssets: 'yes', showDoneTasks: true });
  expect(preferences.value).toMatchObject({ treeSort: 'modified', hideAssets: false });
  expect([savedPreferences().treeSort, deviceShowDoneTasks()]).toEqual(['name', true]);
  patchPreferences({ uiZoom: 1.2 });
  flushPreferencePatch();
  expect(stored(userFile)).not.toHaveProperty('treeSort');
  applyDeviceOverrides({});
  expect([preferences.value.treeSort, deviceShowDoneTasks()]).toEqual(['name', null]);
});

test('a change from another device joins one that is still to be written', () => {
  patchPreferences({ uiZoom: 1.3 });
  arrive(userFile, { theme: 'dark', later: [1] });
  expect(preferences.value).toMatchObject({ uiZoom: 1.3, theme: 'dark' });
  // Nothing is flushed here: the reload itself has to bring the waiting change into the file. The
  // unknown key "later" stays in the file, though the record leaves it out.
  expect(stored(userFile)).toMatchObject({ uiZoom: 1.3, theme: 'dark', later: [1] });
});

test('files that say nothing new leave the shown settings alone', () => {
  arrive(userFile, {});
  const before = preferences.value;
  arrive(userFile, { backgroundStops: defaultPreferences.backgroundStops });
  // toBe asks for the very same object, so a file that merely spells out a default must not lead
  // to a new record.
  expect(preferences.value).toBe(before);
});

test('a text that is no settings is told, changes nothing, and stays in a copy when settings are written over it', () => {
  arrive(userFile, { theme: 'dark' });
  // The comma before the brace makes this invalid JSON, so 'light' must not count and the 'dark'
  // read earlier stays.
  const slip = '{ "theme": "light", }';
  arrive(userFile, slip);
  expect(vaultError.value).toContain(userFile);
  patchPreferences({ uiZoom: 1.2 });
  flushPreferencePatch();
  expect(stored(userFile)).toEqual({ theme: 'dark', uiZoom: 1.2, propertiesRevision: 2 });
  const copy = host.calls.find(({ method }) => method === 'conflictSidecar');
  expect(copy?.args.slice(0, 2)).toEqual([userFile, slip]);
});

test.each([
  ['the file cannot be read', 'readText', 'no right to read it'],
  ['the disk is full', 'write settings', 'the disk is full'],
])('when %s, nothing is lost: the change stays shown and goes with the next one', (_, method, message) => {
  arrive(userFile, { theme: 'dark' });
  host.fail(method, `ORVU_ERROR: ${message}`);
  patchPreferences({ uiZoom: 1.2, accentHue: 1 });
  flushPreferencePatch();
  expect(currentToast.value?.text).toContain(message);
  expect(stored(userFile)).toEqual({ theme: 'dark' });

  // accentHue 2 replaces the 1 that is still waiting, while uiZoom is not set again and must come
  // from the failed attempt.
  patchPreferences({ accentHue: 2 });
  expect(preferences.value).toMatchObject({ theme: 'dark', uiZoom: 1.2, accentHue: 2 });
  flushPreferencePatch();
  expect(stored(userFile)).toEqual({ theme: 'dark', uiZoom: 1.2, accentHue: 2, propertiesRevision: 2 });
});
