/*
 * Drives the text editor of the page in a browser and compares what is on screen with what the
 * host's files hold. The page is started once for all tests, and the host is reset before each of
 * them, so a test writes its own files, opens them and types. The host stands for the outside
 * world: a write through it while typed text is still unsaved is what makes a conflict.
 */
import { render } from 'preact';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { CodeView } from '../../src/components/code/CodeView';
import { orvuContent } from '../../src/shell/orvuContent';
import { requirePageElement } from '../../src/shell/pageElement';
import { activeLeaf, setLeafTarget } from '../../src/state/leaves';
import { openText, startPage, textbox, typeAtStart } from '../support/testPage';
import { withoutPause } from '../support/withoutPause';

beforeAll(startPage);
beforeEach(() => host.reset());

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

test.each([
  ['app.json', 'code', 'JSON'],
  ['notes.log', 'code', 'LOG'],
  ['Open tasks.table', 'base', 'TABLE'],
])('%s opens as text and is saved', async (path, surface, language) => {
  host.files.write(path, '{}');
  await openText(path, surface);
  await expect.element(page.getByText(language, { exact: true })).toBeVisible();
  // The promise is taken before anything is typed, so that the write can't happen before somebody
  // listens for it. It is awaited only after the unsaved mark has been seen.
  const written = host.written(path);
  await withoutPause(async () => {
    await typeAtStart('// ');
    await expect.element(page.getByRole('status', { name: 'Unsaved changes' })).toBeVisible();
  });
  expect(await written).toBe('// {}');
  await expect.element(page.getByRole('status', { name: 'Unsaved changes' })).not.toBeInTheDocument();
});

async function openWithConflict(path: string): Promise<void> {
  host.files.write(path, '{}');
  await openText(path, 'code');
  await typeAtStart('1');
  // The typed `1` isn't saved yet, so the own text is `1{}` while the file now says `[]`. Neither
  // contains the other, and the strip has to appear.
  host.files.write(path, '[]');
  await expect.element(page.getByText('Saved elsewhere while you were editing')).toBeVisible();
}

test('of two versions one is in the file and one in a copy, until the user decides', async () => {
  await openWithConflict('a.json');
  const navigated = host.events.next('navigate');
  const copy = page.getByRole('button', { name: /^a\.conflict-/ });
  // The button is labelled with the path of the copy, so its text can be used to read the file.
  // The copy has the other version, `[]`.
  expect(host.files.read(copy.element().textContent ?? '')).toBe('[]');
  await copy.click();
  expect(await navigated).toMatchObject({ target: expect.stringMatching(/^a\.conflict-.*json$/), kind: 'note' });

  await openWithConflict('b.json');
  await press('Keep mine');
  expect(host.files.read('b.json')).toBe('1{}');
  await expect.element(page.getByText('Saved elsewhere while you were editing')).not.toBeInTheDocument();
  await expect.element(textbox()).toHaveFocus();
});

test('a version that can be kept nowhere is not written over', async () => {
  host.fail('conflictSidecar', 'The disk is full', 9);
  await openWithConflict('c.json');
  await expect.element(page.getByText(/There is no copy of the other version yet.*The disk is full/)).toBeVisible();
  await press('Keep mine');
  // With no copy of `[]` anywhere, writing `1{}` would lose it, so the button must leave the file
  // as it is. Once the reset has lifted the failure, the same button goes through.
  expect(host.files.read('c.json')).toBe('[]');
  host.reset();
  await press('Keep mine');
  expect(host.files.read('c.json')).toBe('1{}');
  // The own text may have gone into a copy, too: it was in none while the disk was full.
  const copied = host.calls.filter(({ method }) => method === 'conflictSidecar').map(({ args }) => args[1]);
  expect(copied).toContain('[]');
});

test('an editor outlives its pane while its leaf is open, and is saved when the leaf shows another file', async () => {
  host.files.write('a.css', 'a {}');
  host.files.write('b.css', 'b {}');
  await openText('a.css', 'code');
  await typeAtStart('x');
  const surface = requirePageElement('surface');
  const leafId = activeLeaf.value?.id ?? '';
  render(null, surface);
  const show = (path: string) => render(<CodeView path={path} mountId={leafId} shown focusable={false} />, surface);
  show('a.css');
  // Undo turns `xa {}` back into `a {}`, which works only if the history has survived the
  // unmounting above.
  expect(orvuContent.command('undo')).toBe(true);
  await expect.element(textbox()).toHaveTextContent(/^a \{\}$/);

  await typeAtStart('y');
  setLeafTarget(leafId, 'b.css');
  show('b.css');
  // Read without waiting: `ya {}` must be in the file by the time `b.css` is shown in the same
  // leaf.
  expect(host.files.read('a.css')).toBe('ya {}');
  await expect.element(textbox()).toHaveTextContent(/^b \{\}$/);
});
