import '../../design/tokens.css';
import '../../design/sheets/content.css';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../../../tests/support/pageHost';
import { loadVault } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { deliverWatchEvents } from '../../bridge/vaultStore';
import { patchPreferences } from '../../state/settings/preferences';
import { startRenderedNotes } from '../../state/vault/renderedNotes';
import { openText } from '../autosave/openText';
import { editableCompartment } from '../setup/compartments';
import { createEditor, editableExtensions } from '../setup/createEditor';
import { embedEditorMounter } from './embedEditor';
import { noteExtensions } from './noteExtensions';

beforeAll(async () => {
  setVaultSettings(host.initOptions());
  host.onPush('applyWatchEvents', (events) => deliverWatchEvents(JSON.stringify(events)));
  startRenderedNotes();
  await loadVault();
});

/** Opens a note that has another one in it, and answers the text box of that one. */
function open(path: string) {
  const opened = openText(path);
  const { view, destroy } = createEditor({
    doc: opened.text,
    editable: true,
    parent: document.body,
    extensions: noteExtensions({ path, opened }, embedEditorMounter({ onConflict() {} })),
  });
  onTestFinished(destroy);
  return { view, inner: page.getByRole('textbox').nth(1) };
}

test('an embedded note is written on in its place, and keeps its editor when the vault changes', async () => {
  host.files.write('Tea.md', 'Green\n\n![[Milk]]');
  host.files.write('Milk.md', 'White');
  host.files.write('Day.md', 'Today:\n\n![[Tea]]\n\nend');
  patchPreferences({ embedEditing: true });
  const { view, inner } = open('Day.md');
  await expect.element(inner).toHaveTextContent(/^Green/);
  const element = inner.element();
  const written = host.written('Tea.md');
  await userEvent.click(inner.getByText('Green'));
  await userEvent.keyboard('{Home}Very ');
  expect(await written).toMatch(/^Very Green/);
  host.files.write('Milk.md', 'Oats');
  await expect.element(page.getByText('Oats')).toBeVisible();
  await userEvent.keyboard('much ');
  expect([inner.element(), view.state.doc.toString()]).toEqual([element, 'Today:\n\n![[Tea]]\n\nend']);
  await expect.poll(() => host.files.read('Tea.md')).toMatch(/^Very much Green/);

  view.dispatch({ effects: editableCompartment.reconfigure(editableExtensions(false)) });
  await expect.element(inner).not.toBeInTheDocument();
  await expect.element(page.getByText('Very much Green')).toBeVisible();
});

test('a section of a note follows what is written in the editor of all of it', async () => {
  host.files.write('Tea.md', '---\nkind: leaf\n---\nGreen ^colour');
  host.files.write('Day.md', 'Today:\n\n![[Tea]]\n\n![[Tea#^colour]]\n\nend');
  patchPreferences({ embedEditing: true });
  const { inner } = open('Day.md');
  await expect.element(inner).toHaveTextContent(/^Green/);
  // No press places the caret, as when the keyboard leads here.
  inner.element().focus();
  await userEvent.keyboard('Very ');
  await expect.poll(() => host.files.read('Tea.md')).toBe('---\nkind: leaf\n---\nVery Green ^colour');
  await expect.poll(() => document.querySelector('[data-target="Tea#^colour"]')?.textContent).toContain('Very Green');
});

test('a link opens from a note that an embedded editor shows', async () => {
  host.files.write('Cow.md', '');
  host.files.write('Milk.md', 'From the [[Cow]]');
  host.files.write('Tea.md', 'Green\n\n![[Milk]]');
  host.files.write('Day.md', 'Today:\n\n![[Tea]]\n\nend');
  patchPreferences({ embedEditing: true });
  open('Day.md');
  await userEvent.click(page.getByText('Cow'));
  expect(host.events.all).toContainEqual({ name: 'navigate', payload: { target: 'Cow.md', kind: 'note' } });
});

test('embedded notes are only read unless the user wants to write on them', async () => {
  host.files.write('Tea.md', 'Green');
  host.files.write('Day.md', 'Today:\n\n![[Tea]]\n\nend');
  patchPreferences({ embedEditing: false });
  const { inner } = open('Day.md');
  await expect.element(page.getByText('Green')).toBeVisible();
  expect(inner.query()).toBeNull();
});
