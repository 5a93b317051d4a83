/*
 * Checks where links, embeds, tags and commands lead. Rome and Turin hold files of the same names,
 * so a wrong lookup shows by the text or path of the other city. A click does not open a note by
 * itself: the page sends the host a navigate event, and the test then plays the host and opens the
 * target. The wait for an event is therefore set up before the click that causes it.
 */
import { beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree } from '../../src/bridge/vaultTree';
import { currentEditorView } from '../../src/editor/currentEditor';
import { currentToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { openPeek } from '../../src/state/peeks/peeks';
import { openText, startPage, textbox } from '../support/testPage';

beforeAll(() => {
  const files = {
    'Rome/diary.md': 'Seven hills',
    'Rome/parts/mood.md': 'Mild in Rome',
    'Turin/diary.md': '# Turin\n\n## Rain\n\nUmbrellas',
    'Turin/parts/mood.md': 'Cold in Turin',
    'Turin/plan.md':
      'Words\n\n[[diary]]\n\n[[Turin/diary#Rain|when it rained]]\n\n![[./parts/mood]]\n\n![[parts/mood]]\n',
  };
  // Written before the page starts, so that the vault is already filled when it is first read.
  for (const [path, text] of Object.entries(files)) host.files.write(path, text);
  startPage();
  refreshTree();
});

test('links and embeds lead where the host says, but "./" means the folder of their note', async () => {
  await openText('Turin/plan.md');
  // Of the two embeds in the plan, the one with "./" is taken from the plan's own folder, Turin,
  // and the one without it comes from Rome, as the host answers.
  await expect.element(page.getByText('Cold in Turin')).toBeVisible();
  await expect.element(page.getByText('Mild in Rome')).toBeVisible();
  const opened = host.events.next('navigate');
  await userEvent.click(page.getByText('diary', { exact: true }));
  // The plan lies next to Turin/diary.md, but the host's answer counts and not the nearest file.
  expect(await opened).toMatchObject({ target: 'Rome/diary.md' });
});

test('a link to a heading of another note leads there, also where the host mounts the note twice', async () => {
  await openText('Turin/plan.md');
  const opened = host.events.next('navigate');
  await userEvent.click(page.getByText('when it rained'));
  expect(await opened).toMatchObject({ target: 'Turin/diary.md' });
  // Only the path is handed over here, so the page itself must have kept the heading since the
  // click. Opening the note a second time must not put the caret back to the top.
  await openText('Turin/diary.md');
  const caretLine = () => {
    const state = currentEditorView()?.state;
    return state?.doc.lineAt(state.selection.main.head).text;
  };
  expect(caretLine()).toBe('## Rain');
  await openText('Turin/diary.md');
  expect(caretLine()).toBe('## Rain');
});

test('the "#" in the name of a folder begins no place in its notes', async () => {
  // Cut at the first "#", this link would mean a note "C" with a heading " course/Types". It must
  // be taken whole, and opening the note must bring up no notice about a missing place.
  host.files.write('C# course/Types.md', 'int');
  host.files.write('Codes.md', '[[C# course/Types]]');
  refreshTree();
  await openText('Codes.md');
  const link = page.getByText('C# course/Types');
  expect(link.element().closest('.orvu-link-unresolved')).toBeNull();
  const opened = host.events.next('navigate');
  await userEvent.click(link);
  expect(await opened).toMatchObject({ target: 'C# course/Types.md' });
  await openText('C# course/Types.md');
  expect(currentToast.peek()).toBeNull();
});

test('a tag asks the app for a search, unless somebody is writing', async () => {
  host.files.write('Tagged.md', 'Sown #garden/beds early');
  await openText('Tagged.md');
  const tag = page.getByText('garden/beds');
  const asked = host.events.next('navigate');
  await userEvent.click(tag);
  expect(await asked).toEqual({ target: 'tag:garden/beds', kind: 'search' });
  // Puts the focus into the text. The same click on the tag now only sets the caret, so the "!"
  // lands between the "#" and "early".
  await userEvent.click(page.getByText('early'));
  await userEvent.click(tag);
  await userEvent.keyboard('!');
  await expect.poll(() => host.files.read('Tagged.md')).toMatch(/#.*!.* early/);
});

test('a command acts on the text that is written in, and on none while another field has the focus', async () => {
  await openText('Turin/plan.md');
  await userEvent.click(textbox());
  // Goes to the very start of the note, so its first line "Words" becomes "Many Words", the mark
  // by which later checks see that it was left alone.
  await userEvent.keyboard('{Control>}{Home}{/Control}Many ');
  openPeek('note', 'Rome/diary.md', new DOMRect(20, 20, 10, 10));
  const peek = page.getByText('Seven hills');
  await userEvent.click(peek);
  await userEvent.keyboard('{Control>}{Home}{/Control}The ');
  await expect.element(page.getByText('The Seven hills')).toBeVisible();
  // The peek was written in last, so the undo belongs to it. The current editor view is still that
  // of the note below, whose first line must keep its "Many".
  expect(orvuContent.command('undo')).toBe(true);
  await expect.element(peek).toBeVisible();
  expect(currentEditorView()?.state.doc.line(1).text).toBe('Many Words');

  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  // With the focus in a foreign field neither command finds a text to act on. Both return false
  // rather than falling back on the note behind.
  expect([orvuContent.command('undo'), orvuContent.command('task')]).toEqual([false, false]);
  field.remove();
  expect(currentEditorView()?.state.doc.line(1).text).toBe('Many Words');
});
