import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import '../../design/sheets/content.css';
import type { EditorView } from '@codemirror/view';
import { expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { host } from '../../../tests/support/pageHost';
import { tapAt, tapMiddle } from '../../../tests/support/tapAt';
import { testEditor } from '../../../tests/support/testEditor';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { cleanHtml } from '../../shared/html/cleanHtml';
import { registerAppLink } from '../../state/appLinks';
import { livePreviewDecorations } from '../preview/livePreview';
import { lineBelow } from '../text/lineBelow';
import { type EmbedView, registerEmbedView } from './embedViews';
import { livePreviewWidgets, type WidgetOptions } from './livePreviewWidgets';
import { bumpPreviewRevision } from './previewRevisions';

// The pictures of the demo vault.
setVaultSettings(host.initOptions({ assetOrigin: location.origin, vaultRoot: '/demo-vault/attachments' }));

interface Options extends Partial<WidgetOptions> {
  readonly editable?: boolean;
}

function open(doc: string, { editable = true, ...options }: Options = {}): EditorView {
  const place: WidgetOptions = {
    path: 'Note.md',
    resolve: (target) => (target.startsWith('Missing') ? null : target),
    onNavigate: () => {},
    renderNote: (path) => cleanHtml(`<p>Text of ${path}</p>`),
    mountEmbed: () => null,
    ...options,
  };
  const extensions = [livePreviewDecorations(place), livePreviewWidgets(place), lineBelow];
  return testEditor({ doc, editable, extensions });
}

const table = '| a | b |\n| - | - |\n| c | d |';

test.each([
  [`‹${table}›`, '.orvu-w-block > .orvu-w-table td'],
  ['‹![[a.png|30]]›', '.orvu-w-block > .orvu-w-img.is-block > img[width="30"][alt=""]'],
  ['‹![[a.png|A shed]]  ›', '.orvu-w-block img[alt="A shed"]'],
  ['‹![30x20](a%20b.png)›', '.orvu-w-block img[src$="/a%20b.png"][width="30"][height="20"]'],
  ['‹![from https://a.example/x now](pic.png)›', '.orvu-w-block img[src$="/pic.png"]'],
  ['‹| [see https://a.example now](https://b.example) |\n| - |›', 'th a[href="https://b.example"]'],
  ['‹![](100%.png)›', '.orvu-w-block img[src$="/100%25.png"]'],
  ['‹![[Missing]]›', '.orvu-w-block > .orvu-embed-unresolved'],
  ['‹![[Doc.md]]›', '.orvu-w-block > .orvu-embed > p'],
  ['‹![[rain.ogg]]›', '.orvu-w-block > .orvu-voice-embed'],
  ['‹![[film.mp4]]›', '.orvu-w-block video'],
  ['‹![[Seeds.csv]]›', '.orvu-w-block > .orvu-embed-missing'],
  ['‹$$x$$›', '.orvu-w-block > .orvu-math-block'],
  ['‹$$\nx\n$$›', '.orvu-w-block > .orvu-math-block'],
  ['‹<orvu-card a="b">c</orvu-card>›', '.orvu-w-block > .orvu-w-component'],
  ['see ‹![[a.png|30]]› there', '.cm-line:not(.orvu-w-held) > .orvu-w-img:not(.is-block)'],
  ['a ‹$x$› b', '.cm-line .orvu-math'],
  ['a ‹$$x$$› b', '.cm-line .orvu-math-block'],
  ['- ‹[x]› done', '.cm-line input.orvu-w-task:checked'],
  ['at ‹https://example.org/a› it is', 'a.orvu-url-chip[href="https://example.org/a"]'],
  ['at ‹<https://example.org/a>›, it is', 'a.orvu-url-chip[href="https://example.org/a"]'],
  ['‹www.example.org›', 'a.orvu-url-chip[href="https://www.example.org"]'],
  ['> ‹| a | b |\n> | - | - |\n> | c | d |›', '.orvu-quote-line .orvu-w-table td'],
])('%j is drawn until the caret touches it', async (source, selector) => {
  for (const text of [`${source}\n\nend`, `${source}\n\nend`.replaceAll('\n', '\r\n')]) {
    const doc = text.replace(/[‹›]/g, '');
    const view = open(doc);
    const isDrawn = () => view.contentDOM.querySelector(selector) !== null;
    for (const caret of [text.indexOf('‹'), text.indexOf('›') - 1]) {
      view.dispatch({ selection: { anchor: doc.length } });
      await vi.waitFor(() => expect(isDrawn()).toBe(true));
      expect(view.contentDOM.querySelector('.orvu-mk-in')).toBeNull();
      view.dispatch({ selection: { anchor: caret } });
      expect(isDrawn()).toBe(false);
    }
  }
});

test.each([
  ['```Mermaid\ngraph TD\n```', '.orvu-w-diagram'],
  ['- one\n  ~~~chart\n  type: pie\n  ~~~', '.orvu-w-chart'],
])('%j stays drawn below its source until that is changed', async (source, selector) => {
  const view = open(`${source}\n\nend`);
  const drawn = () => view.contentDOM.querySelector(selector);
  await vi.waitFor(() => expect(drawn()).not.toBeNull());
  view.dispatch({ selection: { anchor: source.length } });
  expect(view.contentDOM.textContent).toContain(source.split('\n').at(-2));
  const last = view.domAtPos(source.length - 5).node.parentElement;
  expect(drawn() && last?.compareDocumentPosition(drawn() ?? last)).toBe(Node.DOCUMENT_POSITION_FOLLOWING);
  await userEvent.type(view.contentDOM, 'x');
  expect(drawn()).toBeNull();
});

test('a diagram has its own size below its source', async () => {
  host.answer('diagramHtml', () => '<figure style="height: 300px"></figure>');
  const view = open(`a\n\n\`\`\`mermaid\n${'b --> c\n'.repeat(12)}\`\`\`\nend`);
  const box = () => view.contentDOM.querySelector('figure')?.getBoundingClientRect();
  await expect.poll(() => box()?.height).toBe(300);
  view.dispatch({ selection: { anchor: 15 } });
  expect(view.contentDOM.textContent).toContain('b --> c');
  expect(view.coordsAtPos(view.state.doc.length)?.top).toBeGreaterThanOrEqual(box()?.bottom ?? Number.NaN);
  expect(box()?.height).toBe(300);
});

const everyBlock = `First

${table}

| a | b |
| - | - |

![[bread.webp|200x120]]

![[Doc.md]]

$$
x
$$

<orvu-card a="b">c</orvu-card>

with ![[bread.webp|200x120]] in it

- one
- ![[bread.webp|200x120]]

> ${table.replaceAll('\n', '\n> ')}

![[Missing]]

last`;

test('arrow keys lead through every drawn construct, and all other lines stay where they are', async () => {
  await page.viewport(390, 2500);
  onTestFinished(() => page.viewport(390, 844));
  const view = open(everyBlock);
  await vi.waitFor(() => expect(view.contentDOM.querySelectorAll('img[height="120"]')).toHaveLength(3));
  await Promise.all([...view.contentDOM.querySelectorAll<HTMLImageElement>('img[src]')].map((image) => image.decode()));
  await document.fonts.ready;
  view.focus();
  const { doc } = view.state;

  /** Where each line or drawing stands, by its first letter. */
  const tops = () => {
    view.coordsAtPos(0);
    const shown = [...view.contentDOM.children].filter((child) => !child.matches('.orvu-w-filler'));
    return new Map(shown.map((child) => [view.posAtDOM(child), Math.round(child.getBoundingClientRect().top)]));
  };
  for (const [key, first, last] of [
    ['ArrowDown', 0, doc.lines],
    ['ArrowUp', doc.length, 1],
  ] as const) {
    view.dispatch({ selection: { anchor: first } });
    const visited = new Set<number>();
    let before = tops();
    for (let steps = 0; steps < 100 && !visited.has(last); steps++) {
      visited.add(doc.lineAt(view.state.selection.main.head).number);
      await userEvent.keyboard(`{${key}}`);
      const after = tops();
      for (const [place, top] of before) {
        expect(after.get(place) ?? top, `${key} to ${view.state.selection.main.head}, line at ${place}`).toBe(top);
      }
      before = after;
    }
    expect(visited.size).toBe(doc.lines);
  }
});

test.each(['\n', '\r\n'])('no key writes a line into the drawing beside it, line ends %j', async (end) => {
  const doc = ['a', '![[a.png]]', 'b'].join(end);
  const view = open(doc);
  await vi.waitFor(() => expect(view.contentDOM.querySelector('img')).not.toBeNull());
  view.focus();
  for (const [caret, key, place] of [
    [doc.length - 1, 'Backspace', doc.indexOf(']]') + 2],
    [1, 'Delete', doc.indexOf('![[')],
  ] as const) {
    view.dispatch({ selection: { anchor: caret } });
    await userEvent.keyboard(`{${key}}`);
    expect([view.state.doc.toString(), view.state.selection.main.head]).toEqual([doc, place]);
  }
});

test('what fails in a widget shows in its place, and the text can still be written', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const broken = () => {
    throw new Error('The index is broken');
  };
  const view = open('![[a.png]]\n\nsee ![[b.png]]\n\nend', { resolve: broken });
  await vi.waitFor(() => expect(view.contentDOM.textContent?.match(/The index is broken/g)).toHaveLength(2));
  view.dispatch({ selection: { anchor: view.state.doc.length } });
  view.focus();
  await userEvent.keyboard('!');
  expect(view.state.doc.toString()).toMatch(/end!$/);
});

test('drawings follow the vault, in one go for all changes of a moment, and stay as they are otherwise', async () => {
  const files = new Map([['Doc', 'old']]);
  const view = open(`![[Doc]]\n\n![[New]]\n\n![[bread.webp|20]]\n\n| a |\n| - |\n| [[New]] |\n\nsee ![[New]]\n\nend`, {
    resolve: (target) =>
      target.endsWith('webp') || files.has(target) ? `${target}.md`.replace('webp.md', 'webp') : null,
    renderNote: (path) => cleanHtml(`<p>${files.get(path.slice(0, -3))}</p>`),
  });
  view.dispatch({ selection: { anchor: view.state.doc.length } });
  await vi.waitFor(() => expect(view.contentDOM.querySelectorAll('.orvu-embed-unresolved')).toHaveLength(2));
  const drawn = () => [...view.contentDOM.querySelectorAll('.orvu-embed, .orvu-w-img, .orvu-w-table')];
  const dispatch = vi.spyOn(view, 'dispatch');
  const before = drawn();
  bumpPreviewRevision('vault');
  await Promise.resolve();
  expect(drawn()).toEqual(before);

  files.set('New', 'new');
  bumpPreviewRevision('vault');
  bumpPreviewRevision('links');
  bumpPreviewRevision('vault');
  await Promise.resolve();
  expect(dispatch).toHaveBeenCalledTimes(2);
  const [doc, fresh, image, table, inLine] = drawn();
  expect([doc, image]).toEqual([before[0], before[2]]);
  expect([fresh, inLine].map((embed) => embed?.textContent)).toEqual(['new', 'new']);
  expect(table?.querySelector('a')?.matches('.orvu-unresolved')).toBe(false);
});

test('a feature shows its files and fences in notes, and takes a changed fence over', async () => {
  const ended = vi.fn();
  const view: EmbedView = {
    isLive: true,
    draw(element, { path, text, anchor, notePath }) {
      element.textContent = `${path} ${text} ${anchor} ${notePath}`;
      return ended;
    },
    redraw(element, { text }) {
      element.textContent = `again ${text}`;
      return true;
    },
  };
  registerEmbedView(view, { files: ['shelf'], fences: ['shelf'] });
  const editor = open('![[a.shelf#b]]\n\n```shelf\nbooks\n```\n\nend');
  await expect.element(page.getByText('a.shelf b Note.md')).toBeVisible();
  await expect.element(page.getByText('null books null Note.md')).toBeVisible();
  const from = editor.state.doc.toString().indexOf('books');
  // CodeMirror gives its parser 20 ms for an edit, which a busy machine can miss.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  editor.dispatch({ changes: { from, to: from + 5, insert: 'tea' } });
  clock.mockRestore();
  await expect.element(page.getByText('again tea')).toBeVisible();
  expect(ended).not.toHaveBeenCalled();
  editor.destroy();
  expect(ended).toHaveBeenCalledTimes(2);
});

test('what the views of features will draw is asked for before they come into sight, and again after a change', async () => {
  const [draw, prefetch] = [vi.fn(() => () => {}), vi.fn()];
  registerEmbedView({ isLive: true, draw, prefetch }, { files: ['shelf'], fences: ['shelf'] });
  open(`text${'\ntext'.repeat(500)}\n\n![[a.shelf]]\n\n\`\`\`shelf\nbooks\n\`\`\``);
  // Once more each time when the parser needs a second turn.
  const asked = () => new Set(prefetch.mock.calls.map(([{ path, text, notePath }]) => `${path} ${text} ${notePath}`));
  const both = new Set(['a.shelf  Note.md', 'null books Note.md']);
  await expect.poll(asked).toEqual(both);
  prefetch.mockClear();
  bumpPreviewRevision('vault');
  await expect.poll(asked).toEqual(both);
  expect(draw).not.toHaveBeenCalled();
});

test('the view of a feature stays drawn while it is scrolled out of sight, until something changes or is written', async () => {
  const [drawn, ended] = [vi.fn(), vi.fn()];
  const draw: EmbedView['draw'] = (element) => {
    drawn();
    element.textContent = 'books';
    return ended;
  };
  registerEmbedView({ isLive: true, draw }, { files: ['shelf'] });
  const editor = open(`text\n\n![[a.shelf]]\n${'\ntext'.repeat(500)}`);
  const leave = async () => {
    scrollTo(0, document.documentElement.scrollHeight);
    await expect.poll(() => editor.contentDOM.textContent).not.toContain('books');
  };
  const comeBack = async () => {
    scrollTo(0, 0);
    await expect.element(page.getByText('books')).toBeVisible();
  };
  const calls = () => [drawn.mock.calls.length, ended.mock.calls.length];
  await comeBack();
  await leave();
  await comeBack();
  expect(calls()).toEqual([1, 0]);

  await leave();
  bumpPreviewRevision('vault');
  await expect.poll(calls).toEqual([1, 1]);
  await comeBack();

  await leave();
  editor.focus();
  await expect.poll(calls).toEqual([2, 2]);
  await comeBack();
  await leave();
  expect(calls()).toEqual([3, 3]);
});

test('a recording is heard on while it is scrolled out of sight and while somebody writes, until it is deleted', async () => {
  const editor = open(`text\n\n![[rain-on-the-shed.ogg]]\n${'\ntext'.repeat(500)}`);
  scrollTo(0, 0);
  const play = page.getByRole('button', { name: /^Play/ });
  await expect.element(play).toBeVisible();
  await userEvent.click(play);
  const audio = editor.dom.querySelector('audio');
  if (!audio) throw new Error('There is no player');
  await expect.poll(() => audio.currentTime).toBeGreaterThan(0);
  const isInSight = () => editor.contentDOM.contains(audio);

  scrollTo(0, document.documentElement.scrollHeight);
  await expect.poll(isInSight).toBe(false);
  editor.focus();
  editor.dispatch({ changes: { from: editor.state.doc.length, insert: 'more' } });
  bumpPreviewRevision('vault');
  const heard = audio.currentTime;
  await expect.poll(() => audio.currentTime).toBeGreaterThan(heard + 0.5);
  scrollTo(0, 0);
  await expect.poll(isInSight).toBe(true);
  expect(audio.paused).toBe(false);

  scrollTo(0, document.documentElement.scrollHeight);
  await expect.poll(isInSight).toBe(false);
  editor.dispatch({ changes: { from: 0, to: editor.state.doc.line(4).from } });
  await expect.poll(() => audio.paused).toBe(true);
});

test('links in drawings open, boxes are ticked, and a table shows its source', async () => {
  const onNavigate = vi.fn<WidgetOptions['onNavigate']>();
  const openMail = vi.fn(() => true);
  registerAppLink('orvu://mail/', openMail);
  const links = '[[Tea#Green]] | [[Missing]] | [w](https://w.org) | [m](orvu://mail/1) |';
  const view = open(`| ${links}\n| - | - | - | - |\n| words |\n\n- [ ] boil\n- [X] pour\n\nend`, { onNavigate });
  await expect.element(page.getByRole('checkbox').first()).toBeVisible();
  const caret = view.state.selection.main.head;

  await userEvent.click(page.getByRole('link', { name: 'Tea#Green' }));
  await userEvent.click(page.getByText('Missing'), { modifiers: ['Control'] });
  page
    .getByRole('link', { name: 'w', exact: true })
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  await userEvent.click(page.getByRole('link', { name: 'm', exact: true }));
  const mods = { mod: false, alt: false, shift: false };
  expect(onNavigate.mock.calls).toEqual([
    ['Tea#Green', { create: false, external: false, mods }],
    ['Missing', { create: true, external: false, mods: { ...mods, mod: true } }],
    ['https://w.org', { create: false, external: true, mods }],
  ]);
  expect(openMail).toHaveBeenCalledExactlyOnceWith('orvu://mail/1', 'Note.md');

  await userEvent.click(page.getByRole('checkbox').first());
  await userEvent.click(page.getByRole('checkbox').nth(1));
  expect(view.state.doc.toString()).toContain('- [x] boil\n- [ ] pour');
  expect([view.state.selection.main.head, view.hasFocus]).toEqual([caret, false]);

  await userEvent.click(page.getByText('words'));
  expect(view.contentDOM.querySelector('.orvu-w-table')).toBeNull();
  expect(view.hasFocus).toBe(true);
});

test.each([
  ['words', 0, '| one¦ |  |'],
  ['none', 1, '| one | ¦ |'],
])('a cell with %s is written on where it was pressed', async (_, column, row) => {
  const view = open(`| a | b |\n| - | - |\n| one |  |\n\nend`);
  await userEvent.click(page.getByRole('cell').nth(column));
  const { head } = view.state.selection.main;
  const line = view.state.doc.lineAt(head);
  expect(`${line.text.slice(0, head - line.from)}¦${line.text.slice(head - line.from)}`).toBe(row);
});

test('a keyboard that composes in a callout leaves what is drawn below it alone', async () => {
  const rest = `a\n\n${table}\n\nend`;
  const view = open(`> [!tip] ${rest}`);
  await vi.waitFor(() => expect(view.contentDOM.querySelector('.orvu-w-table')).not.toBeNull());
  view.focus();
  view.dispatch({ selection: { anchor: 9 } });
  for (const text of ['x', 'xy', 'xyz']) {
    await cdp().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
    await vi.waitFor(() => expect(view.state.doc.toString()).toBe(`> [!tip] ${text}${rest}`));
  }
});

test('a text that Chromium has rewritten keeps the lines below drawings', async () => {
  const doc = `a\n\n${table}\n\n![[a.png]]\nend`;
  const view = open(doc);
  await vi.waitFor(() => expect(view.contentDOM.querySelector('img')).not.toBeNull());
  const { firstElementChild: first, lastElementChild: last } = view.contentDOM;
  first?.replaceWith(first);
  last?.replaceWith(last);
  first?.append('b');
  await vi.waitFor(() => expect(view.state.doc.toString()).toBe(`ab${doc.slice(1)}`));
});

test('a finger on a picture ends writing elsewhere, and gives no focus, or the text would leap to the caret', async () => {
  const view = open('See\n\n![[sunrise-hills.svg|200]]\n\nend');
  const picture = () => view.contentDOM.querySelector('img') ?? view.dom;
  await vi.waitFor(() => expect(picture().clientWidth).toBe(200));
  const title = document.body.appendChild(document.createElement('input'));
  onTestFinished(() => title.remove());
  title.focus();
  await tapMiddle(picture());
  expect(document.activeElement).toBe(document.body);
});

test.each([
  ['| a |\n| - |\n| b |', '\n\n'],
  ['| a |\n| - |\n| b |\n', '\n'],
  ['![[sunrise-hills.svg|200]]', '\n\n'],
  ['```\nb\n```', '\n\n'],
])('who taps below a table, a picture or code that ends a note writes there: %j', async (end, gap) => {
  const view = open(`See\n\n${end}`);
  view.contentDOM.style.minHeight = '500px';
  await vi.waitFor(() => expect(view.dom.querySelector('td, img[src], .cm-line + .cm-line')).not.toBeNull());
  const { left, bottom } = view.contentDOM.getBoundingClientRect();
  await tapAt(left + 50, bottom - 20);
  await vi.waitFor(() => expect(document.activeElement).toBe(view.contentDOM));
  await userEvent.keyboard('c');
  await vi.waitFor(() => expect(view.state.doc.toString()).toBe(`See\n\n${end}${gap}c`));
});

test.each(['![[plot-plan.svg|200]]', '- a ![[plot-plan.svg|200]]'])(
  'a picture stays below its source, and no line moves: %s',
  async (source) => {
    const view = open(`a\n\n${source}\n\nend`);
    const picture = () => view.contentDOM.querySelector('img.orvu-asset') ?? view.dom;
    const topOfEnd = () => Math.round(view.coordsAtPos(view.state.doc.length)?.top ?? 0);
    await vi.waitFor(() => expect(picture().clientHeight).toBeGreaterThan(100));
    await expect.poll(() => view.lineBlockAt(3).height).toBeGreaterThan(100);
    const before = topOfEnd();
    view.focus();
    await userEvent.click(picture());
    await vi.waitFor(() => expect(view.contentDOM.textContent).toContain('plot-plan.svg'));
    await vi.waitFor(() => expect(picture().clientHeight).toBeGreaterThan(80));
    expect(topOfEnd()).toBe(before);
    expect(picture().getBoundingClientRect().bottom).toBeLessThanOrEqual(before);
  },
);

test.each(['![[a.png]]', table])('what is written on below is not taken for a part of %j', async (source) => {
  const view = open('a\n\n¦');
  view.focus();
  view.dispatch({ changes: { from: 3, to: 4, insert: source }, selection: { anchor: 3 + source.length } });
  await userEvent.keyboard('{Enter}{Enter}b');
  expect(view.state.doc.toString()).toBe(`a\n\n${source}\n\nb`);
  expect(view.contentDOM.querySelectorAll('.orvu-w-block')).toHaveLength(1);
  expect(view.contentDOM.querySelector('.orvu-w-filler')).toBeNull();
});
