/*
 * Checks that what is kept about links, tags, note types, rendered notes and texts fetched ahead
 * is used again until a change makes it stale. Apart from the refused link, a test writes through
 * `host.files`, waits with `expect.poll` until the change has arrived, and then reads the answer
 * or counts the host's calls. The tests share one host and one vault, so files and calls of
 * earlier tests are still there in later ones.
 */
import { beforeAll, expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { loadVault, vaultRevision } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { deliverWatchEvents } from '../../bridge/vaultStore';
import { filePathSet } from '../../bridge/vaultTree';
import { artifactPaths, artifactRevisions, startArtifactRevisions } from './artifactRevisions';
import { resolveLinkTarget } from './linkTargets';
import { noteTypeIndex } from './noteTypes';
import { Prefetcher } from './Prefetcher';
import { followProperties } from './propertiesRevision';
import { renderedNoteHtml, startRenderedNotes } from './renderedNotes';
import { invalidateSchema } from './revisions';
import { tagNames } from './tagNames';

beforeAll(async () => {
  setVaultSettings(host.initOptions());
  // This is how a write to `host.files` reaches the caches: `deliverWatchEvents` takes JSON text,
  // so the pushed events are turned into text first.
  host.onPush('applyWatchEvents', (events) => deliverWatchEvents(JSON.stringify(events)));
  startRenderedNotes();
  startArtifactRevisions();
  await loadVault();
});

/**
 * Counts from the start of the run, as nothing here empties `host.calls`. A test that isn't the
 * first to use a method has to compare with the count it found.
 */
const callsOf = (method: string) => host.calls.filter((call) => call.method === method).length;

test('a link is looked up once, and again after any change of the vault or its schema', async () => {
  // The first two links both come down to "Tea", so the second is answered from what was kept,
  // even though that was null. The third names no note and doesn't ask, which leaves one call for
  // three lookups.
  expect(resolveLinkTarget('[[Tea]]')).toBeNull();
  expect(resolveLinkTarget(' Tea#Green | my tea')).toBeNull();
  expect(resolveLinkTarget('[[#Green]]')).toBeNull();
  expect(callsOf('resolveTarget')).toBe(1);
  host.files.write('Drinks/Tea.md', '#hot');
  await expect.poll(() => resolveLinkTarget('[[Tea]]')).toBe('Drinks/Tea.md');
  expect(tagNames()).toEqual(['hot']);
  host.files.write('Drinks/Tea.md', '#cold');
  await expect.poll(tagNames).toEqual(['cold']);
  const asked = callsOf('resolveTarget');
  expect(resolveLinkTarget('[[Tea]]')).toBe('Drinks/Tea.md');
  invalidateSchema();
  resolveLinkTarget('[[Tea]]');
  // One call is for the lookup after `#cold` was written, although the path came out the same, and
  // one for the lookup after `invalidateSchema()`.
  expect(callsOf('resolveTarget')).toBe(asked + 2);
});

test('other words in an open note leave links and tags as they are known, other properties do not', async () => {
  host.files.write('Soup.md', '---\naliases: [broth]\n---\nLeek');
  await expect.poll(() => filePathSet.value.has('Soup.md')).toBe(true);
  followProperties('Soup.md');
  // Looked up before counting, so that the answer is already kept; otherwise the first write below
  // would give 1 instead of 0.
  resolveLinkTarget('broth');
  const asked = callsOf('resolveTarget');
  // Gives the running total since `asked`, not the calls of this write alone. It waits for
  // `vaultRevision` to rise, because a lookup before that would still get the old answer and prove
  // nothing.
  const write = async (text: string) => {
    const before = vaultRevision.peek();
    host.files.write('Soup.md', text);
    await expect.poll(() => vaultRevision.peek()).toBeGreaterThan(before);
    resolveLinkTarget('broth');
    return callsOf('resolveTarget') - asked;
  };
  // More words add no call. The alias going from broth to stew adds the first, going back adds the
  // second, and the new tag in the text adds the third, though the properties stay as they were.
  expect(await write('---\naliases: [broth]\n---\nLeek and more')).toBe(0);
  expect(await write('---\naliases: [stew]\n---\nLeek and more')).toBe(1);
  expect(await write('---\naliases: [broth]\n---\nLeek and more')).toBe(2);
  expect(await write('---\naliases: [broth]\n---\nLeek #winter')).toBe(3);
});

test('a note that gets another type is found in the index of types, whoever wrote it', async () => {
  const typeOf = (path: string) => noteTypeIndex.value.get(path);
  host.files.write('Talk.md', 'words');
  await expect.poll(() => filePathSet.value.has('Talk.md')).toBe(true);
  expect(typeOf('Talk.md')).toBeUndefined();
  host.files.write('Talk.md', '---\ntype: meeting\n---\nwords');
  await expect.poll(() => typeOf('Talk.md')).toBe('meeting');
  const asked = callsOf('typeIndex');
  const before = vaultRevision.peek();
  host.files.write('Talk.md', '---\ntype: meeting\n---\nmore words');
  await expect.poll(() => vaultRevision.peek()).toBeGreaterThan(before);
  // Other words under the same type neither change the entry nor make the index be read from the
  // host again.
  expect([typeOf('Talk.md'), callsOf('typeIndex')]).toEqual(['meeting', asked]);
  host.files.write('Talk.md', 'words');
  await expect.poll(() => typeOf('Talk.md')).toBeUndefined();
});

test('a link that the host refuses to look for leads nowhere', () => {
  // The host's error must not reach the caller: it becomes null, the same answer as for a link
  // without a target.
  host.fail('resolveTarget', 'ORVU_ERROR: path leaves the vault');
  expect(resolveLinkTarget('[[../../etc/passwd]]')).toBeNull();
});

test('an edited note is rendered again, the others are kept', async () => {
  host.files.write('A.md', 'a');
  host.files.write('B.md', 'b');
  // The file is read at each call, so the HTML shows which text was rendered. The `article` around
  // it is what `renderedNoteHtml` takes off.
  host.answer('render', (path: string) => `<article class="orvu-note"><p>${host.files.read(path)}</p></article>`);
  // New files empty the whole cache, so both have to be known before the first rendering, or the
  // count at the end would be higher.
  await expect.poll(() => filePathSet.value.has('B.md')).toBe(true);
  expect([renderedNoteHtml('A.md'), renderedNoteHtml('B.md')]).toEqual(['<p>a</p>', '<p>b</p>']);
  host.files.write('A.md', 'new');
  await expect.poll(() => renderedNoteHtml('A.md')).toBe('<p>new</p>');
  expect(renderedNoteHtml('B.md')).toBe('<p>b</p>');
  // One rendering each for A and B, and one more for A after its edit.
  expect(callsOf('render')).toBe(3);
});

test('what was fetched ahead serves the next who needs it, but not after a change', async () => {
  host.files.write('Early.md', 'one');
  await expect.poll(() => filePathSet.value.has('Early.md')).toBe(true);
  const asked: string[] = [];
  const texts = new Prefetcher((path: string) => {
    asked.push(path);
    return host.files.read(path);
  });
  // The items are evaluated from left to right, so the length is read after both calls: 1 means
  // that `fetch` took what `prefetch` had brought.
  expect([texts.prefetch('Early.md'), texts.fetch('Early.md'), asked.length]).toEqual(['one', 'one', 1]);
  // A text fetched ahead serves once; the second `fetch` asks again.
  expect([texts.fetch('Early.md'), asked.length]).toEqual(['one', 2]);

  // Holds "one" ahead once more, so that the write below has something to make stale.
  texts.prefetch('Early.md');
  const before = vaultRevision.peek();
  host.files.write('Early.md', 'two');
  await expect.poll(() => vaultRevision.peek()).toBeGreaterThan(before);
  expect(texts.fetch('Early.md')).toBe('two');
});

test('views that are built from a file hear of its changes', async () => {
  artifactPaths.set('map', new Set(['places.json']));
  artifactPaths.set('chart', new Set(['numbers.json']));
  host.files.write('places.json', '[]');
  // Only "map" lists `places.json`, so it alone gets an entry; "chart" is absent rather than 0.
  await expect.poll(() => [...artifactRevisions.value]).toEqual([['map', 1]]);
});
