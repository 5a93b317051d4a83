/*
 * Checks the head of a note in a browser page: icon, cover, title, width and properties. A test
 * writes files to the host, renders the note into one shared element or asks the state directly,
 * and compares the host's files, the stored layout and the screen. Layout entries and frontmatter
 * are two sources for the same looks, so several tests settle which one counts and which one a
 * change goes to. The host is reset before a test and the note is unmounted after it.
 */
import { render } from 'preact';
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree } from '../../src/bridge/vaultTree';
import { NoteEditorLeaf } from '../../src/components/notePane/NoteEditorLeaf';
import { requestAddProperty } from '../../src/components/properties/PropertiesPanel';
import { coverOf, setFolderView, setIcon, storeCover, storePageStyle } from '../../src/state/explorer/layoutEntries';
import { iconAndCover, removeCover, removeNoteIcon } from '../../src/state/explorer/pageIcons';
import { invalidateSchema } from '../../src/state/vault/revisions';
import { startPage, textbox } from '../support/testPage';

const picture = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"/>';
const place = document.createElement('div');

beforeAll(() => {
  startPage();
  // The arguments are gathered before the body is emptied, so a hosts element that is already
  // there survives the exchange.
  document.body.replaceChildren(place, ...document.querySelectorAll('#hosts'));
});
beforeEach(() => host.reset());
afterEach(() => render(null, place));

/**
 * Renews the tree and the schema after writing, so that what is looked up right after the call,
 * such as a picture's path or a note's properties, comes from the new file.
 */
function write(path: string, text: string): void {
  host.files.write(path, text);
  refreshTree();
  invalidateSchema();
}

async function showFullHead(path: string, folder?: string): Promise<void> {
  render(<NoteEditorLeaf leafId="leaf" path={path} fullHead {...(folder && { folder })} />, place);
  await expect.element(title()).toBeVisible();
}

const title = () => page.getByRole('textbox', { name: 'Title' });
const button = (name: string) => page.getByRole('button', { name, exact: true });

/**
 * Replaces the whole title and ends with a key: Enter takes the new text over, Escape drops it.
 */
async function retitle(text: string, key = '{Enter}'): Promise<void> {
  await title().fill(text);
  await userEvent.keyboard(key);
}

test('the layout goes before the properties, and each is removed where it came from', () => {
  write('images/sky.png', '');
  // Both sources name an icon: sun here, moon in the layout set next. Of the banner's embed only
  // the file counts, not the size behind the bar, and a height of 120 is brought down to 100.
  write('Sky.md', '---\nsticker: lucide//sun\nbanner: "![[sky.png|wide]]"\nbanner_y: 120\na: 1\n---\n');
  setIcon('Sky.md', 'moon');
  // Read anew for each step, since the result also tells which source the icon came from, and the
  // removal goes by that.
  const head = () => iconAndCover('Sky.md', false);
  expect(head()).toMatchObject({ icon: 'moon', cover: 'images/sky.png', coverY: 100, coverSource: 'frontmatter' });
  removeNoteIcon(head(), 'Sky.md');
  expect(head()).toMatchObject({ icon: 'sun', iconSource: 'frontmatter' });
  // With moon gone from the layout, sun shows through from the file, so the same call now takes
  // out the sticker property. Removing the cover takes banner and banner_y together, which leaves
  // only the property a.
  removeNoteIcon(head(), 'Sky.md');
  removeCover(head(), 'Sky.md');
  expect(head()).toMatchObject({ icon: null, cover: null });
  expect(host.files.read('Sky.md')).toBe('---\na: 1\n---\n');
});

test('"/cover" copies a picked picture into the vault, and dragging the banner moves its focus', async () => {
  write('Lake.md', '');
  host.answer('host.pickImage', () => '/photos/My Photo.SVG');
  // File contents pass from the host as base64, so the copy in the vault must equal the decoded
  // picture.
  host.answer('host.readPickedFile', () => btoa(picture));
  await showFullHead('Lake.md');
  await textbox().click();
  await userEvent.keyboard('/cover');
  await page.getByRole('option', { name: 'Cover image…' }).click();
  // The name is made from the picked one: "My Photo.SVG" becomes "my-photo-", eight hex digits and
  // ".svg".
  await expect.poll(() => coverOf('Lake.md')?.path).toMatch(/^\.orvu\/covers\/my-photo-[0-9a-f]{8}\.svg$/);
  expect(host.files.read(coverOf('Lake.md')?.path ?? '')).toBe(picture);
  await userEvent.dragAndDrop(page.getByTitle('Drag to reposition'), title());
  expect(coverOf('Lake.md')?.y).toBe(0);
});

test('a cover goes with its picture', async () => {
  write('Bread.md', '');
  storeCover('Bread.md', { path: 'images/gone.png', y: 50 });
  await showFullHead('Bread.md');
  await expect.element(page.getByTitle('Drag to reposition')).not.toBeInTheDocument();
  // Only the display depends on the picture. The stored entry stays as it was, even though no such
  // file is in the vault.
  expect(iconAndCover('Bread.md', false).cover).toBe('images/gone.png');
});

test('a cover that cannot be stored says so', async () => {
  write('Hut.md', '');
  host.answer('host.pickImage', () => '/photos/hut.png');
  host.fail('host.readPickedFile', 'gone');
  await showFullHead('Hut.md');
  await button('Add cover').click();
  await expect.element(page.getByText('Could not set the cover: gone')).toBeVisible();
  expect(iconAndCover('Hut.md', false).cover).toBeNull();
});

test('a picture that does not decode becomes no cover', async () => {
  write('Hut.md', '');
  host.answer('host.pickImage', () => '/photos/hut.png');
  // Reading succeeds here, unlike in the test before, so the picture has to be tried out before
  // anything is stored.
  host.answer('host.readPickedFile', () => btoa('no pixels'));
  await showFullHead('Hut.md');
  await button('Add cover').click();
  await expect.element(page.getByText("Could not set the cover: hut.png can't be read as a picture")).toBeVisible();
  expect(iconAndCover('Hut.md', false).cover).toBeNull();
});

test('the title edits the first heading, and Enter goes on in the text', async () => {
  write('Plan.md', '# Old\nText');
  await showFullHead('Plan.md');
  await retitle('Never', '{Escape}');
  await expect.element(title()).toHaveTextContent('Old');
  // A slash is fine in a heading, which is text in the note; only a title that stands for the file
  // name has to refuse it.
  await retitle('In/out');
  // Enter has moved the caret to the start of the text below the heading, so these letters land
  // before "Text" without a click.
  await userEvent.keyboard('More ');
  await expect.poll(() => host.files.read('Plan.md')).toBe('# In/out\nMore Text');
  await expect.element(title()).toHaveTextContent('In/out');
});

test('a title that only had the focus leaves a heading that was changed meanwhile', async () => {
  write('Roof.md', '# Old\n\nText');
  await showFullHead('Roof.md');
  await title().click();
  // The heading changes while the title has the focus and still holds "Old". Enter then must not
  // write "Old" back, as nobody has typed anything.
  write('Roof.md', '# New\n\nMore');
  await expect.element(page.getByText('More')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await expect.element(title()).toHaveTextContent('New');
});

test('without a heading the title renames the file, unless it could not be a name', async () => {
  write('Draft.md', 'Text');
  await showFullHead('Draft.md');
  // A slash would lead into another folder and a leading dot would make a hidden file, so both are
  // refused and the title shows the old name again.
  for (const name of ['a/b', '.hidden']) {
    await retitle(name);
    await expect.element(title()).toHaveTextContent('Draft');
  }
  await retitle('Final');
  expect(host.files.read('Final.md')).toBe('Text');
});

test('a page is as wide as its look says, else its properties, else its folder', async () => {
  write('Shed/Shed.md', 'Text');
  const article = page.getByRole('article');
  // The three sources are added from the weakest to the strongest and none is taken away, so each
  // new width shows that its source outranks those before it: wide, normal, full.
  setFolderView('Shed', { width: 'wide' });
  await showFullHead('Shed/Shed.md', 'Shed');
  await expect.element(article).toHaveAttribute('data-width', 'wide');
  write('Shed/Shed.md', '---\norvu_width: normal\n---\nText');
  await expect.element(article).toHaveAttribute('data-width', 'normal');
  storePageStyle('Shed/Shed.md', { width: 'full', font: 'serif' });
  await expect.element(article).toHaveAttribute('data-width', 'full');
  expect(getComputedStyle(textbox().element()).fontFamily).toContain('Literata');
});

test('the first property of a note goes above what was just typed', async () => {
  write('Bare.md', '');
  await showFullHead('Bare.md');
  await textbox().click();
  await userEvent.keyboard('Text');
  await button('Add property').click();
  await page.getByLabelText('New property name').fill('by');
  await page.getByLabelText('by', { exact: true }).fill('me');
  await userEvent.keyboard('{Enter}');
  // Typed text and property must arrive in the file together. Had the property been added to the
  // empty file as it was opened, "Text" would be missing.
  expect(host.files.read('Bare.md')).toBe('---\nby: me\n---\nText');
  // The anchors make sure that the frontmatter now in the file does not show up in the text box.
  await expect.element(textbox()).toHaveTextContent(/^Text$/);
});

test('the first property of a folder page makes its note, and the text goes on below it', async () => {
  write('Pond/Frogs.md', '');
  await showFullHead('Pond/Pond.md', 'Pond');
  // Pond/Pond.md does not exist yet. Setting this value asks for the row of a new property without
  // a press on the button.
  requestAddProperty.value = 'Pond/Pond.md';
  await page.getByLabelText('New property name').fill('by');
  await page.getByLabelText('by', { exact: true }).fill('me');
  await userEvent.keyboard('{Enter}');
  // The editor was opened before the note had a file, so it must take up the new frontmatter
  // first, or its own save would write over it.
  await textbox().click();
  await userEvent.keyboard('Deep');
  await expect.poll(() => host.files.read('Pond/Pond.md')).toBe('---\nby: me\n---\nDeep');
});
