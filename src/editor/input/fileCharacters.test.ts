import { isolateHistory } from '@codemirror/commands';
import { type EditorView, runScopeHandlers } from '@codemirror/view';
import { afterEach, expect, test } from 'vitest';
import { createEditor, type EditorHandle } from '../setup/createEditor';

const open = new Set<EditorHandle>();

function edit(doc: string): EditorView {
  const editor = createEditor({ doc, editable: true, parent: document.body });
  open.add(editor);
  return editor.view;
}

afterEach(() => {
  for (const editor of open) editor.destroy();
  open.clear();
});

const textOf = (view: EditorView) => view.state.doc.toString();
const typeText = (view: EditorView, text: string) =>
  view.dispatch(view.state.replaceSelection(text), { userEvent: 'input.type' });

/** "Control+ArrowLeft" as the editor's key bindings get it. */
function press(view: EditorView, keys: string): void {
  const [key = '', ...modifiers] = keys.split('+').reverse();
  const held = Object.fromEntries(modifiers.map((name) => [`${name.toLowerCase()}Key`, true]));
  runScopeHandlers(view, new KeyboardEvent('keydown', { key, ctrlKey: held.controlKey, ...held }), 'editor');
}

const keys = [
  ...['Enter', 'Enter', 'Backspace', 'Delete', 'End', 'ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'],
  ...['Shift+ArrowRight', 'Shift+ArrowLeft', 'Shift+ArrowDown', 'Shift+End', 'Control+Backspace', 'Control+Delete'],
  ...['Alt+ArrowUp', 'Alt+ArrowDown', 'Tab', 'Control+z', 'Control+y'],
];

/** Where the selection would be if line ends were one character. */
function selectionIn({ state }: EditorView): number[] {
  const { anchor, head } = state.selection.main;
  return [anchor, head].map((position) => state.doc.sliceString(0, position).replaceAll('\r', '').length);
}

test.each([1, 2, 3])('every key does the same in a file with Windows line ends, run %i', (seed) => {
  const text = 'one two\n\n- three\n- four (five)\n\n> six\n\tseven\n';
  const plain = edit(text);
  const windows = edit(text.replaceAll('\n', '\r\n'));
  let random = seed;
  const done: string[] = [];
  // A text of one line has no line end that a new one could be like.
  for (let step = 0; step < 120 && plain.state.doc.lines > 1; step++) {
    random = (random * 48271) % 2147483647;
    const key = keys[random % (keys.length + 6)];
    for (const view of [plain, windows]) {
      if (key) press(view, key);
      else typeText(view, 'x');
      view.dispatch({ annotations: isolateHistory.of('full') });
    }
    done.push(key ?? 'x');
    const story = done.slice(-4).join(' ');
    expect([story, textOf(windows)]).toEqual([story, textOf(plain).replaceAll('\n', '\r\n')]);
    expect([story, ...selectionIn(windows)]).toEqual([story, ...selectionIn(plain)]);
  }
});

test.each([
  ['a letter at the end of a line', 'a\r\nb\nc', 1, 'x', 'ax\r\nb\nc'],
  ['a new line is like the ones around it', 'a\r\nb\nc', 1, '\n', 'a\r\n\r\nb\nc'],
  ['also where the file is mixed', 'a\r\nb\nc', 4, '\n', 'a\r\nb\n\nc'],
  ['and in the last line', 'a\r\nb', 4, '\n', 'a\r\nb\r\n'],
  ['a byte-order mark stays in front', '\uFEFFa', 0, 'x', '\uFEFFxa'],
])('%s', (_, doc, at, typed, after) => {
  const view = edit(doc);
  expect(textOf(view)).toBe(doc);
  view.dispatch({ selection: { anchor: at } });
  typeText(view, typed);
  expect(textOf(view)).toBe(after);
  expect(view.contentDOM.querySelector('.cm-specialChar')).toBeNull();
});

test('what is pasted takes the line ends of the text, what is copied leaves them', () => {
  const view = edit('a\r\nb\r\n');
  const carry = new DataTransfer();
  const clipboard = (type: string) =>
    view.contentDOM.dispatchEvent(new ClipboardEvent(type, { clipboardData: carry, bubbles: true, cancelable: true }));
  view.focus();
  view.dispatch({ selection: { anchor: 0, head: view.state.doc.length } });
  clipboard('copy');
  expect(carry.getData('text/plain')).toBe('a\nb\n');
  carry.setData('text/plain', 'c\nd\r\n');
  clipboard('paste');
  expect(textOf(view)).toBe('c\r\nd\r\n');
});
