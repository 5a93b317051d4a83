import { undo } from '@codemirror/commands';
import { type Extension, Prec } from '@codemirror/state';
import { type EditorView, keymap } from '@codemirror/view';
import { expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { testEditor } from '../../../tests/support/testEditor';
import { livePreviewDecorations } from '../preview/livePreview';

// CodeMirror asks once, when it is loaded.
vi.hoisted(() => {
  Object.defineProperty(navigator, 'userAgent', { value: `${navigator.userAgent} Android 14` });
});

/** Opens a text with the caret at "¦". */
function open(text: string, keys: Extension = []): EditorView {
  const preview = livePreviewDecorations({ path: 'Note.md', resolve: () => null, onNavigate: () => {} });
  const view = testEditor({ doc: text.replace('¦', ''), extensions: [keys, preview] });
  expect(view.contentDOM).toHaveProperty('editContext', expect.anything());
  view.focus();
  view.dispatch({ selection: { anchor: text.indexOf('¦') } });
  return view;
}

async function compose(word: string): Promise<void> {
  for (let end = 1; end <= word.length; end += 1) {
    const text = word.slice(0, end);
    await cdp().send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
  }
}

const write = (text: string) => cdp().send('Input.insertText', { text });

const nextFrame = () => new Promise(requestAnimationFrame);

test('Enter is there, however soon a letter follows', async () => {
  const view = open('- milk¦');
  // No frame is drawn between the two.
  vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0);
  await userEvent.keyboard('{Enter}');
  await write('bread');
  vi.restoreAllMocks();
  expect(view.state.doc.toString()).toBe('- milk\n- bread');
});

test('a word that the page completes is not written over', async () => {
  const view = open('see ¦ and');
  await compose('gar');
  const changes = { from: 4, to: 7, insert: 'Garden' };
  view.dispatch({ changes, selection: { anchor: 10 }, userEvent: 'input.complete' });
  await write('.');
  expect(view.state.doc.toString()).toBe('see Garden. and');
});

test('a word whose line a sync takes away is not written over the next one', async () => {
  const view = open('a\n- tea¦\n| b | c |');
  await compose('pot');
  view.dispatch({ changes: { from: 2, to: 11 } });
  expect(view.state.doc.toString()).toBe('a\n| b | c |');
  await compose('pots');
  await write('pots');
  expect(view.state.doc.toString()).toBe('a\npots| b | c |');
});

test.each([
  ['above it', '', 'cbaone\n駅はteapot'],
  ['in its sentence', 'one\n駅', 'one\n駅cbaはteapot'],
  ['right before it', 'one\n駅は', 'one\n駅はcbateapot'],
  ['right behind it', 'one\n駅はte', 'one\n駅はteapotcba'],
])('a word goes on while others write %s', async (_, before, expected) => {
  const view = open('one\n駅は¦');
  await compose('te');
  for (const insert of 'abc') view.dispatch({ changes: { from: before.length, insert } });
  // The keyboard takes a letter back first.
  await compose('teapot');
  await write('teapot');
  expect(view.state.doc.toString()).toBe(expected);
});

test('letters that follow soon after a tap beside a widget stay in their order', async () => {
  const view = open('a¦');
  const line = view.contentDOM.querySelector('.cm-line');
  // Such a tap tells of two places in the DOM, which are one in the text.
  for (const node of [line, line?.firstChild ?? null]) {
    await nextFrame();
    document.getSelection()?.collapse(node, 1);
  }
  for (const letter of 'bcd') {
    await nextFrame();
    await write(letter);
  }
  expect(view.state.doc.toString()).toBe('abcd');
});

test('a word that begins right behind the properties gets a line of its own', async () => {
  const view = open('---\na: b\n---¦');
  await compose('Tea');
  await write('Tea');
  expect(view.state.doc.toString()).toBe('---\na: b\n---\nTea');
});

test('all that is selected is written over once, behind the properties', async () => {
  const view = open('---\na: b\n---\nold text¦');
  view.dispatch({ selection: { anchor: 0, head: view.state.doc.length } });
  await compose('Tea');
  await write('Tea');
  expect(view.state.doc.toString()).toBe('---\na: b\n---\nTea');
  undo(view);
  expect(view.state.doc.toString()).toBe('---\na: b\n---\nold text');
});

test('a Windows line end is deleted by the key for it', async () => {
  const view = open('a\r\n¦b', Prec.high(keymap.of([{ key: 'Backspace', run: () => true }])));
  await userEvent.keyboard('{Backspace}');
  expect(view.state.doc.toString()).toBe('a\r\nb');
});
