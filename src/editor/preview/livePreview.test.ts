import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import '../../design/sheets/content.css';
import { type EditorView, runScopeHandlers } from '@codemirror/view';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { createEditor } from '../setup/createEditor';
import { livePreviewDecorations, type PreviewOptions } from './livePreview';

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
  const { view, destroy } = createEditor({ doc, editable, parent: document.body, extensions: preview });
  onTestFinished(destroy);
  return view;
}

function press(view: EditorView, key: string): void {
  runScopeHandlers(view, new KeyboardEvent('keydown', { key }), 'editor');
}

/** One of everything, with lines that only just fit. */
const everything = `
# The *first* heading
Text with **bold**, *italic*, ***both***, ~~struck~~, ==marked== and \`code\`, a [link](https://example.org/a/long/address "And its title") to somewhere, [[Compost|another name]], [[Soil#Clay]], a note[^1] and a [label][ref]. ^block
Setext
======
## Second ##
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

test.each(['\n', '\r\n'])(
  'a caret that walks through a note moves no line and no letter, line ends %j',
  async (end) => {
    await page.viewport(390, 2000);
    onTestFinished(() => page.viewport(390, 844));
    const doc = everything.replaceAll('\n', end);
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
  ['Two\n---', ['Two | h2', '---']],
  ['> # Quoted', ['{>}#›Quoted | quote-line h1']],
  // Marks
  ['***both*** `code`', ['‹***both***› ‹`code`›']],
  ['text ^id', ['text ^id›']],
  // Links
  ['[a](b.md "t") [](c.md)', ['‹[a](›)› ‹[](c.md)›']],
  ['[a] and [b][c]', ['[a] and [b][c]']],
  ['[a](b\n"t")', ['‹[a](›b', '"t")›']],
  ['[[Missing|label]] [[#Place]]', ['‹[[|›(label)]]› ‹[[#Place]]›']],
  ['[[Missing#a]]', ['‹[[(Missing#a)]]›']],
  ['- [ ] [[Tasks/TASK-12]]', ['[][ ]‹[[TASK-12]]› | li li-d1']],
  // Lists
  ['- a\n  b\n  - c\n    - d', ['[•]a | li li-d1', 'b | li li-d1', '[◦]c | li li-d2', '[▪]d | li li-d3']],
  ['7. a\n   * b', ['[7.]a | li li-d1', '[◦]b | li li-d2']],
  // Code and rules
  ['```ts title\na\n```', ['{```}[ts] | fence fence-head', 'a | fence', '{```} | fence fence-foot']],
  ['***', ['hr-line']],
  // Footnotes
  ['a[^7]', ['a[7]']],
  ['[^x]: Source\n[^y]: A text', ['([^x]): Source | fn-def', '([^y]): A text | fn-def']],
])('%j is drawn as %j', async (source, expected) => {
  expect(await look(source, { resolve })).toEqual(expected);
});
