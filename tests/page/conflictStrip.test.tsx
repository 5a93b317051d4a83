/*
 * Tests the strip with which the host app tells of conflicts and kept copies, with the app's own
 * modules and the content page in one window. Nothing links the two here: a test waits for an
 * event of the page and hands it to `pageListeners` itself. The tests share their state and depend
 * on their order, since the open note and the list of copies carry over from one to the next.
 */
import { render } from 'preact';
import { beforeAll, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { ConflictStrip } from '../../host/app/ConflictStrip';
import { contentPage } from '../../host/app/contentPage';
import { openFile, openVisit, startRouting } from '../../host/app/currentRoute';
import { conflictCopies, ownCopy } from '../../host/app/ownCopies';
import { pageListeners } from '../../host/app/pageListeners';
import { dirtyPath } from '../../host/app/saving';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { startPage, textbox, typeAtStart } from '../support/testPage';

beforeAll(() => {
  startPage();
  contentPage.value = Reflect.get(window, 'orvuContent');
  startRouting();
  render(<ConflictStrip />, document.body.appendChild(document.createElement('div')));
});

test('of two versions of a note, the own one can be kept', async () => {
  host.files.write('Tea.md', 'Green');
  openVisit({ target: 'Tea.md', kind: 'note' });
  await expect.element(textbox()).toHaveTextContent('Green');
  // Asked for before typing, so the event can't be missed. The own text is `Very Green` when
  // `Black` is written under it, which makes the conflict.
  const found = host.events.next('conflict');
  await typeAtStart('Very ');
  host.files.write('Tea.md', 'Black');
  pageListeners.conflict((await found) as { path: string; sidecar: string });

  const saved = host.events.next('saved');
  await page.getByRole('button', { name: 'Keep mine' }).click();
  pageListeners.saved((await saved) as { path: string; hash: string });
  expect(host.files.read('Tea.md')).toBe('Very Green');
  await expect.element(page.getByText('Changed elsewhere')).not.toBeInTheDocument();
  // Still the one from above: keeping the own text must not be taken for another change from
  // elsewhere.
  expect(host.events.all.filter(({ name }) => name === 'conflict')).toHaveLength(1);
});

test('of another note it is only told where its other version is', () => {
  pageListeners.conflict({ path: 'Coffee.md', sidecar: 'Coffee.conflict.md' });
  expect(currentToast.value?.text).toContain('Coffee.conflict.md');
  expect(page.getByText('Keep mine').query()).toBeNull();
});

// Tea.md is still open from the first test, so its message makes no toast. Coffee.md isn't open
// and gets one, shortened to what matters: the reasons in brackets and the word about the sidecar
// are left out.
test('what is wrong with a text is told over it while it is open, else in passing', () => {
  const failed = 'could not be saved (full) and no sidecar could be written (full); its text is still in the open tab';
  dismissToast();
  pageListeners.error({ message: `Tea.md ${failed}` });
  expect(currentToast.value).toBeNull();
  pageListeners.error({ message: `Coffee.md ${failed}` });
  expect(currentToast.value?.text).toBe('Coffee.md could not be saved; its text is still in the open tab');
  pageListeners.saved({ path: 'Coffee.md', hash: 'any' });
  expect(currentToast.value).toBeNull();
  // Takes back the message about Tea.md too, which would otherwise still stand when the next test
  // looks at the strip.
  pageListeners.saved({ path: 'Tea.md', hash: 'any' });
});

test('above a note whose own text lies in a copy, the newest such copy can be opened', async () => {
  const copy = (name: string, rest: string) => `${name}.conflict-20260131-${rest}.md`;
  const newest = copy('Tea', '080000 Your version 2');
  host.files.write(newest, 'Very Green');
  // Only the first two are own versions of Tea.md, and 08:00 is later than 07:00. The other three
  // are all from 09:00 and would win by time alone, but one has the other version and two belong
  // to notes with a similar name or in a folder.
  conflictCopies.value = [
    copy('Tea', '070000 Your version'),
    newest,
    copy('Tea', '090000 Other version'),
    copy('Tea time', '090000 Your version'),
    copy('Tins/Tea', '090000 Your version'),
  ];
  await page.getByRole('button', { name: 'Open', exact: true }).click();
  await expect.poll(() => openFile.value).toBe(newest);
  await expect.element(page.getByText('Your text is kept in a copy')).not.toBeInTheDocument();
});

test('a note that was left unsaved is not marked so when it opens anew', async () => {
  // The copy is open at this point, not Tea.md. The mark has to be gone once the note opens again,
  // as its text is then read from the file.
  pageListeners.dirty({ path: 'Tea.md', dirty: true });
  openVisit({ target: 'Tea.md', kind: 'note' });
  await expect.poll(() => openFile.value).toBe('Tea.md');
  expect(dirtyPath.value).toBeNull();
});

test('a copy is not told of while the page does so itself, nor once the file has the text', async () => {
  const strip = page.getByText('Your text is kept in a copy');
  await expect.element(strip).toBeInTheDocument();
  // The copy from 07:00, the older of the two own ones that the list still has from the test
  // before last.
  const older = conflictCopies.value.slice(0, 1);
  pageListeners.error({ message: 'Tea.md could not be saved; your version is in a copy' });
  await expect.element(strip).not.toBeInTheDocument();
  pageListeners.saved({ path: 'Tea.md', hash: 'any' });
  // What an earlier conflict has left is still news.
  await expect.element(strip).toBeInTheDocument();
  // After the save the 08:00 copy is no longer news, and the strip falls back to the one from
  // 07:00.
  expect(ownCopy.value).toBe(older[0]);
});
