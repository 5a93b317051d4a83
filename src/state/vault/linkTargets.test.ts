/*
 * Loads one small vault into the test host, then checks which file a link leads to and which text
 * leads back to a file. `resolveLinkTarget` looks beside the note first for relative links and
 * names with "#", then asks the host, then falls back to the folders. Two tests replace the host's
 * `resolveTarget` answer to separate its part from the rest.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { loadVault } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { linkOfAddress, linkTargetPath } from '../../shared/text/linkText';
import { linkTextTo, resolveLinkTarget } from './linkTargets';
import { invalidateSchema } from './revisions';

/**
 * `Projects/Plan.md` exists both at the root and under `Archive`, so counting from the wrong
 * folder gives the wrong file instead of null.
 */
const files = [
  'Archive/Index.md',
  'Archive/Notes.md',
  'Archive/Projects/Plan.md',
  'Archive/Rust #1 (language).md',
  'C# course/Plan.md',
  'C# course/Types.md',
  'Old/Notes.md',
  'Projects/Plan.md',
  'Maçã.md'.normalize('NFD'),
];

beforeAll(async () => {
  for (const path of files) host.files.write(path, '');
  setVaultSettings(host.initOptions());
  await loadVault();
});

beforeEach(host.reset);

test.each([
  ['the host has the say', 'Projects/Plan', 'Projects/Plan.md'],
  ['for a place in a file, too', '[[Projects/Plan#Goals|goals]]', 'Projects/Plan.md'],
  ['for an address that is no path from here', linkOfAddress('Old/Notes.md'), 'Old/Notes.md'],
  [
    'an address counts from the folder of its note',
    linkOfAddress('Projects/Plan.md#Goals'),
    'Archive/Projects/Plan.md',
  ],
  ['and so does "./"', './Projects/Plan', 'Archive/Projects/Plan.md'],
  ['"../" leads up', '../Projects/Plan', 'Projects/Plan.md'],
  ['"/" leads to the root', '/Projects/Plan', 'Projects/Plan.md'],
  ['a "#" may be part of a name', linkOfAddress('Rust%20%231%20(language).md#a'), 'Archive/Rust #1 (language).md'],
  ['and of a folder', linkOfAddress('../C%23%20course/Plan.md'), 'C# course/Plan.md'],
  ['also as it is', '[[C# course/Plan]]', 'C# course/Plan.md'],
  ['accents have two spellings', 'Maçã', 'Maçã.md'.normalize('NFD')],
  ['nothing is there', 'Projects/Gone', null],
])('%s: "%s"', (_, link, path) => {
  expect(resolveLinkTarget(link, 'Archive/Index.md')).toBe(path);
});

test('where the host knows nothing, a link leads to the file beside its note', () => {
  host.answer('resolveTarget', () => null);
  expect(resolveLinkTarget('notes', 'Archive/Index.md')).toBe('Archive/Notes.md');
  expect(resolveLinkTarget('Old/Notes', 'Archive/Index.md')).toBe('Old/Notes.md');
});

test('a link that is written leads to its file, whatever the host makes of names', () => {
  const from = 'Archive/Index.md';
  const led = files.map((path) => resolveLinkTarget(linkTextTo(path, from) ?? '', from));
  // No link can hold its name.
  expect(led).toEqual(files.map((path) => (path.includes('Rust') ? null : path)));
  // The "#" rules out each text that includes the folder, so the first usable one is the bare
  // name.
  expect(linkTextTo('C# course/Types.md', from)).toBe('Types');
  host.answer('resolveTarget', () => 'Archive/Projects/Plan.md');
  // Answers are cached for each link, so those from the lines above have to be dropped before the
  // new host answer can count.
  invalidateSchema();
  // `Plan`, `Projects/Plan` and `Projects/Plan.md` now all get the host's wrong file. The leading
  // "/" makes the link relative, which is settled before the host is asked.
  expect(linkTextTo('Projects/Plan.md', from, 'Plan')).toBe('/Projects/Plan');
});

test.each([
  [linkOfAddress('plan%20b.md'), 'Archive/plan b.md'],
  ['../plan', 'plan.md'],
  ['plan', 'plan.md'],
])('a missing note that "%s" names would be made at "%s"', (link, path) => {
  expect(linkTargetPath(link, 'Archive/Index.md')).toBe(path);
});
