import '../../design/tokens.css';
import '../../design/sheets/content.css';
import { type EditorView, runScopeHandlers } from '@codemirror/view';
import { expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { testEditor } from '../../../tests/support/testEditor';
import { livePreviewDecorations } from './livePreview';

/** Opens a text where "¦" is the caret, or two of them hold what is selected. */
function open(before: string, lineEnd: string): EditorView {
  const [start = '', selected = '', ...rest] = before.replaceAll('\n', lineEnd).split('¦');
  const end = rest.length > 0 ? rest.join('') : selected;
  const view = testEditor({
    doc: rest.length > 0 ? start + selected + end : start + end,
    extensions: livePreviewDecorations({ path: 'Note.md', resolve: () => null, onNavigate: () => {} }),
  });
  view.dispatch({ selection: { anchor: start.length, head: start.length + (rest.length > 0 ? selected.length : 0) } });
  return view;
}

/** What becomes of a text when a key is pressed. */
function press(before: string, key: string, lineEnd: string): string {
  const view = open(before, lineEnd);
  if (key.length === 1) view.dispatch(view.state.replaceSelection(key), { userEvent: 'input.type' });
  else
    runScopeHandlers(
      view,
      new KeyboardEvent('keydown', { key: key.replace('Ctrl+', ''), ctrlKey: key.startsWith('Ctrl+') }),
      'editor',
    );
  const text = view.state.doc.toString();
  const { head } = view.state.selection.main;
  return `${text.slice(0, head)}¦${text.slice(head)}`.replaceAll(lineEnd, '\n');
}

test.each([
  ['a second Enter ends a list, with a free line between', '- a\n- ¦', 'Enter', '- a\n\n¦'],
  ['one in a quote, too', '> - [ ] a\n> - [ ] ¦', 'Enter', '> - [ ] a\n>\n> ¦'],
  ['an inner list goes on with the outer one', '- a\n  - b\n  - ¦', 'Enter', '- a\n  - b\n- ¦'],
  ['Enter before a heading makes room above it', 'a\n## ¦b', 'Enter', 'a\n\n## ¦b'],
  ['Enter beside a link leaves it whole', 'a [[b¦]] c', 'Enter', 'a [[b]]\n¦c'],
  ['and a line its name', 'a¦ ^id', 'Enter', 'a ^id\n¦'],
  ['Backspace takes away an empty item', '- a\n  - ¦', 'Backspace', '- a\n¦'],
  ['the mark of an item, whose text goes on with the one above', '- [ ] a\n\n- [ ] ¦b', 'Backspace', '- [ ] a\n\n  ¦b'],
  ['and then the line end', '- a\n  ¦b', 'Backspace', '- a¦b'],
  ['in a quote at once', '> a\n> ¦b', 'Backspace', '> a¦b'],
  ['the kind of a callout', '> [!tip]- ¦a\n> b', 'Backspace', '> ¦a\n> b'],
  ['a line above, from before the mark of a heading', 'a\n\n¦## b', 'Backspace', 'a\n¦## b'],
  ['a rule above', 'a\n\n---\n¦b', 'Backspace', 'a\n\n¦b'],
  ['Home never leads before the marks of a line', '- ¦a', 'Home', '- ¦a'],
  ['Backspace deletes the letter that is seen', 'a **bc**¦ d', 'Backspace', 'a **b¦** d'],
  ['behind an address, too', '[ab](https://x.org "c")¦', 'Backspace', '[a¦](https://x.org "c")'],
  ['and before words with an address', 'ab[[c|¦d]]', 'Backspace', 'a¦[[c|d]]'],
  ['Delete does so the other way', 'a ¦**bc**', 'Delete', 'a **¦c**'],
  [
    'a whole word behind a link leaves its address alone',
    '[a](https://x.org) ¦b',
    'Ctrl+Backspace',
    '[a](https://x.org)¦b',
  ],
  ['marks that hold nothing go together', 'a ==¦== b', 'Backspace', 'a ¦ b'],
  ['as do those of selected words', 'a ***¦bc¦***', 'Backspace', 'a ¦'],
  ['words that are written over keep their look', 'a ***¦bc¦***', 'd', 'a ***d¦***'],
  ['what is left of them stays bold', 'a¦b **c¦d**', 'Backspace', 'a¦**d**'],
  ['and a link', 'a [b¦c](d.md) e¦f', 'g', 'a [bg¦](d.md)f'],
  [
    'hidden properties stay when the first letter is at the start',
    '---\na: 1\n---\n¦b',
    'Backspace',
    '---\na: 1\n---\n¦b',
  ],
  ['and when all text is written over', '¦---\na: 1\n---\nb¦', 'c', '---\na: 1\n---\nc¦'],
])('%s', (_, before, key, after) => {
  expect(press(before, key, '\n')).toBe(after);
  expect(press(before, key, '\r\n')).toBe(after);
});

test.each([
  ['a word without its marks', '**¦a¦**', 'a'],
  ['more with both halves of them', '**a ¦b** c¦', '**b** c'],
  ['nothing of marks beside it', '**a¦** b ¦[c](d.md)', ' b '],
  ['the mark of the first item', 'a\n- [ ] ¦b\n- [ ] c¦', '- [ ] b\n- [ ] c'],
])('a copy has %s', (_, text, copy) => {
  const clipboardData = new DataTransfer();
  const copied = new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true });
  const view = open(text, '\r\n');
  view.focus();
  view.contentDOM.dispatchEvent(copied);
  expect(clipboardData.getData('text/plain')).toBe(copy);
});

test('items that are pasted into an empty one follow it', () => {
  const view = open('- a\n- ¦', '\n');
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', '- b\n- c');
  const pasted = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  view.contentDOM.dispatchEvent(pasted);
  expect(view.state.doc.toString()).toBe('- a\n- b\n- c');
});

test('what is typed over drawn marks stays in its line', async () => {
  const view = open('- ¦a **b¦** c', '\n');
  view.focus();
  await userEvent.keyboard('d');
  expect(view.state.doc.toString()).toBe('- d c');
});

test.each([
  ['an empty task', '- [ ] ¦'],
  ['a blank that is left of a deleted word', '- ¦ a'],
  ['a name behind another one', '[[a|¦b]] c'],
  ['words behind a link', '[a](b.md)¦c'],
])('a keyboard composes at %s', async (_, text) => {
  const view = open(text, '\n');
  view.focus();
  for (const composed of ['x', 'xy', 'xyz']) {
    await cdp().send('Input.imeSetComposition', {
      text: composed,
      selectionStart: composed.length,
      selectionEnd: composed.length,
    });
    await vi.waitFor(() => expect(view.state.doc.toString()).toBe(text.replace('¦', composed)));
  }
  await cdp().send('Input.insertText', { text: 'xyz' });
  expect(view.state.doc.toString()).toBe(text.replace('¦', 'xyz'));
});
