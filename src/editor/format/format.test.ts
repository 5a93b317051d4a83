import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import '../../design/sheets/content.css';
import { redo, undo } from '@codemirror/commands';
import { EditorSelection, type Extension } from '@codemirror/state';
import { type EditorView, keymap } from '@codemirror/view';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../../tests/support/pageHost';
import { testEditor } from '../../../tests/support/testEditor';
import { userState } from '../../state/userState';
import { insertSnippet, rememberInsertRecent } from '../completion/insertSnippet';
import { type SlashItem, slashItems } from '../completion/slashItems';
import { type BlockKind, indentLines, setBlockType, setCalloutType } from './blockTypes';
import { stylerExtension } from './FormatToolbar';
import { formatState, formatStateListener } from './formatState';
import { toggleInlineMark, wrapInWikilink } from './inlineMarks';

/** Opens a text in which "‹" and "›" stand around each selection and "|" at each caret. */
function open(marked: string, extensions: Extension = formatStateListener()): EditorView {
  const ranges = [...marked.matchAll(/\||‹([^›]*)›/g)].map((match, index) => {
    const before = marked.slice(0, match.index).replace(/[|‹›]/g, '').length;
    return EditorSelection.range(before, before + (match[1]?.length ?? 0), undefined, index);
  });
  const doc = marked.replace(/[|‹›]/g, '');
  const view = testEditor({ doc, extensions });
  if (ranges.length) view.dispatch({ selection: EditorSelection.create(ranges) });
  return view;
}

/** The text with its selections, written as for `open`. */
function marked({ state }: EditorView): string {
  let text = '';
  let end = 0;
  for (const { from, to, empty } of state.selection.ranges) {
    text += state.sliceDoc(end, from) + (empty ? '|' : `‹${state.sliceDoc(from, to)}›`);
    end = to;
  }
  return text + state.sliceDoc(end);
}

/** What the command makes of the text. One undo gives back the text and the selection before. */
function after(before: string, run: (view: EditorView) => void): string {
  const view = open(before);
  const start = marked(view);
  run(view);
  const result = marked(view);
  if (view.state.doc.toString() !== start.replace(/[|‹›]/g, '')) {
    expect(undo(view)).toBe(true);
    expect(marked(view)).toBe(start);
    redo(view);
    expect(view.state.doc.toString()).toBe(result.replace(/[|‹›]/g, ''));
  }
  return result;
}

test.each([
  ['**', 'a |b', 'a **|**b'],
  ['**', '|a|', '**|**a**|**'],
  ['**', 'Buy **milk|**', 'Buy **milk**|'],
  ['**', '- Buy **milk |**\r\n', '- Buy **milk** |\r\n'],
  ['**', '**a\nb|** c', '**a\nb**| c'],
  ['==', '# ==a |==', '# ==a== |'],
  ['**', 'Buy** milk|**', 'Buy **milk**|'],
  ['~~', 'Buy~~ milk |~~ now', 'Buy ~~milk~~ | now'],
  ['**', 'Buy** |**', 'Buy |'],
  ['**', '**a** b|**', '**a** b**|****'],
  ['*', '2 * 3 |*a*', '2 * 3 *|**a*'],
  ['`', '`a|`', '`a`|'],
  ['*', '***a|***', '***a*|**'],
  ['**', '***a*|**', '***a***|'],
  ['*', '**a|**', '**a*|***'],
  ['**', '**a** |**b**', '**a** **|****b**'],
  ['**', 'a **|**', 'a |'],
  ['~~', '~~|~~', '|'],
  ['*', '**|**', '***|***'],
  ['*', '***|***', '**|**'],
  ['**', '- ‹one\n- two\n\nthree› four', '- ‹**one**\n- **two**\n\n**three**› four'],
  ['**', '- ‹**one**\n- **two**›', '- ‹one\n- two›'],
  ['**', 'a ‹b› c', 'a **‹b›** c'],
  ['**', 'a **‹b›** c', 'a ‹b› c'],
  ['**', 'a ‹**b**› c', 'a ‹b› c'],
  ['**', 'a ‹b ›c', 'a **‹b›** c'],
  ['**', '‹- a›', '- **‹a›**'],
  ['**', '会議の**‹「メモ」›**です', '会議の‹「メモ」›です'],
  ['**', 'a **==‹b›==** c', 'a ==‹b›== c'],
  ['**', '‹**a** and **b**›', '**‹a and b›**'],
  ['==', '‹a ==b== c›', '==‹a b c›=='],
  ['==', '‹a\nb›', '‹==a==\n==b==›'],
  ['*', '‹**bold**›', '‹*bold*›'],
  ['*', '**‹bold›**', '***‹bold›***'],
  ['*', '***‹bold›***', '**‹bold›**'],
  ['*', '- ‹**one**\n- **two**›', '- ‹***one***\n- ***two***›'],
  ['==', '‹שלום› ‹עולם›', '==‹שלום›== ==‹עולם›=='],
  ['`', '‹a\r\nb›\r\n', '`‹a\r\nb›`\r\n'],
])('%s on %j', (mark, before, result) => {
  expect(after(before, (view) => toggleInlineMark(view, mark))).toBe(result);
});

test('what is typed right after a command is undone on its own', async () => {
  const view = open('a |');
  view.focus();
  toggleInlineMark(view, '**');
  await userEvent.keyboard('b');
  undo(view);
  expect(marked(view)).toBe('a **|**');
});

test('a selection becomes a link', () => {
  expect(after('see ‹Plan› and ‹Tea›', wrapInWikilink)).toBe('see [[‹Plan›]] and [[‹Tea›]]');
});

test.each<[BlockKind, string, string]>([
  ['h2', '- [ ] buy|', '## buy|'],
  ['h1', '> - [ ] item|', '# item|'],
  ['bullet', '  ## Ti|tle', '  - Ti|tle'],
  ['paragraph', '> [!tip]- Ti|tle', 'Ti|tle'],
  ['paragraph', '> > qu|ote', 'qu|ote'],
  ['task', '|', '- [ ] |'],
  ['ordered', '* ‹a\n\nb\n›c', '1. ‹a\n\n2. b\n›c'],
  ['ordered', '- a‹\n  - b\n    - c\n- d›', '1. a‹\n   1. b\n      1. c\n2. d›'],
  ['bullet', '1. a\n2. b|\n3. c\n4. d', '1. a\n- b|\n1. c\n2. d'],
  ['quote', 'a|\r\nb\r\n', '> a|\r\nb\r\n'],
  ['quote', '- a\n\n  ‹b\n  c›', '- a\n\n  > ‹b\n  > c›'],
  ['h3', '\uFEFF# a|\r\n', '\uFEFF### a|\r\n'],
  ['code', 'a\n‹b\nc›\nd', 'a\n```|\nb\nc\n```\nd'],
  ['code', '‹a\r\nb›\r\nc', '```|\r\na\r\nb\r\n```\r\nc'],
  ['code', '‹```js\n1\n```›', '````|\n```js\n1\n```\n````'],
  ['table', 'a|', 'a|'],
])('lines as %s: %j', (kind, before, result) => {
  expect(after(before, (view) => setBlockType(view, kind))).toBe(result);
});

test('selected items move into the one above them together, and out', () => {
  const inside = '- a\n  - ‹b\n\n    - c\n›- d';
  expect(after('- a\n- ‹b\n\n  - c\n›- d', (view) => indentLines(view, false))).toBe(inside);
  expect(after(inside, (view) => indentLines(view, true))).toBe('- a\n- ‹b\n\n  - c\n›- d');
  expect(after('- a\n  - b\n  - ‹c\n- d›', (view) => indentLines(view, false))).toBe('- a\n  - b\n    - ‹c\n  - d›');
  expect(after('- a\n  - b\n    - ‹c\n- d\n  - e›', (view) => indentLines(view, true))).toBe(
    '- a\n  - b\n  - ‹c\n- d\n- e›',
  );
  expect(after('1. a\n   - ‹b\n2. c›', (view) => indentLines(view, true))).toBe('1. a\n- ‹b\n1. c›');
  expect(after('1. a\n2. |b|\n3. c|', (view) => indentLines(view, false))).toBe('1. a\n   1. |b|\n   2. c|');
});

test('code goes along as a whole when the number of its step grows', () => {
  const steps = Array.from({ length: 9 }, (_, index) => `${index + 1}. a\n`).join('');
  const out = after(`${steps}   1. ‹b\n      ~~~\n      c\n      ~~~›`, (view) => indentLines(view, true));
  expect(out).toBe(`${steps}10. ‹b\n    ~~~\n    c\n    ~~~›`);
});

test('lines that are of the kind already stay alone, and say so', () => {
  expect(setBlockType(open('- [ ] a|'), 'task')).toBe(false);
  expect(setBlockType(open('- [x] a|'), 'task')).toBe(true);
  expect(setBlockType(open('1. a\n2. b|'), 'ordered')).toBe(false);
});

test.each([
  ['> [!note]- Ti|tle', '> [!warning]- Ti|tle'],
  ['> > [!my-own]+|', '> > [!warning]+|'],
  ['  te|xt', '  > [!warning] te|xt'],
  ['> quo|te\r\n', '> [!warning] quo|te\r\n'],
])('a warning out of %j', (before, result) => {
  expect(after(before, (view) => setCalloutType(view, 'warning'))).toBe(result);
});

function item(id: string): SlashItem {
  const found = slashItems.find((candidate) => candidate.id === id);
  if (!found) throw new Error(`No item ${id}`);
  return found;
}

test.each([
  ['h2', 'a\n/h2|', 'a\n## |'],
  ['bullet', 'some /li| words', 'some \n- | words'],
  ['divider', 'a /d| b', 'a \n\n---\n| b'],
  ['divider', 'a\r\n/d|\r\nb', 'a\r\n\r\n---\r\n|\r\nb'],
  ['code', 'a\r\n/code|\r\nb', 'a\r\n```|\r\n\r\n```\r\nb'],
  ['callout.tip', 'a\r\n/tip|\r\nb', 'a\r\n> [!tip] |\r\n\r\nb'],
  ['details', 'a /det| b', 'a \n<details>\n<summary>|</summary>\n\n</details>\n\n b'],
  ['task', '/task|\n- [ ] a', '- [ ] |\n- [ ] a'],
  ['task', '/task|\na', '- [ ] |\n\na'],
  ['quote', 'a\n/qu|\n> b', 'a\n> |\n\n> b'],
  ['link', 'see /link|', 'see [[|]]'],
  ['bold', 'so /b|', 'so **|**'],
  ['footnote', '/foot|', '[^1]\n\n[^1]: |'],
  ['footnote', 'a /f| b[^3]\r\n\r\n[^3]: c', 'a [^4] b[^3]\r\n\r\n[^3]: c\r\n\r\n[^4]: |'],
])('the "/" menu inserts %s in %j', (id, before, result) => {
  const insert = (view: EditorView) => {
    const { head } = view.state.selection.main;
    insertSnippet(view, item(id), { from: view.state.sliceDoc(0, head).lastIndexOf('/'), to: head });
  };
  expect(after(before, insert)).toBe(result);
});

test('a file takes the place that its item has for it, and a block gets an id of its own', () => {
  expect(after('a |b', (view) => insertSnippet(view, item('filelink'), null, "$& 'x'.pdf"))).toBe("a [[$& 'x'.pdf]]|b");
  expect(after('a| b\r\nc', (view) => insertSnippet(view, item('blockid')))).toMatch(/^a b \^[0-9a-z]{6}\|\r\nc$/);
});

test('the items used last are remembered, each once', () => {
  for (const id of ['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'code', 'h4']) rememberInsertRecent(id);
  expect(userState().insertRecents).toEqual(['h4', 'code', 'h6', 'h5', 'h3', 'h2']);
});

test.each([
  ['# Ti|tle', { block: 'h1', marks: 0 }],
  ['## |', { block: 'h2' }],
  ['a **b *c|***', { block: 'paragraph', marks: 3 }],
  ['> [!faq]- a|', { block: 'callout', callout: 'question' }],
  ['- [x] a|', { block: 'task' }],
  ['---\na: |1\n---\n', { block: 'frontmatter' }],
  [
    '```TS title\r\nlet |a\r\n```',
    { block: 'code', fence: { lang: 'ts title', from: 0, to: 23, bodyFrom: 13, bodyTo: 18 } },
  ],
  ['|', { block: 'paragraph', empty: true, fence: null }],
])('the format at the caret of %j', async (text, format) => {
  open(text).focus();
  await expect.poll(() => formatState.value).toMatchObject(format);
});

const selectFirst = (letters: number) => userEvent.keyboard(`{Shift>}${'{ArrowRight}'.repeat(letters)}{/Shift}`);

test('a bar stands at the selected text while the editor has the focus, and formats it', async () => {
  const view = open('some words to choose', [formatStateListener(), stylerExtension({ enabled: () => true })]);
  const place = view.dom.style;
  const bar = page.getByRole('toolbar', { name: 'Format' });
  view.focus();
  expect(bar.query()).toBeNull();

  // There is no room above it, nor to the left.
  await selectFirst(4);
  await expect.element(bar).toBeVisible();
  const edges = () => {
    const { left, top, bottom } = bar.element().getBoundingClientRect();
    const line = view.contentDOM.getBoundingClientRect();
    return { left, below: top > line.bottom, above: bottom < line.top };
  };
  expect(edges()).toEqual({ left: 8, below: true, above: false });
  place.marginTop = '200px';
  view.requestMeasure();
  await expect.poll(edges).toEqual({ left: 8, below: false, above: true });

  await userEvent.click(page.getByRole('button', { name: 'Bold' }));
  expect(marked(view)).toBe('**‹some›** words to choose');
  await expect.element(page.getByRole('button', { name: 'Bold' })).toHaveAttribute('aria-pressed', 'true');
  await userEvent.click(page.getByRole('button', { name: 'Link' }));
  expect(marked(view)).toBe('**[[‹some›]]** words to choose');
  view.contentDOM.blur();
  await expect.poll(() => bar.query()).toBeNull();
});

test('where the formats are off, there is no bar, and their keys are left to others', async () => {
  const others = keymap.of([{ key: 'Mod-b', run: (view) => insertSnippet(view, item('tag')) }]);
  const view = open('words', [stylerExtension({ enabled: () => false }), others]);
  view.focus();
  await selectFirst(2);
  await userEvent.keyboard('{Control>}b{/Control}');
  expect(marked(view)).toBe('wo#|rds');
  expect(document.querySelector('.orvu-styler')).toHaveAttribute('data-open', 'false');
});
