/*
 * Draws widgets and whole editors into a real browser page and checks what a reader gets: text,
 * heights, links, focus. Widgets tested by themselves go through `draw` and share one view; what
 * depends on the caret or on edits goes through `open`, which makes an editor for one test. Both
 * put their elements into the body, which is emptied after each test, so page-wide queries meet
 * only the current drawings.
 */
import '../../design/tokens.css';
import '../../design/sheets/components.css';
import '../../design/sheets/content.css';
import { EditorView } from '@codemirror/view';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../../../tests/support/pageHost';
import { hills } from '../../../host/app/gallery/pictures';
import { sampleAudioUrl } from '../../../host/app/gallery/sampleAudio';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { cleanHtml } from '../../shared/html/cleanHtml';
import { parseImageCaption, parseImageSize } from '../dialect/imageSize';
import { createEditor } from '../setup/createEditor';
import { HtmlWidget } from './HtmlWidget';
import { ImageWidget } from './ImageWidget';
import { livePreviewWidgets, type WidgetOptions } from './livePreviewWidgets';
import { AudioWidget } from './mediaWidgets';
import { NoteEmbedWidget } from './NoteEmbedWidget';

setVaultSettings(host.initOptions());

const view = new EditorView();

function draw(widget: { toDOM: (view: EditorView) => HTMLElement }): HTMLElement {
  return document.body.appendChild(widget.toDOM(view));
}

afterEach(() => document.body.replaceChildren());

// A width alone leaves the height null, so "300" with spaces around it gives 300 and null. Half a
// size, zero or a fraction counts as no size, and the result is null instead of a pair.
test.each([
  [' 300 ', [300, null]],
  ['320x200', [320, 200]],
  ['320 X 200', [320, 200]],
  ['300x', null],
  ['x200', null],
  ['0', null],
  ['3.5', null],
  ['A caption', null],
  ['', null],
])('the size in "%s"', (alias, size) => {
  const found = parseImageSize(alias);
  expect(found && [found.w, found.h]).toEqual(size);
});

test('a size may stand behind other words', () => {
  expect(parseImageCaption('center|200')).toEqual({ words: 'center', size: { w: 200, h: null } });
  expect(parseImageCaption('a | b')).toEqual({ words: 'a | b', size: null });
});

test('a picture that loads again has its place at once, and one that is gone says so', async () => {
  const picture = () => new ImageWidget(hills, 'Hills', 150, null, 'hills.svg', true);
  const first = draw(picture());
  await vi.waitFor(() => expect(first.offsetHeight).toBe(100));
  // Measured at once, with no wait: the second drawing has to be 100 high before a load event can
  // reach it.
  expect(draw(picture()).offsetHeight).toBe(100);

  draw(new ImageWidget('data:,', '', null, null, 'shed.png', true));
  await expect.element(page.getByText('image not found: shed.png')).toBeVisible();

  const onTheWeb = 'http://pictures.invalid/a.png';
  expect(draw(new ImageWidget(onTheWeb, 'A shed', null, null, onTheWeb, true)).querySelector('img')).toBeNull();
  await expect.element(page.getByRole('link', { name: 'A shed' })).toHaveAttribute('href', onTheWeb);
});

test('a recording is played, and moved to another place', async () => {
  draw(new AudioWidget(sampleAudioUrl(75), 'rain.ogg'));
  await expect.element(page.getByText('0:00 / 1:15')).toBeVisible();
  await userEvent.click(page.getByRole('button', { name: 'Play rain.ogg' }));
  // Paused before the move, so that the clock stands at 70 seconds, 1:10, and doesn't run on while
  // the text is looked for.
  await userEvent.click(page.getByRole('button', { name: 'Pause' }));
  await page.getByRole('slider', { name: 'Position' }).fill('70');
  await expect.element(page.getByText('1:10 / 1:15')).toBeVisible();
});

/**
 * Headings of level 2, 3 and 2, with one block id between, so that a section can hold a lower
 * heading and end at an equal one.
 */
const note = `<p>top</p><h2 id="soil-notes">Soil notes</h2><p id="block-a1">a</p><h3 id="clay">Clay</h3><p>b</p>
<h2 id="rain">Rain</h2><p><img src="http://assets.test/other.png">c</p>`;

// A heading is found by its slug, so "Soil  Notes!" meets soil-notes and runs on through the lower
// Clay up to Rain. "clay" ends at Rain too, which is higher. "top" is only the text of a paragraph
// and names nothing.
test.each([
  [null, 'top Soil notes a Clay b Rain c'],
  ['Soil  Notes!', 'Soil notes a Clay b'],
  ['clay', 'Clay b'],
  ['Rain', 'Rain c'],
  ['^a1', 'a'],
  ['top', 'embed anchor not found: N'],
  ['^b', 'embed anchor not found: N'],
])('an embedded note shows its part "%s"', (anchor, text) => {
  const drawn = draw(new NoteEmbedWidget('N.md', anchor, 'N', true, 0, () => cleanHtml(note), null));
  expect(Array.from(drawn.children, (child) => child.textContent).join(' ')).toBe(text);
});

test('an embedded note that can’t be rendered says why', () => {
  const fail = () => {
    throw new Error('No such note');
  };
  expect(draw(new NoteEmbedWidget('N.md', null, 'N', true, 0, fail, null)).textContent).toBe('No such note: N');
});

test('the editor of an embedded note ends with the embed, whichever equal widget draws it by then', () => {
  const release = vi.fn();
  const widget = () =>
    new NoteEmbedWidget(
      'N.md',
      null,
      'N',
      true,
      0,
      () => cleanHtml(note),
      () => release,
    );
  const drawn = draw(widget());
  expect(widget().eq(widget())).toBe(true);
  // CodeMirror keeps the element when an equal widget takes over, and calls `destroy` on the
  // widget it holds by then. The release therefore has to be found by the element, and a second
  // call must find nothing left to end.
  widget().destroy(drawn);
  widget().destroy(drawn);
  expect(release).toHaveBeenCalledOnce();
});

test('a form that is filled in half stays so when it is drawn anew, until it is sent', async () => {
  const form =
    '<orvu-form><form><input name="name"><input type="checkbox" name="soup"><textarea></textarea></form></orvu-form>';
  const drawForm = () => {
    const drawn = draw(new HtmlWidget(form, true, 'Hut.md'));
    const [name, soup, text] = drawn.querySelectorAll<HTMLInputElement>('input, textarea');
    if (!name || !soup || !text) throw new Error('There are no fields');
    return { form: drawn.querySelector('form'), name, soup, text };
  };
  const first = drawForm();
  // Setting a value by script fires no event. The name gets none of its own and is expected to be
  // kept along with the fields that do get one, from the click and the bubbling `input` below.
  first.name.value = 'Mira';
  first.soup.click();
  first.text.value = 'Two spoons';
  first.text.dispatchEvent(new Event('input', { bubbles: true }));
  const second = drawForm();
  expect([second.name.value, second.soup.checked, second.text.value]).toEqual(['Mira', true, 'Two spoons']);
  second.form?.reset();
  await expect.poll(() => drawForm().name.value).toBe('');
});

test('nothing in a component runs', () => {
  const drawn = draw(new HtmlWidget('<orvu-card onclick="x()"><script>x()</script><b>a</b></orvu-card>', true, 'a.md'));
  expect(drawn.innerHTML).toBe('<orvu-card><b>a</b></orvu-card>');
});

/** An editor that draws what a note holds. */
function open(doc: string, options: Partial<WidgetOptions> = {}): EditorView {
  // Stands in for three options: no link leads to a file, a followed link does nothing, and no
  // embedded note becomes an editor. A test's own options come later in the object and win.
  const nothing = () => null;
  const { view: editor, destroy } = createEditor({
    doc,
    editable: true,
    extensions: livePreviewWidgets({
      path: 'a.md',
      resolve: nothing,
      onNavigate: nothing,
      mountEmbed: nothing,
      renderNote: () => cleanHtml(''),
      ...options,
    }),
    parent: document.body,
  });
  onTestFinished(destroy);
  return editor;
}

test('check boxes are switched by press and by key, and keep the focus', async () => {
  const editor = open('text\n- [ ] one\n- [x] two');
  const [one, two] = [page.getByRole('checkbox', { name: 'Task' }).first(), page.getByRole('checkbox').last()];
  await userEvent.click(one);
  expect(editor.state.doc.line(2).text).toBe('- [x] one');
  await expect.element(one).toBeChecked();

  const element = two.element();
  if (element instanceof HTMLElement) element.focus();
  await userEvent.keyboard(' ');
  expect(editor.state.doc.line(3).text).toBe('- [ ] two');
  await expect.element(two).not.toBeChecked();
  await expect.element(two).toHaveFocus();
  // Works only if the box still has the focus after the edit that the first press made.
  await userEvent.keyboard(' ');
  expect(editor.state.doc.line(3).text).toBe('- [x] two');
});

test('a press on a drawn table follows its links, also within the note, and shows the source beside them', async () => {
  const onNavigate = vi.fn();
  const editor = open('text\n\n| [[Plan]] | [[#End]] |\n| --- | --- |\n| cell | |\n\n## End', {
    // "#End" has an empty target, which comes back empty and not as ".md": that marks a place in
    // the note itself.
    resolve: (target) => target && `${target}.md`,
    onNavigate,
  });
  const caretLine = () => editor.state.doc.lineAt(editor.state.selection.main.head).text;
  const mods = { mod: false, alt: false, shift: false };
  await userEvent.click(page.getByRole('link', { name: 'Plan' }));
  expect(onNavigate.mock.calls).toEqual([['Plan.md', { create: false, external: false, mods }]]);
  // Found by its text: a link within the note gets no address, and an anchor element without one
  // has no link role.
  await userEvent.click(page.getByText('#End'));
  expect(caretLine()).toBe('## End');
  await userEvent.click(page.getByRole('cell', { name: 'cell' }));
  expect(caretLine()).toContain('cell');
  expect(onNavigate).toHaveBeenCalledOnce();
});

test('the name of a page takes the place of its address, unless the lines below would move', async () => {
  const title = 'Balcony tomatoes';
  host.answer('host.linkPreview', (url: string) => ({ url, title, iconPath: null, cardPath: null, status: 'ok' }));
  // Both pages answer with the same title. The first address has its line to itself; in 390 pixels
  // the longer title would give the second paragraph another line, so the host name stays there.
  open('text\n\nhttps://a.example/\n\nSome more words and https://b.example/').dom.style.width = '390px';
  await expect.poll(() => document.body.textContent).toContain(title);
  expect([...document.querySelectorAll('.orvu-url-label')].map((label) => label.textContent)).toEqual([
    title,
    'b.example',
  ]);
});

// The document is "text" and a line break: 5 is the empty second line, 4 the end of the first.
test.each([
  ['on a line of its own', 5],
  ['behind words', 4],
])('a picture that is put in %s is seen at once, below its source until the caret leaves that', (_, anchor) => {
  const editor = open('text\n', { resolve: (target) => target });
  const drawings = () => editor.dom.querySelectorAll('img.orvu-asset').length;
  const write = (insert: string) => editor.dispatch(editor.state.replaceSelection(insert));
  editor.dispatch({ selection: { anchor } });
  // `replaceSelection` leaves the caret behind the inserted text, so it still touches the source.
  write('![[dahlias.png]]');
  expect([editor.contentDOM.textContent, drawings()]).toEqual([expect.stringContaining('dahlias.png'), 1]);
  // In the second case 0 lies on the picture's own line, yet not at its source, which starts at 4.
  editor.dispatch({ selection: { anchor: 0 } });
  expect([editor.contentDOM.textContent, drawings()]).toEqual(['text', 1]);
});
