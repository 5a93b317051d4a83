/*
 * Checks how the vault's declarations and notes become type choices, icons and notices, and when
 * each is worked out again. Two notes are written before the page starts, and the tests share that
 * page and its files in order: the property changed on `Dig.md` in one test is still there for the
 * next. Changes go in through host files or the stores, and the results are polled, since word of
 * a written file arrives later.
 */
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { host } from '../support/pageHost';
import { vaultStore } from '../../src/bridge/vaultStore';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { patchPreferences } from '../../src/state/settings/preferences';
import { designSystemsList, designSystemsRevision } from '../../src/state/vault/designSystems';
import { noteTypeIndex, typeChoices, typeIconForPath } from '../../src/state/vault/noteTypes';
import { declaredPropertyType, reservedPropertyNotice } from '../../src/state/vault/reservedProperties';
import { invalidateSchema } from '../../src/state/vault/revisions';
import { startPage } from '../support/testPage';

beforeAll(() => {
  host.files.write('Dig.md', '---\ntype: task\n---\n');
  host.files.write('Soup.md', '---\ntype: recipe\n---\n');
  startPage();
});

test('a reserved property that notes use undeclared is told of once', async () => {
  await expect.poll(() => currentToast.value?.text).toMatch(/^`type` is a reserved property/);
  dismissToast();
  // Asking once more after the toast is gone must raise nothing, or the notice would return with
  // each check.
  reservedPropertyNotice();
  expect(currentToast.value).toBeNull();
});

test('the index of types follows a changed property, and stays the same object otherwise', () => {
  const before = noteTypeIndex.value;
  invalidateSchema();
  // `toBe` compares identity: a new but equal object would count as a change for whatever depends
  // on the index.
  expect(noteTypeIndex.value).toBe(before);
  vaultStore().propSet('Dig.md', 'type', 'meeting');
  invalidateSchema();
  expect(typeIconForPath('Dig.md')).toBe('audio-lines');
});

test('what the vault declares about types is followed', async () => {
  host.files.write('.orvu/properties.yaml', 'properties:\n  type: { type: select, options: [task, recipe, recipe] }');
  // `recipe` is declared twice and listed once, behind the three types that stand first even where
  // the vault declares just one of them.
  await expect.poll(() => typeChoices().map(({ id }) => id)).toEqual(['task', 'meeting', 'voice-note', 'recipe']);
  host.files.write('.orvu/properties.yaml', 'properties:\n  type: { type: number }\n  sown: { type: date }');
  await expect.poll(() => typeIconForPath('Dig.md')).toBeUndefined();
  host.fail('schema', 'busy');
  // The one failed read gives null and isn't kept, so the same question succeeds right after.
  expect(declaredPropertyType('sown')).toBeNull();
  expect(declaredPropertyType('sown')?.valueType).toBe('date');
});

test('design systems are read again for their files, and once after the preference has come to rest', async () => {
  expect(designSystemsList()).toEqual([]);
  host.files.write('design/Paper/system.css', '');
  await expect.poll(() => designSystemsList().map(({ name }) => name)).toEqual(['Paper']);

  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const before = designSystemsRevision.value;
  patchPreferences({ designSystem: 'Ink' });
  vi.advanceTimersByTime(500);
  patchPreferences({ designSystem: 'Paper' });
  vi.advanceTimersByTime(999);
  // The second change starts the wait of 1000 ms anew: 1499 ms after the first and 999 ms after
  // the second nothing has happened, and one more millisecond raises the revision by one, not two.
  expect(designSystemsRevision.value).toBe(before);
  vi.advanceTimersByTime(1);
  expect(designSystemsRevision.value).toBe(before + 1);
});
