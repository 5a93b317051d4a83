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
