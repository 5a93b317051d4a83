/*
 * Drives the dialogs in a browser with real keys and presses. A single `DialogHost` serves all the
 * tests and shares its signals with them: a test asks a question, waits until the dialog is ready,
 * acts, and looks at what the promise gave. Tests of `Modal` alone render into `surface`, apart
 * from the host. The style sheets are loaded because some tests depend on what is visible and
 * where it lies.
 */
import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import { render } from 'preact';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { rememberFocus } from '../focus';
import { DialogHost } from './DialogHost';
import { chooseOne, closeDialog, confirm, dialogOpen, prompt } from './dialogState';
import { Modal } from './Modal';

const surface = document.body.appendChild(document.createElement('div'));
const hosts = document.body.appendChild(document.createElement('div'));
render(<DialogHost />, hosts);

afterEach(() => {
  // `closeDialog` closes one question at a time, and one of each kind can be open. Any left over
  // would be on the screen in the next test.
  while (dialogOpen.value) closeDialog();
});

const deletion = { title: 'Delete?', body: 'It goes to the trash.', confirmLabel: 'Delete', destructive: true };
const renaming = { title: 'Rename', label: 'Name', value: 'Soil notes', confirmLabel: 'Rename' };
const scrim = () => hosts.querySelector<HTMLElement>('.orvu-scrim')?.click();
/**
 * Gives a function, so that a table row can name an action that runs only once the question is
 * shown.
 */
const press = (name: string) => () => page.getByRole('button', { name, exact: true }).click();
const type = (keys: string) => () => userEvent.keyboard(keys);

test.each([
  ['its button', deletion, press('Delete'), true],
  ['Cancel', deletion, press('Cancel'), false],
  ['Enter at once, when that would destroy something', deletion, type('{Enter}'), false],
  ['Enter at once, when it would not', { ...deletion, destructive: false }, type('{Enter}'), true],
  ['Escape', deletion, type('{Escape}'), false],
  ['the scrim', deletion, scrim, false],
  ['whoever closes the overlays', deletion, closeDialog, false],
  ['a newer question', deletion, () => void confirm(deletion), false],
])('a yes-or-no question is answered by %s', async (_, request, act, expected) => {
  const answer = confirm(request);
  await expect.element(page.getByRole('alertdialog', { name: 'Delete?' })).toBeVisible();
  // The focus is set in an effect after drawing; an Enter sent earlier would miss the button.
  await expect.poll(() => document.activeElement?.tagName).toBe('BUTTON');
  // In the last row this asks again, which answers the first question with false. The second stays
  // open until `afterEach`.
  await act();
  expect(await answer).toBe(expected);
});

test.each([
  ['Enter, without the blanks around it', type('  Beds {Enter}'), 'Beds'],
  ['its button, as it was', press('Rename'), 'Soil notes'],
  ['Escape', type('x{Escape}'), null],
  ['Cancel', press('Cancel'), null],
  ['the close button', press('Close'), null],
  ['the scrim', scrim, null],
  ['a newer question', () => void prompt(renaming), null],
])('a question for a text is answered by %s', async (_, act, expected) => {
  const answer = prompt(renaming);
  // Selected text shows that the delayed focus has happened. Keys typed now replace "Soil notes",
  // so "  Beds " comes back as "Beds".
  await expect.poll(() => getSelection()?.toString()).toBe('Soil notes');
  await act();
  expect(await answer).toBe(expected);
});

test('a name stays where it can be changed when nobody can tell whether it is free', async () => {
  // Failing is one way to refuse. The dialog shows the message without its "ORVU_ERROR: ".
  const refuse = () => {
    throw new Error('ORVU_ERROR: the host is away');
  };
  void prompt({ ...renaming, refuse });
  await press('Rename')();
  await expect.element(page.getByText('the host is away', { exact: true })).toBeVisible();
  expect(dialogOpen.value).toBe(true);
});

test.each([
  ['letters of its name and Enter', type('jose sp{Enter}'), 'b'],
  ['a press on it', press('Garden/José/Spring'), 'b'],
  ['Escape', type('{Escape}'), null],
  ['whoever closes the overlays', closeDialog, null],
])('one of many things is chosen by %s', async (_, act, expected) => {
  // The values are "a", "b" and "c" by position. Only the second label holds both "jose" and "sp",
  // so Enter picks "b".
  const choices = ['Garden', 'Garden/José/Spring', 'Spring'].map((label, index) => {
    return { value: 'abc'.charAt(index), label, icon: 'folder' };
  });
  const answer = chooseOne({ title: 'Move', searchLabel: 'Search folders', choices });
  await expect.element(page.getByPlaceholder('Search folders')).toHaveFocus();
  await act();
  expect(await answer).toBe(expected);
});

test('blanks alone are no text', async () => {
  const answered = vi.fn();
  void prompt(renaming).then(answered);
  // Trimmed, this is empty: Enter is ignored and the button is disabled.
  await page.getByRole('textbox').fill('   ');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Rename' })).toBeDisabled();
  expect(answered).not.toHaveBeenCalled();
});

test.each([
  ['while it composes', { isComposing: true }],
  ['in WebKit, which tells of it afterwards', { keyCode: 229 }],
])('Enter that only picks a spelling answers nothing, %s', async (_, mark) => {
  const answered = vi.fn();
  void prompt(renaming).then(answered);
  const field = await vi.waitUntil(() => hosts.querySelector('input'));
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, ...mark }));
  // An answer would resolve the promise during the dispatch, so one microtask later `answered`
  // would have been called.
  await Promise.resolve();
  expect(answered).not.toHaveBeenCalled();
});

test('of two open questions the one for a text closes first', async () => {
  const answers: unknown[] = [];
  void confirm(deletion).then((answer) => answers.push(answer));
  void prompt(renaming).then((answer) => answers.push(answer));
  // The text question was asked last but closes first because `closeDialog` looks at that slot
  // first; the second call then reaches the yes-or-no question.
  closeDialog();
  await expect.poll(() => answers).toEqual([null]);
  closeDialog();
  await expect.poll(() => answers).toEqual([null, false]);
});

test('a dialog keeps the Tab key and gives the focus back', async () => {
  const field = document.body.appendChild(document.createElement('input'));
  // `Modal` remembers the focused element when it first renders, so the field must have the focus
  // before that.
  field.focus();
  const foot = (
    <>
      <button type="button">Done</button>
      <button type="button" disabled>
        Off
      </button>
      <button type="button" hidden>
        Gone
      </button>
    </>
  );
  render(
    <Modal title="Beds" onClose={() => render(null, surface)} foot={foot}>
      <a href="#soil">Soil notes</a>
    </Modal>,
    surface,
  );
  // The close button is known by its label, the others by their text.
  const focused = () => document.activeElement?.ariaLabel ?? document.activeElement?.textContent;
  const visited = [focused()];
  // Shift+Tab from the title wraps round to "Done", the last button that can take the focus; Tab
  // from there wraps to "Close". The disabled and hidden buttons are passed over.
  for (const keys of ['{Shift>}{Tab}{/Shift}', '{Tab}', '{Tab}', '{Tab}', '{Tab}']) {
    await userEvent.keyboard(keys);
    visited.push(focused());
  }
  expect(visited).toEqual(['Beds', 'Done', 'Close', 'Soil notes', 'Done', 'Close']);
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(field);
});

test('a dialog gives the focus to the next row when the one that opened it has gone', async () => {
  const list = document.body.appendChild(document.createElement('ul'));
  onTestFinished(() => list.remove());
  list.innerHTML = '<li><button>One</button><li><button>Two</button><li><button>Three</button>';
  list.querySelectorAll('button')[1]?.focus();
  // Has to come before the removal, while the button still has its place in the list.
  const giveBack = rememberFocus(document.activeElement);
  list.children[1]?.remove();
  giveBack();
  expect(document.activeElement?.textContent).toBe('Three');
});

// Nothing here carries `data-orvu-focus`, so the dialog element itself takes the focus and its key
// handler hears Escape.
test('a dialog with a head of its own and nothing to focus hears Escape, too', async () => {
  const onClose = vi.fn();
  render(
    <Modal title="Beds" head="Beds" onClose={onClose}>
      Soil notes
    </Modal>,
    surface,
  );
  await userEvent.keyboard('{Escape}');
  // `onClose` is a mock that takes nothing away, so the dialog is removed by hand.
  render(null, surface);
  expect(onClose).toHaveBeenCalledOnce();
});

test('dialogs stay above a keyboard that covers the window', async () => {
  const view = window.visualViewport;
  if (!view) throw new Error('No visual viewport');
  vi.spyOn(view, 'height', 'get').mockReturnValue(400);
  // The inset is computed only on this event, so the faked height needs it to take effect.
  view.dispatchEvent(new Event('resize'));
  void prompt(renaming);
  const button = page.getByRole('button', { name: 'Rename' });
  await expect.element(button).toBeVisible();
  expect(button.element().getBoundingClientRect().bottom).toBeLessThan(400);
  vi.restoreAllMocks();
  // Sent after the real height is back, so that the inset is computed anew and doesn't stay for
  // later tests.
  view.dispatchEvent(new Event('resize'));
});
