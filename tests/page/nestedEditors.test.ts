/*
 * Mounts three note editors at once, one open, one embedded and one standing alone, and checks
 * which of them can be written in by others and that a single flush saves them. Both tests start
 * from openThree and rely on the order of the views it returns: Day.md, Tea.md, Milk.md.
 */
import { EditorView } from '@codemirror/view';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { host } from '../support/pageHost';
import { mountNoteEditor } from '../../src/editor/noteEditor/mountNoteEditor';
import { coeditCompartment } from '../../src/live/coedit/coeditCompartment';
import { orvuContent } from '../../src/shell/orvuContent';
import { patchPreferences } from '../../src/state/settings/preferences';
import { openText, startPage } from '../support/testPage';

beforeAll(() => {
  startPage();
});

/** The editors of the open note, of a note embedded in it, and of a third as a peek or a task mounts it. */
async function openThree(): Promise<EditorView[]> {
  host.files.write('Tea.md', 'Green');
  host.files.write('Milk.md', 'White');
  host.files.write('Day.md', 'Today:\n\n![[Tea]]\n\nend');
  patchPreferences({ embedEditing: true });
  await openText('Day.md');
  const peek = document.body.appendChild(document.createElement('div'));
  const dispose = mountNoteEditor(peek, 'Milk.md', true, () => {});
  // Registered before the wait below, so the extra editor is removed even if the three never
  // appear. This works only while a test is running.
  onTestFinished(() => {
    dispose?.();
    peek.remove();
  });
  const editors = () => [...document.querySelectorAll<HTMLElement>('.cm-editor')];
  await expect.poll(editors).toHaveLength(3);
  // The page is searched in document order: the open note, then the embed inside it, then the
  // element added to the end of the body.
  return editors().flatMap((editor) => EditorView.findFromDOM(editor) ?? []);
}

test('others can write in every editor of a note, but for an embedded one', async () => {
  const views = await openThree();
  expect(views.map(({ state }) => coeditCompartment.get(state) !== undefined)).toEqual([true, false, true]);
});

test('flush writes them all, and tells of the open note', async () => {
  const [, ...others] = await openThree();
  for (const view of others) view.dispatch({ changes: { from: 0, insert: 'Very ' }, userEvent: 'input' });
  // Day.md itself was not changed, so the status is "clean" although two other files are written.
  // They are read right after the call, so flush must have written them before it returns.
  expect(JSON.parse(orvuContent.flush())).toEqual({ status: 'clean' });
  expect([host.files.read('Tea.md'), host.files.read('Milk.md')]).toEqual(['Very Green', 'Very White']);
});
