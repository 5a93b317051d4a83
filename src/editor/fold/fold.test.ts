/*
 * Checks folding in a live editor by writing its state as plain text: "|" is where the caret goes
 * in, "…" is a stretch that is hidden. A test builds a view, acts on it through a command, a
 * dispatched edit or real keys and presses, and then reads the fold field back through `shown`.
 * What a fold covers depends on how far the text is parsed, so some tests poll, some starve the
 * parser, and the last one opens a note too long to be parsed at once.
 */
import { undo } from '@codemirror/commands';
import { syntaxTree } from '@codemirror/language';
import type { EditorView } from '@codemirror/view';
import { describe, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { starveParser } from '../../../tests/support/starveParser';
import { tapMiddle } from '../../../tests/support/tapAt';
import { testEditor } from '../../../tests/support/testEditor';
import { livePreviewDecorations } from '../preview/livePreview';
import { createEditor } from '../setup/createEditor';
import { foldAll, foldAtCursor, toggleFoldAt, unfoldAll } from './foldCommands';
import { foldField } from './foldField';

const open = (doc: string): EditorView => testEditor({ doc, extensions: foldField });

/** The text with what is folded as "…". */
function shown({ state }: EditorView): string {
  let text = '';
  let end = 0;
  // A fold inside a fold has no decoration of its own, so the ranges come in order without overlap
  // and `end` can simply move on. Folded, "## B\ntext" has the range 5 to 9, which gives "## B\n"
  // and then "…".
  state.field(foldField).deco.between(0, state.doc.length, (from, to) => {
    text += `${state.sliceDoc(end, from)}…`;
    end = to;
  });
  return text + state.sliceDoc(end);
}

/** Places the caret at "|" in the text. */
function openAt(text: string): EditorView {
  // The text must hold a "|": without one, `indexOf` gives -1, which is no position in a document.
  const view = open(text.replace('|', ''));
  view.dispatch({ selection: { anchor: text.indexOf('|') } });
  return view;
}

const withCaret = (view: EditorView) => {
  const { doc, selection } = view.state;
  return `${doc.sliceString(0, selection.main.head)}|${doc.sliceString(selection.main.head)}`;
};

// Headers are first looked for line by line, without the syntax tree, so the one in the code block
// is marked too and dropped once the tree shows no quote there. A "\r" counts as the last letter
// of its line and is hidden with it, which is why a bare "\n" follows the "…".
test.each([
  ['> [!faq]- Questions\n> a\n> b\n\nc', '> [!faq]- Questions\n…\n\nc'],
  ['> [!faq]+ Questions\n> a', '> [!faq]+ Questions\n> a'],
  ['> [!faq] Questions\n> a', '> [!faq] Questions\n> a'],
  ['> a\n> > [!tip]- b\n> > c\n>\n> d', '> a\n> > [!tip]- b\n…\n>\n> d'],
  ['> [!tip]- a\r\n> b\r\nc\r\n\r\nd', '> [!tip]- a\r\n…\n\r\nd'],
  ['```\n> [!tip]- a\n> b\n```', '```\n> [!tip]- a\n> b\n```'],
  ['', ''],
])('a note opens with its collapsed callouts folded: %j', async (doc, folded) => {
  const view = open(doc);
  // A callout that isn't parsed to its end hides nothing yet, so the fold may come a little later.
  await expect.poll(() => shown(view)).toBe(folded);
});

// `null` means that nothing can be folded: a heading in a list doesn't count, nor does one with
// only a blank line below. Otherwise the caret's own line comes first, then a callout around it,
// then the nearest heading whose section holds it. A callout without "+" or "-" is passed over, so
// "# A" folds instead.
test.each([
  ['## B|\ntext\n\n## C', '## B\n…\n\n## C'],
  ['## B|\ntext\n### D\nmore\n# A\nend', '## B\n…\n# A\nend'],
  ['|B\n---\ntext', 'B\n---\n…'],
  ['## B|\r\ntext\r\n\r\n## C', '## B\r\n…\n\r\n## C'],
  ['# A\none\n## B\ntw|o', '# A\none\n## B\n…'],
  ['> [!tip]+ a\n> b|\n\nc', '> [!tip]+ a\n…\n\nc'],
  ['# A\n> [!tip] a\n> b|', '# A\n…'],
  ['- # a\n  b|', null],
  ['a\n\n## B|', null],
  ['## B|\n\n## C', null],
  ['|', null],
])('folding where the caret is: %j', (text, folded) => {
  const view = openAt(text);
  const doc = view.state.doc.toString();
  expect(foldAtCursor(view)).toBe(folded !== null);
  expect(shown(view)).toBe(folded ?? doc);
  expect(view.state.doc.toString()).toBe(doc);
  if (folded === null) return;
  // The caret has left what is hidden, and the same command opens the fold again.
  expect(foldAtCursor(view)).toBe(true);
  expect(shown(view)).toBe(doc);
});

test('all headings or all callouts are folded at once, and everything is unfolded', () => {
  const doc = '# Title\na\n## B\nb\n> [!tip]+ c\n> d\n\n- > [!tip]- e\n  > f';
  const view = open(doc);
  // The callout in the list is folded from the start.
  unfoldAll(view);
  expect(shown(view)).toBe(doc);
  foldAll(view, 'callout');
  expect(shown(view)).toBe('# Title\na\n## B\nb\n> [!tip]+ c\n…\n\n- > [!tip]- e\n…');
  // Without the exclusion "# Title" would hide everything. The callouts keep their marks inside
  // the folded "## B", and `unfoldAll` has to reach those as well.
  foldAll(view, 'heading', (line) => line === 0);
  expect(shown(view)).toBe('# Title\na\n## B\n…');
  unfoldAll(view);
  expect(shown(view)).toBe(doc);
});

test.each(['\n', '\r\n'])('arrow keys step over a fold, with line ends %j', async (end) => {
  const text = ['## B', 'one', 'two', '', '## C'].join(end);
  const view = openAt(`|${text}`);
  toggleFoldAt(view, 0);
  view.focus();
  const lineOfCaret = () => view.state.doc.lineAt(view.state.selection.main.head).number;
  const lines: number[] = [];
  for (const key of ['ArrowDown', 'ArrowUp', 'End', 'ArrowRight', 'ArrowLeft']) {
    await userEvent.keyboard(`{${key}}`);
    lines.push(lineOfCaret());
  }
  expect(lines).toEqual([4, 1, 1, 4, 1]);
  expect(view.state.selection.main.head).toBe(4);
  expect(shown(view)).toContain('…');
});

test('a fold opens when a caret is put into it, or when its line is no heading any more', () => {
  const view = open('## B\none\n\n## C\ntwo');
  foldAll(view, 'heading');
  // The hidden text runs from 5 to 8. A caret at 7 is on neither edge, so it isn't moved across
  // the fold but opens it.
  view.dispatch({ selection: { anchor: 6, head: 7 }, userEvent: 'select.search' });
  expect(shown(view)).toBe('## B\none\n\n## C\n…');
  // Takes out "## " and leaves the start of the line, so the mark survives the deletion and goes
  // only because the line can't be folded any more.
  view.dispatch({ changes: { from: 10, to: 13 }, userEvent: 'delete' });
  expect(shown(view)).toBe('## B\none\n\nC\ntwo');
});

test('a callout folds when it becomes a collapsed one, and stays open for whoever opened it', async () => {
  const view = openAt('> [!tip]| Ideas\n> one\n\nend');
  view.focus();
  await userEvent.keyboard('-');
  expect(shown(view)).toBe('> [!tip]- Ideas\n…\n\nend');
  toggleFoldAt(view, 0);
  // The header's text changes, but its line was a collapsed callout before the edit, so it doesn't
  // count as new.
  await userEvent.keyboard('{End}!');
  expect(shown(view)).toBe('> [!tip]- Ideas!\n> one\n\nend');

  const pasted = '> [!faq]- Why\n> So\n\n';
  view.dispatch({
    changes: { from: 0, insert: pasted },
    selection: { anchor: pasted.length },
    userEvent: 'input.paste',
  });
  expect(shown(view)).toBe('> [!faq]- Why\n…\n\n> [!tip]- Ideas!\n> one\n\nend');
  // The pasted header's mark has to go with its line; otherwise it would land on the callout below
  // and fold it.
  undo(view);
  expect(shown(view)).toBe('> [!tip]- Ideas!\n> one\n\nend');
});

describe('on a phone that is too busy to parse in time', () => {
  test('a collapsed callout in a quote is folded', () => {
    starveParser();
    expect(shown(open('> a\n> > [!tip]- b\n> > c\n>\n> d'))).toBe('> a\n> > [!tip]- b\n…\n>\n> d');
  });

  test('a fold that turns out to hold the caret opens', () => {
    const view = openAt('a\n\n## B|\none');
    // This comes before the parser is starved, as a heading folds only when the end of its section
    // is known.
    toggleFoldAt(view, 3);
    starveParser();
    // The caret is now at 8, on a blank line right below the heading, where the section begins.
    view.dispatch(view.state.replaceSelection('\n'));
    expect(shown(view)).toBe('a\n\n## B\n\none');
  });
});

test('what is written at the end of a folded heading stays in sight, and none of it is lost', async () => {
  const view = openAt('## B|\none');
  toggleFoldAt(view, 0);
  view.focus();
  await userEvent.keyboard('{Enter}two');
  expect(withCaret(view)).toBe('## B\ntwo|\none');
  expect(shown(view)).toBe('## B\ntwo\none');
});

// A press that counted twice would fold and unfold again, and the "…" would never stay.
test.each([
  ['a mouse', (element: Element) => userEvent.click(element)],
  ['a finger', tapMiddle],
  ['a screen reader', async (element: HTMLElement) => element.click()],
])('%s presses the signs once, and the text does not get the focus', async (_, press) => {
  const extensions = livePreviewDecorations({ path: 'a.md', resolve: () => null, onNavigate: () => {} });
  const doc = 'a\n\n## B\none\n\n## C';
  const view = testEditor({ doc, extensions });
  const button = async (name: string) => {
    // `exact` keeps "Fold" from matching "Unfold".
    await expect.element(page.getByRole('button', { name, exact: true }).first()).toBeInTheDocument();
    return page.getByRole('button', { name, exact: true }).first().element() as HTMLElement;
  };
  const sign = await button('Fold');
  await press(sign);
  await expect.poll(() => shown(view)).toBe('a\n\n## B\n…\n\n## C');
  // The same element as before the press: the sign is updated in place, not replaced.
  expect(sign.ariaExpanded).toBe('false');
  await press(await button('Unfold'));
  await expect.poll(() => shown(view)).toBe(doc);
  expect(view.hasFocus).toBe(false);
});

test('in a very long note a section folds once its end is known, and stays so while someone writes far above', () => {
  const doc = `# A\n\n${'some words\n\n'.repeat(80_000)}# B\ntext\n\n# C\nend`;
  const { view, destroy } = createEditor({ doc, editable: true, extensions: foldField, parent: document.body });
  onTestFinished(destroy);
  const fold = view.state.doc.toString().indexOf('# B');
  expect(syntaxTree(view.state).length).toBeLessThan(fold);
  // Each try parses a bit further and changes nothing until the section's end is known. The loop
  // must stop at the first "…", since one more call would unfold it.
  for (let tries = 0; tries < 50 && !shown(view).includes('…'); tries++) toggleFoldAt(view, fold);
  for (let letters = 0; letters < 20; letters++) {
    view.dispatch({ changes: { from: 4, insert: 'a' }, userEvent: 'input.type' });
    // Checked right after each letter, without polling, so that a fold which opens for just a
    // moment is noticed.
    expect(shown(view).endsWith('\n# B\n…\n\n# C\nend')).toBe(true);
  }
});
