import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { vaultStore } from '../../src/bridge/vaultStore';
import { refreshTree, vaultError } from '../../src/bridge/vaultTree';
import { currentEditorView } from '../../src/editor/currentEditor';
import { currentToast, takeToastAction } from '../../src/shared/toast/toast';
import {
  explorerLayout,
  flushExplorerLayout,
  reloadExplorerLayout,
  setExplorerLayout,
} from '../../src/state/explorer/explorerLayout';
import {
  coverOf,
  iconOf,
  pinnedOf,
  pinPath,
  setFolderDesign,
  setFolderType,
  setIcon,
  storeCover,
} from '../../src/state/explorer/layoutEntries';
import { saveAttachment } from '../../src/state/files/attachments';
import { duplicatePath, newCanvasFromNote, newNote, newPage } from '../../src/state/files/createFiles';
import { createNoteFromLink } from '../../src/state/files/linkedNotes';
import { moveIntoFolder, renamePath, trashPath } from '../../src/state/files/moveFiles';
import { followNoteLink } from '../../src/state/followNoteLink';
import { spaces } from '../../src/state/sharing/sharedFolders';
import { openText, startPage, textbox, typeAtStart } from '../support/testPage';

beforeAll(startPage);
beforeEach(() => host.reset());

const events = (name: string) => host.events.all.filter((event) => event.name === name).map(({ payload }) => payload);
const { read, exists } = host.files;

function given(files: Record<string, string>): void {
  for (const [path, text] of Object.entries(files)) host.files.write(path, text);
  refreshTree();
}

test('a new note takes a free name, also when the page has not heard of a file yet, and the type of its folder', () => {
  given({ 'New/Untitled.md': 'first' });
  setFolderType('New', 'Waiting: client');
  host.before('write', () => host.files.write('New/Untitled 2.md', 'second'));
  newNote('New', 'Untitled');
  expect(read('New/Untitled 2.md')).toBe('second');
  expect(read('New/Untitled 3.md')).toBe('---\ntype: "Waiting: client"\n---\n');
  expect(events('navigate')).toEqual([{ target: 'New/Untitled 3.md', kind: 'note' }]);
});

test('a new page finds its design system, whatever that is called', () => {
  given({ 'C# "look"/system.css': '', 'Pages/a.md': '' });
  setFolderDesign('Pages', 'C# "look"');
  newPage('Pages', 'Untitled');
  expect(read('Pages/Untitled.html')).toContain('href="../C%23%20%22look%22/system.css"');
});

test('copies and maps lie beside their note', () => {
  given({ 'Maps/a.final.md': '[[Right]]', 'Maps/Right.md': '', 'Maps/Left.md': '[[a.final]]' });
  newCanvasFromNote('Maps/a.final.md');
  const { nodes, edges } = JSON.parse(read('Maps/a.final map.canvas'));
  expect(nodes).toMatchObject([{ x: 0 }, { file: 'Maps/Right.md', x: 560 }, { file: 'Maps/Left.md', x: -560 }]);
  expect(edges).toHaveLength(2);
  duplicatePath('Maps/a.final.md');
  expect(read('Maps/a.final copy.md')).toBe('[[Right]]');
});

test("the copy of one of the phone's events is an event of its own", () => {
  given({ 'calendar/Choir.md': '---\ntitle: Choir\nevent_uid: u@1\nreadonly: true\nstart: 2026-03-02\n---\n' });
  duplicatePath('calendar/Choir.md');
  expect(read('calendar/Choir copy.md')).toBe('---\ntitle: Choir\nstart: 2026-03-02\n---\n');
});

test('a renamed folder takes along its note, what is being typed there, and its layout', async () => {
  given({ 'Work/Work.md': 'Green', 'Work/p.png': '', 'Workshop/a.md': '' });
  setIcon('Work/Work.md', 'leaf');
  setIcon('Workshop', 'hammer');
  pinPath('Workshop', 'Work/Work.md');
  storeCover('Workshop', { path: 'Work/p.png', y: 50 });
  await openText('Work/Work.md');
  await typeAtStart('Very ');
  renamePath('Work', 'Jobs');
  expect(read('Jobs/Jobs.md')).toBe('Very Green');
  expect([iconOf('Jobs/Jobs.md'), iconOf('Workshop')]).toEqual(['leaf', 'hammer']);
  expect([pinnedOf('Workshop'), coverOf('Workshop')?.path]).toEqual([['Jobs/Jobs.md'], 'Jobs/p.png']);
  const written = host.written('Jobs/Jobs.md');
  await typeAtStart('So ');
  expect(await written).toBe('So Very Green');
  expect(exists('Work')).toBe(false);
  expect(events('navigate')).toEqual([{ target: 'Jobs/Jobs.md', kind: 'note' }]);
  expect(events('error')).toEqual([]);
});

test('a deleted note goes to the trash with its last words, its screen closes, and one tap brings it back', async () => {
  given({ 'Old.md': 'Green' });
  await openText('Old.md');
  await typeAtStart('Very ');
  trashPath('Old.md');
  expect(read(currentToast.value?.text.replace('Moved Old.md to ', '') ?? '')).toBe('Very Green');
  await expect.element(textbox()).not.toBeInTheDocument();
  expect([exists('Old.md'), events('close'), events('error')]).toEqual([false, [{}], []]);
  currentToast.value?.action?.run();
  expect(read('Old.md')).toBe('Very Green');
});

test('what is brought back from the trash has its icon, cover and pin again; a new file of its name begins without', () => {
  given({ 'Shed/a.md': '', 'Other.md': '' });
  setIcon('Shed/a.md', 'sun');
  storeCover('Shed', { path: 'sky.png', y: 20 });
  pinPath('', 'Shed');
  pinPath('', 'Other.md');
  const look = () => [iconOf('Shed/a.md'), coverOf('Shed')?.y, pinnedOf('').includes('Shed'), iconOf('Other.md')];
  trashPath('Shed');
  expect(look()).toEqual([undefined, undefined, false, undefined]);
  setIcon('Other.md', 'star');
  currentToast.value?.action?.run();
  expect(look()).toEqual(['sun', 20, true, 'star']);
});

test('a move can be taken back, at the second try too', async () => {
  given({ 'Shed/Key.md': 'Brass', 'Away/a.md': '' });
  void moveIntoFolder('Shed/Key.md', 'Away');
  expect(exists('Away/Key.md')).toBe(true);
  host.fail('movePath', 'ORVU_ERROR: the disk is full');
  await takeToastAction();
  expect(exists('Away/Key.md')).toBe(true);
  // The app's own message would cover the offer.
  expect([currentToast.value?.text, events('error')]).toEqual(['the disk is full', []]);
  await takeToastAction();
  expect([read('Shed/Key.md'), exists('Away/Key.md')]).toEqual(['Brass', false]);
});

test('a note whose text cannot be saved stays where it is', async () => {
  given({ 'Full.md': 'Green', 'Away/a.md': '' });
  await openText('Full.md');
  host.fail('write', 'ORVU_ERROR: the disk is full');
  currentEditorView()?.dispatch({ changes: { from: 0, insert: 'Very ' } });
  void moveIntoFolder('Full.md', 'Away');
  expect(exists('Away/Full.md')).toBe(false);
  expect(vaultError.value).toContain('could not be saved');
});

test('a name that is taken is told each time, and changes nothing', () => {
  given({ 'Taken/a.md': 'a', 'Taken/b.md': 'b' });
  renamePath('Taken/a.md', 'b.md');
  renamePath('Taken/a.md', 'b.md');
  expect([read('Taken/a.md'), read('Taken/b.md')]).toEqual(['a', 'b']);
  expect(events('error')).toHaveLength(2);
});

test('shared folders are neither moved nor nested', async () => {
  given({ 'Ours/a.md': '', 'Theirs/a.md': '' });
  spaces.value = ['Ours', 'Theirs'].map((name) => ({
    vault_id: name,
    prefix: name,
    name,
    role: 'owner',
    joined_at: '',
  }));
  void moveIntoFolder('Ours', 'Theirs');
  expect(currentToast.value?.text).toBe("Shared folders can't be nested: “Ours” can't go inside “Theirs”.");
  renamePath('Ours', 'Mine');
  await expect.poll(() => currentToast.value?.text).toBe("Moving a shared folder isn't available on Android yet.");
  expect(exists('Ours/a.md')).toBe(true);
});

test('a layout file that is not understood changes nothing, and is kept before it is replaced', () => {
  given({ 'Icon.md': '' });
  setIcon('Icon.md', 'leaf');
  reloadExplorerLayout();
  host.files.write('.orvu/explorer.json', '{ "version": 9 }');
  reloadExplorerLayout();
  expect(iconOf('Icon.md')).toBe('leaf');
  setIcon('Other.md', 'star');
  flushExplorerLayout();
  const copy = /kept in (.+)$/.exec(currentToast.value?.text ?? '')?.[1];
  expect(JSON.parse(read(copy ?? ''))).toEqual({ version: 9 });
  expect(JSON.parse(read('.orvu/explorer.json')).icons).toMatchObject({ 'Icon.md': 'leaf', 'Other.md': 'star' });
});

test.each([
  ['Links/Plan#Goals', 'Links/Plan.md', null, '# Plan\n'],
  ['Links/All.table', 'Links/All.table', null, 'views:\n'],
  ['Links/There', 'Links/There.md', 'Made elsewhere', 'Made elsewhere'],
])('the link %s makes its file, but never over another', async (link, path, there, beginning) => {
  followNoteLink(link, { create: true, external: false, mods: { mod: false, alt: false, shift: false } });
  if (there) host.files.write(path, there);
  const opened = host.events.next('navigate');
  await userEvent.click(page.getByRole('button', { name: 'Create' }));
  expect(await opened).toMatchObject({ target: path });
  expect(read(path).slice(0, beginning.length)).toBe(beginning);
});

test('a new note is never the twin of one whose name has its accents in another spelling', async () => {
  given({ [`Fruit/${'Maçã'.normalize('NFD')}.md`]: 'red' });
  const opened = host.events.next('navigate');
  newNote('Fruit', 'Maçã'.normalize('NFC'));
  expect(await opened).toMatchObject({ target: 'Fruit/Maçã 2.md'.normalize('NFC') });
});

test('a note that a link has made is there to be written in', async () => {
  createNoteFromLink('Links/Camp');
  await openText('Links/Camp.md');
  await expect.element(textbox()).toHaveFocus();
  const written = host.written('Links/Camp.md');
  await userEvent.keyboard('Tent');
  expect(await written).toBe('# Camp\nTent');
});

test.each([
  ['below its name', '---\ntags: [recipe]\n---\n# {{title}}\n\n- \n', '---\ntags: [recipe]\n---\n# Soup\nWater\n- \n'],
  ['in its first line', '- [ ] \n\nLater:\n', '- [ ] Water\n\nLater:\n'],
  ['behind its properties', '---\ntags: [recipe]\n---\n', '---\ntags: [recipe]\n---\nWater'],
])('a new note from a template is written in %s', async (place, template, text) => {
  given({ [`templates/${place}.md`]: template });
  setExplorerLayout({ ...explorerLayout.peek(), folderTemplate: { [place]: place } });
  newNote(place, 'Soup');
  await openText(`${place}/Soup.md`);
  await expect.element(textbox()).toHaveFocus();
  const written = host.written(`${place}/Soup.md`);
  await userEvent.keyboard('Water');
  expect(await written).toBe(text);
});

test.each([
  ['a/b:c.pdf', 'a-b-c.pdf', 'a-b-c 2.pdf'],
  ['', 'Attachment', 'Attachment 2'],
])('an attachment called %j gets a safe and free name', (name, ...expected) => {
  const stored = expected.map(() => saveAttachment(new Uint8Array([1]), name));
  expect(stored.map((path) => path.split('/').at(-1))).toEqual(expected);
});

test.each([
  [
    'pasted',
    (clipboardData: DataTransfer) => new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
  ],
  ['dropped', (dataTransfer: DataTransfer) => new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true })],
])('%s pictures are stored and embedded', async (_, bring) => {
  given({ 'Paste.md': 'Text' });
  await openText('Paste.md');
  const pictures = new DataTransfer();
  const texts = ['one picture', 'another'];
  for (const text of texts) pictures.items.add(new File([text], 'Receipt #1 [x].png', { type: 'image/png' }));
  textbox().element().dispatchEvent(bring(pictures));
  const embedded = () =>
    [...read('Paste.md').matchAll(/!\[\[([^#|[\]]+\.png)\]\]/g)].map(([, name = '']) =>
      read(vaultStore().resolveTarget(name) ?? ''),
    );
  await expect.poll(embedded).toEqual(texts);
});
