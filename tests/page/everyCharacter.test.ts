import { redo, undo } from '@codemirror/commands';
import { ensureSyntaxTree } from '@codemirror/language';
import { Direction, type EditorView, runScopeHandlers } from '@codemirror/view';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { openNoteEditor } from '../../src/components/notePane/openNoteEditor';
import { unfoldAll } from '../../src/editor/fold/foldCommands';
import { anyText } from '../support/anyText';
import { SeededRandom } from '../support/seededRandom';
import { faultsOf } from '../support/shownText';
import { startPage } from '../support/testPage';

const complaints: string[] = [];

beforeAll(async () => {
  await page.viewport(390, 3000);
  for (const path of ['a.md', 'Note.md', 'z.pdf', 't.md']) host.files.write(path, '# Part\n\n[[a]]\n\n| a |\n| - |\n');
  startPage();
});

beforeEach(() => {
  complaints.length = 0;
  for (const kind of ['error', 'warn'] as const) {
    vi.spyOn(console, kind).mockImplementation((...words) => void complaints.push(words.join(' ')));
  }
});

afterEach(() => {
  vi.restoreAllMocks();
  expect(complaints).toEqual([]);
});

let count = 0;

/** The editor of a note, as the page has it, with all of the text read. */
function open(text: string): { view: EditorView; close: () => void } {
  count += 1;
  const path = `note ${count}.md`;
  host.files.write(path, text);
  const scroller = document.createElement('div');
  scroller.innerHTML = '<article class="orvu-note"><div class="orvu-note-body"></div></article>';
  scroller.className = 'orvu-note-scroll';
  document.body.prepend(scroller);
  const parent = scroller.querySelector<HTMLElement>('.orvu-note-body') ?? scroller;
  const editor = openNoteEditor({ leafId: 'a', path, isFolderPage: false, initialView: null, scroller, parent });
  const { view } = editor.handle;
  readToEnd(view);
  const close = () => {
    editor.close();
    scroller.remove();
  };
  return { view, close };
}

function readToEnd(view: EditorView): void {
  ensureSyntaxTree(view.state, view.state.doc.length, 10_000);
  view.dispatch({});
  // Asking for a place makes the editor measure itself without waiting for a frame.
  view.coordsAtPos(0);
}

/** What is wrong with a note at rest, and with the caret on some of its lines. */
function faultsOnLines(view: EditorView, most: number): string[] {
  const { doc } = view.state;
  const step = Math.ceil(doc.lines / most);
  const faults = faultsOf(view);
  for (let line = 1; line <= doc.lines && faults.length === 0; line += step) {
    const { from, length } = doc.line(line);
    for (const anchor of new Set([from, from + (length >> 1)])) {
      view.dispatch({ selection: { anchor } });
      faults.push(...faultsOf(view));
    }
  }
  return faults;
}

/** What is left of the text where a key leads no further. In text from right to left, the other arrow leads on. */
function leftBehind(view: EditorView, key: 'ArrowRight' | 'ArrowDown'): string {
  const visited = new Set<string>();
  let furthest = 0;
  view.dispatch({ selection: { anchor: 0 } });
  for (;;) {
    const { head, assoc, bidiLevel } = view.state.selection.main;
    const place = `${head} ${assoc} ${bidiLevel}`;
    if (visited.has(place)) return view.state.sliceDoc(furthest).replace(/^\r$/, '');
    visited.add(place);
    furthest = Math.max(furthest, head);
    const isBack = key === 'ArrowRight' && view.textDirectionAt(head) === Direction.RTL;
    runScopeHandlers(view, new KeyboardEvent('keydown', { key: isBack ? 'ArrowLeft' : key }), 'editor');
  }
}

test.each(Object.entries(anyText))('%s: shown letter by letter, and every place can be reached', (_, text) => {
  const { view, close } = open(text);
  onTestFinished(close);
  expect(faultsOnLines(view, 200)).toEqual([]);
  expect(leftBehind(view, 'ArrowRight')).toBe('');
  expect(leftBehind(view, 'ArrowDown').trim()).toBe('');
});

const realTexts = import.meta.glob<string>(['/demo-vault/**/*.md', '/node_modules/*/README.md'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

test('the notes of the demo vault and the manuals of our packages are shown letter by letter', () => {
  const found = Object.entries(realTexts);
  expect(found.length).toBeGreaterThan(150);
  for (const [path, text] of found) {
    const { view, close } = open(text);
    expect(faultsOnLines(view, 2), path).toEqual([]);
    close();
  }
});

const marks = '** ` ``` [[ ]] ]( | $$ \\ <!-- [^1]: 👍 ש ![[a.png]]'.split(' ');
const starts = [
  '\n',
  '\n\n',
  '    ',
  '> ',
  '- ',
  '- [ ] ',
  '# ',
  '---\n',
  '> [!tip]- T\n> b\n',
  '| a |\n| - |\n| b |\n',
];
const pieces = ['word ', ...marks, ...starts] as const;

function editAnywhere(view: EditorView, random: SeededRandom): void {
  const { doc } = view.state;
  // Never within a pair of code units.
  const place = (position: number) =>
    Math.min(doc.length, position - Number(/^[\uDC00-\uDFFF]/.test(doc.sliceString(position))));
  const from = place(random.below(doc.length + 1));
  const kind = random.below(8);
  if (kind === 0) undo(view);
  else if (kind === 1) redo(view);
  else if (kind < 4) {
    const to = Math.max(from, place(Math.min(doc.length, from + random.pick([1, 2, 5, 40]))));
    view.dispatch({ changes: { from, to }, selection: { anchor: from }, userEvent: 'delete' });
  } else {
    const insert = random.pick(pieces);
    view.dispatch({ changes: { from, insert }, selection: { anchor: from + insert.length }, userEvent: 'input.type' });
  }
}

/** All that is seen of a note with nothing folded and the caret at its end, but for what comes later or bears a number. */
function looks(view: EditorView): string {
  readToEnd(view);
  unfoldAll(view);
  view.dispatch({ selection: { anchor: view.state.doc.length } });
  const content = document.createElement('div');
  content.append(...Array.from(view.contentDOM.childNodes, (line) => line.cloneNode(true)));
  const changing = '.cm-widgetBuffer, .orvu-w-filler, .orvu-fold, .orvu-w-img > *, .orvu-embed > *, .orvu-w-chart > *';
  for (const element of content.querySelectorAll(changing)) element.remove();
  return content.innerHTML.replaceAll('><', '>\n<');
}

test.each(['a note', 'lists', 'tables', 'links', 'formulas', 'quotes', 'HTML'])(
  '%s: whatever is written, deleted and undone, it looks as if opened anew',
  (name) => {
    const text = anyText[name] ?? '';
    const seed = 1;
    const random = new SeededRandom(seed);
    const { view, close } = open(text);
    onTestFinished(close);
    for (let edit = 1; edit <= 40; edit += 1) {
      editAnywhere(view, random);
      const where = `seed ${seed}, edit ${edit}: ${JSON.stringify(view.state.sliceDoc())}`;
      expect(faultsOf(view), where).toEqual([]);
      if (edit % 5 > 0) continue;
      const fresh = open(view.state.sliceDoc());
      expect(looks(view), where).toBe(looks(fresh.view));
      fresh.close();
    }
    while (undo(view));
    expect(view.state.sliceDoc()).toBe(text);
  },
);

test('a letter typed at any place stands there, and nothing else changes', async () => {
  const text = '![[a.png]]\n| a |\n| - |\n```chart\nb\n```\n> **[b](c)**\n- [ ] [[a|d]]\n';
  const { view, close } = open(text);
  onTestFinished(close);
  view.focus();
  for (let head = -1; head !== view.state.selection.main.head; await userEvent.keyboard('{ArrowRight}')) {
    head = view.state.selection.main.head;
    await userEvent.keyboard('z');
    expect(view.state.sliceDoc()).toBe(`${text.slice(0, head)}z${text.slice(head)}`);
    undo(view);
  }
  expect(view.state.selection.main.head).toBe(text.length);
});
