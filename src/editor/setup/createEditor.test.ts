import type { EditorView } from '@codemirror/view';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { starveParser } from '../../../tests/support/starveParser';
import { languageForPath } from '../code/codeLanguages';
import { createEditor, type EditorHandle, type EditorOptions } from './createEditor';
import { setDocHandler } from './setDocHandler';
import { warmUpEditor } from './warmUpEditor';

function open(doc: string, options: Partial<EditorOptions> = {}): EditorHandle {
  const editor = createEditor({ doc, editable: true, parent: document.body, ...options });
  onTestFinished(editor.destroy);
  return editor;
}

const textOf = ({ state }: EditorView) => state.doc.toString();

/** The classes of the first piece of text that reads so. */
function classesOf(view: EditorView, text: string): string[] {
  const pieces = [...view.contentDOM.querySelectorAll('.cm-line span')];
  return (pieces.find((piece) => piece.textContent === text)?.className ?? '').split(' ').sort();
}

test('a text is read as a note, or as what it is said to be', async () => {
  const doc = '# a ==b== [[c]]\n```json\n{"d": 1}\n```';
  const { view } = open(doc);
  await vi.waitFor(() => expect(classesOf(view, 'b')).toEqual(['orvu-t-heading', 'orvu-t-highlight']));
  expect(classesOf(view, 'c')).toContain('orvu-t-link');
  await vi.waitFor(() => expect(classesOf(view, '"d"')).toContain('orvu-t-prop'));

  expect(open(doc, { language: null }).view.contentDOM.querySelector('.cm-line span')).toBeNull();

  const code = open('let d = 1;', { language: languageForPath('a.ts') }).view;
  await vi.waitFor(() => expect(classesOf(code, 'let')).toEqual(['orvu-t-keyword']));
});

test('a new text keeps the caret where that is still in the text', () => {
  const { view, setDoc } = open('a long text');
  view.dispatch({ selection: { anchor: 8 } });
  setDoc('another long text');
  expect(view.state.selection.main.head).toBe(8);
  setDoc('short');
  expect(view.state.selection.main.head).toBe(5);

  const shared: string[] = [];
  setDocHandler(view, (text) => shared.push(text));
  setDoc('theirs');
  setDocHandler(view, null);
  expect([textOf(view), shared]).toEqual(['short', ['theirs']]);
});

test.each(['\n', '\r\n'])('a person taps behind a line and goes on with a list, line ends %j', async (end) => {
  const { view } = open(`- one${end}${end}last`);
  await userEvent.click(page.getByText('one'), { position: { x: 200, y: 8 } });
  await userEvent.keyboard('!{Enter}two{Enter}{Enter}three{Backspace}');
  expect(textOf(view)).toBe(['- one!', '- two', '', 'thre', '', 'last'].join(end));
});

test('a phone that is too busy to parse in time still shows a list, and goes on with it', async () => {
  starveParser();
  const { view } = open('first\n\nsecond\n\n- **one**');
  expect(classesOf(view, 'one')).toContain('orvu-t-strong');
  view.focus();
  await userEvent.keyboard('{Control>}{End}{/Control}!{Enter}two{Enter}{Enter}three');
  expect(textOf(view)).toBe('first\n\nsecond\n\n- **one**!\n- two\n\nthree');
});

test('brackets close themselves, apostrophes are letters', async () => {
  const { view } = open('');
  view.focus();
  // The keyboard of the tests takes "[[" for one bracket.
  await userEvent.keyboard("[[[[a] ('90s");
  expect(textOf(view)).toBe("[[a] ('90s)]");
});

test('the caret stands still while someone writes, and blinks at rest', async () => {
  const { view } = open('a');
  view.focus();
  const blinks = () => view.scrollDOM.querySelector('.cm-cursorLayer')?.getAnimations().length;
  await vi.waitFor(() => expect(blinks()).toBe(1));
  await userEvent.keyboard('b');
  expect(blinks()).toBe(0);
  await vi.waitFor(() => expect(blinks()).toBe(1));
});

test('a text that is only read can be selected and not changed', async () => {
  const { view } = open('read me', { editable: false });
  await userEvent.click(page.getByText('read me'));
  await userEvent.keyboard('x');
  expect([textOf(view), view.contentDOM.isContentEditable]).toEqual(['read me', false]);
});

test('a warm-up leaves the page and the caret as they were', () => {
  const { view } = open('a');
  view.focus();
  const before = document.body.innerHTML;
  warmUpEditor([]);
  expect(document.body.innerHTML).toBe(before);
  expect(view.hasFocus).toBe(true);
});

test('a fast finger finds the text drawn, and a letter goes through the lines in sight only', async () => {
  // A browser in which other tests run may have no idle time for a minute.
  const idle = { didTimeout: false, timeRemaining: () => 50 };
  vi.stubGlobal('requestIdleCallback', (run: IdleRequestCallback) => setTimeout(() => run(idle)));
  vi.stubGlobal('cancelIdleCallback', clearTimeout);
  onTestFinished(() => void vi.unstubAllGlobals());
  const { view } = open('A line of a long note\n\n'.repeat(300));
  const drawnLines = () => view.contentDOM.querySelectorAll('.cm-line').length;
  await vi.waitFor(() => expect(drawnLines()).toBeGreaterThan(150));
  view.focus();
  await vi.waitFor(() => expect(drawnLines()).toBeLessThan(100));
  view.contentDOM.blur();
  scrollTo(0, document.documentElement.scrollHeight);
  await vi.waitFor(() => expect([view.viewport.to, drawnLines() > 150]).toEqual([view.state.doc.length, true]));
});
