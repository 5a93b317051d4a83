import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import '../../design/sheets/content.css';
import { type EditorView, runScopeHandlers } from '@codemirror/view';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { testEditor } from '../../../tests/support/testEditor';
import { isMenuItem } from '../../shared/menu/menuEntries';
import { closeMenu, currentMenu } from '../../shared/menu/menuState';
import { stripFragment } from '../../shared/text/linkText';
import { registerAppLink } from '../../state/appLinks';
import { livePreviewDecorations, type PreviewOptions } from './livePreview';
import { previewRevision } from './revisionEffect';

interface Options extends Partial<PreviewOptions> {
  readonly editable?: boolean;
}

function open(doc: string, { editable = true, ...options }: Options = {}): EditorView {
  const preview = livePreviewDecorations({
    path: 'Note.md',
    resolve: (target) => target,
    onNavigate: vi.fn(),
    ...options,
  });
  return testEditor({ doc, editable, extensions: preview });
}

function press(view: EditorView, key: string): void {
  runScopeHandlers(view, new KeyboardEvent('keydown', { key }), 'editor');
}

async function showTallPage(): Promise<void> {
  await page.viewport(390, 2000);
  onTestFinished(() => page.viewport(390, 844));
}

/** One of everything, with lines that only just fit. */
const everything = `
# The *first* heading
Text with **bold**, *italic*, ***both***, ~~struck~~, ==marked== and \`code\`, a [link](https://example.org/a/long/address "And its title") to somewhere, [[Compost|another name]], [[Soil#Clay]], a note[^1] and a [label][ref]. ^block

Setext
======
## Second ##
- Donaudampfschifffahrtselektrizitätenhauptbetriebswerk
- item with **bold**, which goes on and on until it has to wrap
  and a second line
  1. one
     - [ ] [[Tasks/Wrap the fig]]
> quote of *somebody*, long enough to need a second row
> > inside

> [!warning]+ Careful with this title, which is just as long as it can be
> text
>
> > [!tip] Inner
> > > [!bug]
> > > text

\`\`\`js title="a/very/long/path/to/a/file.js" and more words than there is room for
let a = 1;
\`\`\`
--------------------------------------------------------------------------------
1. > # In a quote in a list

[^1]: The note
[ref]: https://example.org "Title"
`;

/** One of everything but source that is hidden at rest, and comes back as text. */
const onlyMarks = everything
  .replace(/, a \[link\].*note\[\^1\]/, ', [[Soil#Clay]]')
  .replace(/Tasks\/|js title.*|^-{80}\n/gm, '')
  .replace(/(\[!\w+\]\+?) .*/g, '$1');

test.each(['\n', '\r\n'])(
  'marks take no room: a caret that walks through them moves no line and no letter, line ends %j',
  async (end) => {
    await showTallPage();
    const doc = onlyMarks.replaceAll('\n', end);
    const view = open(doc);
    await vi.waitFor(() => expect(view.dom.querySelector('.orvu-fn-def')).not.toBeNull());
    await document.fonts.ready;
    const top = () => view.contentDOM.getBoundingClientRect().top;
    const tops = () =>
      [...view.contentDOM.children].map((line) => Math.round(line.getBoundingClientRect().top - top()));
    const letters = (from: number, to: number) => {
      const places = new Map<string, string>();
      for (let at = from; at < to; at += 1) {
        const rect = view.coordsForChar(at);
        if (rect) places.set(`${at} ${doc[at]}`, `${Math.round(rect.left)} ${Math.round(rect.top - top())}`);
      }
      return places;
    };
    const restingTops = tops();
    const resting = letters(0, doc.length);

    const visited = new Set<number>();
    for (let head = -1; head !== view.state.selection.main.head; press(view, 'ArrowRight')) {
      head = view.state.selection.main.head;
      const line = view.state.doc.lineAt(head);
      visited.add(line.number);
      expect(tops(), `caret at ${head}, "${line.text}"`).toEqual(restingTops);
      for (const [letter, place] of letters(line.from, line.to)) {
        if (resting.has(letter))
          expect(`${letter} ${place}`, `caret at ${head}`).toBe(`${letter} ${resting.get(letter)}`);
      }
    }
    expect(visited.size).toBe(view.state.doc.lines);
  },
);

test.each([
  ['right below it', '# a\n|'],
  ['after a blank line', '# a\n\n|'],
  ['right below it, before other text', '# a\n|\n\nb'],
  ['after a blank line, before other text', '# a\n\n|\n\nb'],
])('the first letter that follows a heading moves no line: %s', async (_, source) => {
  const caret = source.indexOf('|');
  const view = open(source.replace('|', ''));
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-h1')).not.toBeNull());
  const tops = () => [...view.contentDOM.children].map((line) => line.getBoundingClientRect().top);
  const before = tops();
  view.dispatch({ changes: { from: caret, insert: 'x' }, selection: { anchor: caret + 1 }, userEvent: 'input.type' });
  expect(tops()).toEqual(before);
});

test('a letter redraws its own line and no other', async () => {
  await showTallPage();
  const view = open(everything);
  // The last to come are the colours of the code, whose grammar is fetched.
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-fence .orvu-t-keyword')).not.toBeNull());
  const at = everything.indexOf(' to somewhere');
  view.dispatch({ selection: { anchor: at } });
  const changed = new MutationObserver(() => {});
  changed.observe(view.contentDOM, { subtree: true, childList: true, characterData: true, attributes: true });
  view.dispatch({ changes: { from: at, insert: 'x' }, selection: { anchor: at + 1 }, userEvent: 'input.type' });
  const { node } = view.domAtPos(at);
  const line = (node instanceof Element ? node : node.parentElement)?.closest('.cm-line');
  const elsewhere = changed.takeRecords().filter(({ target }) => !line?.contains(target) && target !== view.contentDOM);
  expect(elsewhere.map(({ type, target }) => [type, target.textContent])).toEqual([]);
});

/** A line as it is drawn: marks as {#}, ‹** and **›, other widgets as [glyph], drawn text that is marked as (text). */
function drawn(line: Element): string {
  const write = (node: Node): string => {
    if (!(node instanceof Element)) return node.textContent ?? '';
    const inner = [...node.childNodes].map(write).join('');
    if (node.matches('.orvu-mk-rail')) return `{${inner}}`;
    if (node.matches('.orvu-mk-in')) return node.getAttribute('data-mk') === 'open' ? `‹${inner}` : `${inner}›`;
    if (node.matches('.orvu-li-mark')) return `[${node.querySelector('.orvu-li-mark-glyph')?.textContent ?? ''}]`;
    if (node.matches('.orvu-fn-ref, .orvu-fence-tools, .orvu-fold-callout')) return `[${inner}]`;
    if (node.matches('.orvu-link-unresolved, .orvu-fn-label, .orvu-t-meta')) return `(${inner})`;
    return node.matches('.orvu-fold') ? '' : inner;
  };
  return write(line);
}

const classesOf = (line: Element) =>
  [...line.classList]
    .filter((name) => name.startsWith('orvu-'))
    .map((name) => name.slice(5))
    .join(' ');

/** Each line as "text | classes", while the caret is below the text. */
async function look(source: string, { caret = source.length + 2, ...options }: Options & { caret?: number } = {}) {
  const view = open(`${source}\n\n.`, options);
  view.dispatch({ selection: { anchor: caret } });
  await vi.waitFor(() => expect(view.contentDOM.querySelector('[class*="orvu-"]')).not.toBeNull());
  const lines = [...view.contentDOM.querySelectorAll('.cm-line')].slice(0, -2);
  return lines.map((line) => [drawn(line), classesOf(line)].filter(Boolean).join(' | '));
}

const resolve = (target: string) => (target.startsWith('Missing') ? null : target);

test.each([
  // Headings
  ['# One #', ['{#}One #› | h1']],
  ['Two\n---', ['Two | h2', '--- | underline']],
  ['# a\n\nb\n## c\n\n\nd', ['{#}a | h1', 'heading-gap', 'b', '{##}c | h2', '', '', 'd']],
  ['> # Quoted', ['{>}#›Quoted | quote-line h1']],
  // Marks
  ['\\*a <b>', ['(\\)*a (<b>)']],
  ['***both*** `code`', ['‹***both***› ‹`code`›']],
  ['text ^id', ['text ^id›']],
  // Links
  ['[a](b.md "t") [](c.md)', ['‹[a](›)› ‹[](›c.md)›']],
  ['[see https://a.example](https://b.example)', ['‹[see https://a.example](›)›']],
  ['[see https://a.example now]', ['[see https://a.example now]']],
  ['[a] and [b][c]', ['[a] and [b][c]']],
  ['[a](b\n"t")', ['‹[a](›b', '"t")›']],
  ['[[Missing|label]] [[#Place]]', ['‹[[|›(label)]]› ‹[[#Place]]›']],
  ['[[Missing#a]]', ['‹[[(Missing#a)]]›']],
  ['- [ ] [[Tasks/TASK-12]]', ['[][ ]‹[[TASK-12]]› | li li-d1']],
  // Lists
  ['- a\n  b\n  - c\n    - d', ['[•]a | li li-d1', 'b | li li-d1', '[◦]c | li li-d2', '[▪]d | li li-d3']],
  ['- a\n\n  b\n\nc', ['[•]a | li li-d1', '', 'b | li-more li-d1', '', 'c']],
  [
    Array.from({ length: 8 }, (_, depth) => `${'  '.repeat(depth)}- ${depth + 1}`).join('\n'),
    Array.from(
      { length: 8 },
      (_, depth) => `[${'•◦▪'[Math.min(depth, 2)]}]${depth + 1} | li li-d${Math.min(depth + 1, 6)}`,
    ),
  ],
  ['7. a\n   * b', ['[7.]a | li li-d1', '[◦]b | li li-d2']],
  // Quotes and callouts
  ['> > a', ['{> >}a | quote-line']],
  [
    '> [!Hint]\n> a',
    ['{>}([!Hint]) | callout-line callout-tip callout-head', '{>}a | callout-line callout-tip callout-foot'],
  ],
  ['> [!tip]+ a', ['{>}a[] | callout-line callout-tip callout-foot callout-head']],
  [
    '> [!bug] a\n> > [!own-kind] b\n> > > [!tip] c',
    [
      '{>}a | callout-line callout-bug callout-head',
      '{> >}b | callout-line callout-bug callout-d2 callout-in-own-kind callout-head',
      '{> > >}c | callout-line callout-bug callout-foot callout-d2 callout-foot-in callout-in-tip callout-head',
    ],
  ],
  [
    '> [!tip] a\n> > b',
    ['{>}a | callout-line callout-tip callout-head', '{> >}b | callout-line callout-tip callout-foot'],
  ],
  // Code and rules
  ['```ts title\na\n```', ['{```}[ts] | fence fence-head', 'a | fence', '{```} | fence fence-foot']],
  ['***', ['hr-line']],
  // Footnotes
  ['a[^7]', ['a[7]']],
  ['Wow![^1]', ['Wow![1]']],
  ['[^x]: Source\n[^y]: A text', ['([^x]): Source | fn-def', '([^y]): A text | fn-def']],
])('%j is drawn as %j', async (source, expected) => {
  expect(await look(source, { resolve })).toEqual(expected);
});

test('whoever reads sees words, and nothing that is only written for programs', async () => {
  const source =
    '1\\. a\\_b &amp; <u>c</u> <!-- no -->\n\n<!-- not\nthis\r\nnor this --> but <b>this</b>\n\n> [!warning]\n> d\n\n<summary>e</summary>\n\nDear <Name> at <time>\n\n<text>';
  const view = open(`${source}\n\nend`, { editable: false });
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-callout-head')).not.toBeNull());
  const lines = [...view.contentDOM.querySelectorAll('.cm-line:not(.orvu-unread-line)')];
  const texts = lines.map((line) => line.textContent.replace(/^>|\s+$/g, '').trim()).filter(Boolean);
  expect(texts).toEqual(['1. a_b & c', 'but this', 'Warning', 'd', 'e', 'Dear <Name> at <time>', '<text>', 'end']);
});

test('brackets without an address are text', async () => {
  const view = open('a[i] [sic] [text][ref]\n\n[ref]: https://example.org');
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-plain-brackets')).not.toBeNull());
  const plain = [...view.dom.querySelectorAll('.orvu-plain-brackets')].map(({ textContent }) => textContent);
  expect(plain).toEqual(['[i]', '[sic]']);
});

test('the source of every selected line is shown, and none in a text that is only read', async () => {
  const source = '> [!tip] a\n[b](c.md)\n[[d|e]] x[^1]\n---\n```js\n```';
  const shown = ['{>}([!tip]) a', '‹[b](›c.md)›', '‹[[d|›e]]› x[^1]', '---', '{```}js[js]', '{```}'];
  const texts = (lines: readonly string[]) => lines.map((line) => line.split(' | ', 1)[0]);
  const view = open(source);
  view.dispatch({ selection: { anchor: 4, head: source.length - 1 } });
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-fence-head')).not.toBeNull());
  const lines = () => [...view.contentDOM.children];
  expect(lines().map(drawn)).toEqual(shown);
  expect(lines().every((line) => line.matches('.orvu-src'))).toBe(true);
  const read = await look(source, { editable: false, caret: 0 });
  expect(texts(read)).toEqual(['{>}a', '‹[b](›)›', '‹[[|›e]]› x[1]', 'hr-line', '{```}[js]', '{```}']);
});

test.each([
  ['![a](b.png)', '‹![a](›b.png)›'],
  ['![[b.png|30]]', '‹![[b.png|›30]]›'],
])('the marks of the picture %j take no room', async (source, expected) => {
  expect(await look(source, { caret: 0 })).toEqual([`${expected} | src`]);
});

test('two marks that somebody is about to write between make no heading of the line above', async () => {
  expect(await look('a\n====', { caret: 4 })).toEqual(['a', '==== | src']);
  expect(await look('a\n====', { caret: 6 })).toEqual(['a | h1', '==== | underline src']);
});

test('source that comes back stands in its line, and covers nothing', async () => {
  const view = open(`[[${'A long name '.repeat(6)}|b]] [c](https://example.org/${'long/'.repeat(12)}) d\nnext`);
  view.dispatch({ selection: { anchor: 4 } });
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-src .orvu-mk-in')).not.toBeNull());
  const letters = Array.from({ length: view.state.doc.length }, (_, at) => view.coordsForChar(at) ?? []).flat();
  const outOfOrder = letters.filter((letter, index) => {
    const before = letters[index - 1];
    return before && letter.left < before.right - 1 && letter.top < before.bottom - 1;
  });
  expect(letters.length).toBeGreaterThan(150);
  expect(outOfOrder).toEqual([]);
});

test.each(['- - a', '- 1. a', '1. - - a'])('the list marks of %j stand side by side', async (source) => {
  const view = open(source);
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-li-mark')).not.toBeNull());
  const glyphs = [...view.dom.querySelectorAll('.orvu-li-mark-glyph')].map((glyph) => glyph.getBoundingClientRect());
  expect(glyphs.map(({ left }, index) => left >= (glyphs[index - 1]?.right ?? 0))).toEqual(
    source
      .split(' ')
      .slice(1)
      .map(() => true),
  );
});

test('with a mouse, the source waits until the button is let go', async () => {
  const view = open('first\nsecond **b**');
  const isShown = () => view.dom.querySelector('.orvu-src')?.textContent ?? '';
  const line = () => view.coordsAtPos(8) ?? { left: 0, top: 0 };
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-mk-in')).not.toBeNull());
  view.focus();
  await vi.waitFor(() => expect(view.dom.matches('.cm-focused')).toBe(true));
  const at = { clientX: line().left, clientY: line().top + 5, bubbles: true, cancelable: true };
  view.contentDOM.dispatchEvent(new MouseEvent('mousedown', at));
  view.dispatch({ selection: { anchor: 8 } });
  expect(isShown()).toBe('first');
  document.dispatchEvent(new MouseEvent('mouseup', at));
  expect(isShown()).toContain('second');
});

/** Presses the middle of a text that the editor shows. */
function pressText(view: EditorView, text: string, init: MouseEventInit = {}, dx = 0): boolean {
  const from = view.state.doc.toString().indexOf(text);
  const [left, right] = [view.coordsForChar(from), view.coordsForChar(from + text.length - 1)];
  const clientX = dx + ((left?.left ?? 0) + (right?.right ?? 0)) / 2;
  const place = { clientX, clientY: (left?.top ?? 0) + 8, bubbles: true, cancelable: true };
  return !view.contentDOM.dispatchEvent(new MouseEvent('mousedown', { ...place, ...init }));
}

test('a press on a link follows it, and one beside it sets the caret', async () => {
  const onNavigate = vi.fn<PreviewOptions['onNavigate']>();
  const source =
    'to [[Tea#Green]]\n![[Missing]] it\n[web](https://example.org)\n[mail](orvu://mail/t/1)\n[[#End]]\n\n## End';
  const view = open(source, { onNavigate, resolve });
  const opened = vi.fn(() => true);
  registerAppLink('orvu://mail/', opened);
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-h2')).not.toBeNull());
  const followed = () => onNavigate.mock.lastCall;
  const mods = { mod: false, alt: false, shift: false };

  expect(pressText(view, 'Tea')).toBe(true);
  expect(followed()).toEqual(['Tea#Green', { create: false, external: false, mods }]);
  pressText(view, 'Missing', { button: 1 });
  expect(followed()).toEqual(['Missing', { create: true, external: false, mods: { ...mods, mod: true } }]);
  onNavigate.mockClear();
  pressText(view, 'Green', {}, 60);
  pressText(view, 'web');
  pressText(view, 'mail');
  pressText(view, '#End');
  expect(onNavigate).not.toHaveBeenCalled();
  expect(opened).toHaveBeenCalledWith('orvu://mail/t/1', 'Note.md');
  expect(view.state.selection.main.head).toBe(source.lastIndexOf('End'));

  view.contentDOM.dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch', bubbles: true }));
  pressText(view, 'web');
  expect(onNavigate).not.toHaveBeenCalled();
});

test('in a note that is only read, a Markdown link opens its destination, whatever its label says', async () => {
  const onNavigate = vi.fn<PreviewOptions['onNavigate']>();
  const view = open('[see https://a.example now](https://b.example)', { onNavigate, editable: false });
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-mk-in')).not.toBeNull());
  pressText(view, 'see');
  pressText(view, 'a.example');
  expect(onNavigate.mock.calls.map(([target]) => target)).toEqual(['https://b.example', 'https://b.example']);
});

test('in a note that is only read, a link by a label opens what the label stands for', async () => {
  const onNavigate = vi.fn<PreviewOptions['onNavigate']>();
  const source = `[one][A  b] [two][] [Three] [sic] four[^1]\n\n[sic]: as it is\n\n[a b]: <My notes/a.md> "t"\n[a b]: no.md\n> [TWO]: https://b.example\n\n[three]: c.md#d\n[^1]: word`;
  const view = open(source, { onNavigate, editable: false });
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-plain-brackets')).not.toBeNull());
  for (const text of ['one', 'two', 'Three', 'sic', 'no.md']) pressText(view, text);
  const opened = onNavigate.mock.calls.map(([target]) => target);
  expect(opened).toEqual(['./My notes/a.md', 'https://b.example', './c.md#d', './no.md']);
});

test('a link is no longer dashed when its note has come into the vault', async () => {
  const files = new Set<string>();
  const view = open('[[New]] [[New#a|b]]', { resolve: (target) => (files.has(stripFragment(target)) ? target : null) });
  const dashed = () => [...view.dom.querySelectorAll('.orvu-link-unresolved')].map((link) => link.textContent);
  await expect.poll(dashed).toEqual(['New', 'b']);
  files.add('New');
  view.dispatch({ effects: previewRevision.of('vault') });
  expect(dashed()).toEqual([]);
});

test('a footnote leads to its text', async () => {
  const view = open('a[^B] c[^none]\n\n[^b]: The text\r\n');
  view.dispatch({ selection: { anchor: 16 } });
  await expect.poll(() => view.dom.querySelectorAll('.orvu-fn-ref').length).toBe(2);
  const [found, missing] = view.dom.querySelectorAll<HTMLElement>('.orvu-fn-ref');
  expect([found?.title, missing?.title, missing?.matches('.is-missing')]).toEqual(['The text', 'No definition', true]);
  missing?.dispatchEvent(new MouseEvent('mousedown', { cancelable: true }));
  expect(view.state.selection.main.head).toBe(16);
  found?.dispatchEvent(new MouseEvent('mousedown', { cancelable: true }));
  expect(view.state.selection.main.head).toBe(view.state.doc.toString().indexOf('The text'));
});

test('the header of a callout offers its kinds', async () => {
  const view = open('> [!faq]- Why?\n> So.');
  await vi.waitFor(() => expect(view.dom.querySelector('.orvu-callout-head')).not.toBeNull());
  const menu = () => currentMenu.value?.build().filter(isMenuItem) ?? [];
  const ask = (selector: string) =>
    view.dom.querySelector(selector)?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  ask('.orvu-callout-head');
  expect(
    menu()
      .filter(({ checked }) => checked)
      .map(({ label }) => label),
  ).toEqual(['Question']);
  menu()
    .find(({ label }) => label === 'Danger')
    ?.run?.();
  expect(view.state.doc.line(1).text).toBe('> [!danger]- Why?');
  closeMenu();
});
