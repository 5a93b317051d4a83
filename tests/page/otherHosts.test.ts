/*
 * Runs the app against hosts that behave differently from the usual one, and checks that files,
 * mails and screens come out right all the same. `letHost` switches on one or more oddities by
 * name, `given` lays out the files and refreshes the tree, and the outcome is read from the host's
 * files, its mail store or the events it was sent. The mailbox, page and vault are made ready
 * once, in that order, and the host is reset and the toast dismissed before each test.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { loadVault } from '../../src/bridge/vaultChanges';
import { refreshTree } from '../../src/bridge/vaultTree';
import { currentEditorView } from '../../src/editor/currentEditor';
import { dismissToast, takeToastAction } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { iconOf, setIcon } from '../../src/state/explorer/layoutEntries';
import { moveIntoFolder, renamePath, trashPath } from '../../src/state/files/moveFiles';
import { button, openThread } from '../support/mailScreen';
import { letHost, withoutLocalStorage } from '../support/otherHost';
import { askMailStore, giveMailbox } from '../support/testMailbox';
import { openText, startPage } from '../support/testPage';
import '../../src/design/sheets/app.css';

withoutLocalStorage();

const { read, write } = host.files;

/**
 * Mounts without waiting for the editor, unlike `openText`, for tests that care about the moment
 * of mounting.
 */
const mount = (path: string) => orvuContent.mount({ path, surface: 'markdown', editable: true });
const navigations = () =>
  host.events.all
    .filter(({ name }) => name === 'navigate')
    .map(({ payload }) => Reflect.get(Object(payload), 'target'));

function given(files: Record<string, string>): void {
  for (const [path, text] of Object.entries(files)) write(path, text);
  // The tree has to know the new files before a test moves or renames them.
  refreshTree();
}

beforeAll(async () => {
  await giveMailbox();
  startPage();
  await loadVault();
});

beforeEach(() => {
  host.reset();
  dismissToast();
});

test('a link leads where the host says, whatever lies beside its note', async () => {
  letHost('linksLeadFar');
  given({ 'Plots/Index.md': 'See [[Water]]', 'Plots/Water.md': 'near', 'Far/away/from/here/Water.md': 'far' });
  await openText('Plots/Index.md');
  await userEvent.click(page.getByText('Water', { exact: true }));
  // The near `Water.md` is the tempting answer, as it lies in the same folder. The app has to ask
  // the host and not work the path out itself.
  await expect.poll(navigations).toEqual(['Far/away/from/here/Water.md']);
});

test('nothing is moved, renamed or put back over another file', async () => {
  // Such a host would replace a target without complaint, and its answer about existence can't be
  // relied on for folders, so the app must find the clash itself.
  letHost('moveOverwrites', 'existsKnowsOnlyFiles');
  given({ 'Garden/Plan.md': 'old', 'Plan.md': 'new', 'Seeds.md': 'beans' });
  await moveIntoFolder('Plan.md', 'Garden');
  renamePath('Seeds.md', 'Plan.md');
  trashPath('Seeds.md');
  // Another file takes the name between the trashing and its undo, so the action in the toast has
  // no free place to put `beans` back.
  write('Seeds.md', 'peas');
  await takeToastAction();
  // Each of the three places still holds what lay there before the app tried to put something else
  // into it.
  expect(['Garden/Plan.md', 'Plan.md', 'Seeds.md'].map(read)).toEqual(['old', 'new', 'peas']);
});

test('a file gets another spelling of its name, but never that of another file', () => {
  given({ 'Beds/tulips.md': 'red', 'Beds/Peas.md': 'green', 'Beds/peas.md': 'sweet' });
  letHost('moveOverwrites');
  // Here case counts and `Peas.md` is a file of its own, so the rename would overwrite `green`.
  renamePath('Beds/peas.md', 'Peas.md');
  letHost('caseDoesNotCount');
  // Where case doesn't count, the new spelling seems to be taken already, though by the very file
  // that is to be renamed. That must not stop it, and the same goes for the folder below.
  renamePath('Beds/tulips.md', 'Tulips.md');
  renamePath('Beds', 'beds');
  const held = host.files.list('beds').map((name) => [name, read(`beds/${name}`)]);
  expect(Object.fromEntries(held)).toEqual({ 'Tulips.md': 'red', 'Peas.md': 'green', 'peas.md': 'sweet' });
});

test('a note that another program moves leaves the icon of its folder where it is', async () => {
  letHost('existsKnowsOnlyFiles');
  given({ 'Work/a.md': 'A text that nobody else has.', 'Work/b.md': '' });
  setIcon('Work', 'hammer');
  await openText('Work/a.md');
  // The same text at a new path, followed by the removal of the old one, is how a move by another
  // program looks from here. The text is unlike any other, so the note can be recognised by it.
  write('Done/a.md', read('Work/a.md'));
  host.files.remove('Work/a.md');
  await expect
    .poll(() => host.events.all)
    .toContainEqual({ name: 'navigate', payload: { target: 'Done/a.md', kind: 'note' } });
  // `b.md` still lies in `Work`, so the folder itself has not moved and its icon has no reason to
  // go along.
  expect([iconOf('Work'), iconOf('Done')]).toEqual(['hammer', undefined]);
});

test('"Undo" in a sheet spares a row that somebody has added', async () => {
  letHost('noHashOfSheetsAndBoards');
  given({ 'sheet.csv': 'a\n' });
  orvuContent.mount({ path: 'sheet.csv', surface: 'sheet', editable: true });
  await page.getByRole('gridcell', { name: 'a' }).click();
  await userEvent.keyboard('b{Enter}');
  await expect.poll(() => read('sheet.csv')).toBe('b\n');
  write('sheet.csv', 'new\nb\n');
  await expect.element(page.getByRole('gridcell', { name: 'new' })).toBeVisible();
  await userEvent.keyboard('{Control>}z{/Control}');
  // The edit was made in the first row, which is the second by now. Undo has to turn `b` back into
  // `a` there, and not put `a` over `new`.
  await expect.poll(() => read('sheet.csv')).toBe('new\na\n');
});

test('a mail is sent, however the store counts its revisions', async () => {
  letHost('revisionsJump', 'requestSendRaisesRevision');
  orvuContent.mount({ path: 'd_note', surface: 'mail-compose', editable: true });
  await page.getByLabelText('Message', { exact: true }).fill('Please!');
  await button('Send').click();
  await expect.poll(() => askMailStore('drafts', ['queued'], null)).toMatchObject([{ key: 'd_note' }]);
  // The text was typed right before sending, so it has to be stored before the draft is queued.
  expect(askMailStore('draft', 'd_note')?.bodyMd).toBe('Please!');
});

test('a mail that was opened by itself is archived by the time that its screen asks to be closed', async () => {
  await openThread('t_hut');
  const inbox = () => askMailStore('threads', 'inbox', null, null, 100).rows.map(({ key }) => key);
  // The inbox is read at the moment of the close event. Reading it after the click could hide that
  // the screen closed too early.
  const left = host.events.next('close').then(inbox);
  await button('Archive').click();
  expect(await left).not.toContain('t_hut');
});

test('a renamed note stays open for the mount that answers, and opens anew for the next', async () => {
  given({ 'Old name.md': 'text' });
  await openText('Old name.md');
  const view = currentEditorView();
  renamePath('Old name.md', 'New name.md');
  await expect.poll(navigations).toEqual(['New name.md']);
  mount('New name.md');
  // The first mount of the new path answers the app's own navigation and keeps the view, with its
  // caret and undo history. The second is an ordinary opening and builds another.
  expect(currentEditorView()).toBe(view);
  mount('New name.md');
  await expect.poll(() => currentEditorView() !== view && currentEditorView()?.state.sliceDoc()).toBe('text');
});

test('a title that is stored on leaving does not call the app back', async () => {
  given({ 'Roof.md': '---\ntype: meeting\n---\n', 'Shed.md': 'planks' });
  mount('Roof.md');
  await userEvent.fill(page.getByRole('textbox', { name: 'Meeting title' }), 'Attic');
  await openText('Shed.md');
  // The title is still unsaved when the other note opens, so leaving renames the file. A
  // navigation to `Attic.md` at that point would pull the user out of `Shed.md`.
  expect([host.files.exists('Attic.md'), navigations()]).toEqual([true, []]);
});

test('a vault with a script of its own has the components of the app, also where nothing can be remembered', async () => {
  given({ 'design/orvu-components.js': '', 'Tabs.md': '<orvu-tabs></orvu-tabs>\n' });
  await openText('Tabs.md');
  await expect.poll(() => document.querySelector('script[src$="/design-components.js"]')).not.toBeNull();
});
