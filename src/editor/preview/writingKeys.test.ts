import '../../design/tokens.css';
import '../../design/sheets/content.css';
import { EditorSelection } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { starveParser } from '../../../tests/support/starveParser';
import { tapAt } from '../../../tests/support/tapAt';
import { testEditor } from '../../../tests/support/testEditor';
import { toggleInlineMark } from '../format/inlineMarks';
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

/** A text with "¦" at its caret. */
function withCaret({ state }: EditorView): string {
  const { head } = state.selection.main;
  return `${state.sliceDoc(0, head)}¦${state.sliceDoc(head)}`;
}

/** What becomes of a text when keys are pressed, with blanks between them. */
function press(before: string, keys: string, lineEnd: string): string {
  const view = open(before, lineEnd);
  for (const key of keys.split(' ')) {
    const shiftKey = key.startsWith('Shift+');
    if (key.length === 1) view.dispatch(view.state.replaceSelection(key), { userEvent: 'input.type' });
    else view.contentDOM.dispatchEvent(new KeyboardEvent('keydown', { key: key.replace('Shift+', ''), shiftKey }));
  }
  return withCaret(view).replaceAll(lineEnd, '\n');
}

test.each([
  ['Enter goes on with a list', '- [x] a¦\nb', 'Enter', '- [x] a\n- [ ] ¦\nb'],
  ['and counts on', '1. a¦\n2. b', 'Enter', '1. a\n2. ¦\n3. b'],
  [
    'what an item holds stays in it when its number grows',
    '8. a¦\n9. b\n   - c',
    'Enter',
    '8. a\n9. ¦\n10. b\n    - c',
  ],
  ['a new one takes that over', '9. a¦\n   - b\n10. c', 'Enter', '9. a\n10. ¦\n    - b\n11. c'],
  ['a line more is no new item', '1. a\n   b¦\n2. c', 'Enter', '1. a\n   b\n   ¦\n2. c'],
  ['as far in, by the same characters', '- a\n\t- b¦\n', 'Enter', '- a\n\t- b\n\t- ¦\n'],
  ['amid words it leaves no blank', '- a¦ b\n- c', 'Enter', '- a\n- ¦b\n- c'],
  ['but the indentation of code', '> ¦    a', 'Enter', '>\n> ¦    a'],
  ['before them it makes room for an item above', '- [x] ¦a', 'Enter ArrowUp b', '- [x] b¦\n- [ ] a'],
  ['between others, too', '1. a\n\n2. ¦b', 'Enter ArrowUp ArrowUp c', '1. a\n\n2. c¦\n\n3. b'],
  ['and with a quote', '> a¦\n', 'Enter', '> a\n> ¦\n'],
  ['on an empty item it ends the list', '- a\n- b\n- ¦\n', 'Enter', '- a\n- b\n\n¦\n'],
  ['in a quote, too', '> - a\n> - ¦\n> b', 'Enter', '> - a\n>\n> ¦\n> b'],
  ['amid numbers', '1. a\n2. ¦\n3. b', 'Enter', '1. a\n\n¦\n\n2. b'],
  ['and from its top, an item below stays one', '5. ¦\n6. b', 'Enter a', 'a¦\n\n5. b'],
  ['above a rule', '- a\n- ¦\n---', 'Enter', '- a\n\n¦\n\n---'],
  ['below a text, it takes the mark of an empty one away', 'a\n- ¦', 'Enter', 'a\n¦'],
  ['on a second empty line the quote', '> a\n>\n> ¦\nb', 'Enter', '> a\n\n¦\nb'],
  ['an inner list goes on with the outer one', '- a\n  - b\n  - c\n  - ¦', 'Enter', '- a\n  - b\n  - c\n- ¦'],
  ['in a table it leads to the next row', '| a¦ |\n| - |\n| b |\n', 'Enter', '| a |\n| - |\n| ¦b |\n'],
  [
    'behind the last it makes one',
    '> |a|b|\n> |-|-|\n> |c¦|d|\n\nx',
    'Enter',
    '> |a|b|\n> |-|-|\n> |c|d|\n> | ¦ |  |\n\nx',
  ],
  ['which it takes back to end the table', '| a |\n| - |\n| ¦ |\n\nx', 'Enter', '| a |\n| - |\n\n¦\n\nx'],
  ['with a word selected, too', '| ¦a¦ |\n| - |\n| b |\n', 'Enter', '| a |\n| - |\n| ¦b |\n'],
  ['behind the last bar it ends the line', '| a |\n| - |¦\n', 'Enter', '| a |\n| - |\n¦\n'],
  ['Enter before the words of a heading makes room above it', '## ¦**a**', 'Enter', '\n## ¦**a**'],
  ['in a quote and an item, too', '> - ## ¦a', 'Enter', '> - \n> - ## ¦a'],
  ['behind the words of a line it leaves there what closes a heading', '## a¦ ##\nb', 'Enter', '## a ##\n¦\nb'],
  ['and what names a block', 'a¦ ^b\n', 'Enter c', 'a ^b\nc¦\n'],
  ['or an item', '- [ ] a¦ ^b', 'Enter c', '- [ ] a ^b\n- [ ] c¦'],
  ['Tab leads to the next cell', '|a¦|b|\n|-|-|\n|c|d|', 'Tab x Tab x Tab x', '|a|bx|\n|-|-|\n|cx|dx¦|'],
  ['and back', '| a | b |\n| - | - |\n| c¦ |  |', 'Shift+Tab x Shift+Tab x', '| ax¦ | bx |\n| - | - |\n| c |  |'],
  ['behind the last it makes a row', '| a¦ |\n| - |\n\nb', 'Tab x', '| a |\n| - |\n| x¦ |\n\nb'],
  ['and one that its row lacks', '| a | b |\n|-|-|\n| c¦', 'Tab x Tab', '| a | b |\n|-|-|\n| c | x |\n| ¦ |  |'],
  ['over the name of a new one', '| a¦ | Column |\n|-|-|\n|  |  |', 'Tab x', '| a | x¦ |\n|-|-|\n|  |  |'],
  ['and behind any other', '| a¦ | Column |\n|-|-|\n|  | b |', 'Tab x', '| a | Columnx¦ |\n|-|-|\n|  | b |'],
  ['an item goes into the one above it with one Tab', '1. a\n2. b¦\n3. c', 'Tab', '1. a\n   1. b¦\n2. c'],
  [
    'with others that are selected',
    '1. a\n2. ¦b\n3. c\n\t1. d\n\t2. e¦',
    'Tab',
    '1. a\n   1. b\n   2. c\n      1. d\n      2. e¦',
  ],
  ['and out of it', '1. a\n   1. b¦\n2. c', 'Shift+Tab', '1. a\n2. b¦\n3. c'],
  ['with all that it holds', '- a\n    - b¦\n        - c', 'Shift+Tab', '- a\n- b¦\n    - c'],
  ['what stood behind it stands in it', '- a\n  1. b¦\n  2. c', 'Shift+Tab', '- a\n1. b¦\n   1. c'],
  ['but not in what that holds', '1. a\n   - b¦\n     - c\n   - d\n', 'Shift+Tab', '1. a\n- b¦\n  - c\n   - d\n'],
  ['however far in that is', '1. a\n    - b¦\n      - c\n    - d\n', 'Shift+Tab', '1. a\n- b¦\n  - c\n  - d\n'],
  ['dates further down stay as they are', '1. a¦\n2. b\n   24. c\n', 'Enter', '1. a\n2. ¦\n3. b\n   24. c\n'],
  [
    'below code and in other lists, too',
    '1. a¦\n   ```\n   b\n   ```\n   5. c\n2) d\n',
    'Enter',
    '1. a\n2. ¦\n   ```\n   b\n   ```\n   5. c\n2) d\n',
  ],
  ['numbers begin anew below a dot', '1. a\n   - b¦\n2. c\n3. d', 'Shift+Tab', '1. a\n- b¦\n1. c\n2. d'],
  ['and go on when it is gone', '1. a\n- b¦\n1. c\n2. d', 'Tab', '1. a\n   - b¦\n2. c\n3. d'],
  ['those that somebody has chosen stay', '5. a\n6. b¦\n8. c\n9. d', 'Tab', '5. a\n\n   6. b¦\n8. c\n9. d'],
  ['also those of lines below', '24. a\n26. ¦b\n27. c', 'Backspace', '24. a\n    ¦b\n27. c'],
  ['and of other lists', '1. a\n- b\n- ¦c\n\n2. d', 'Tab Shift+Tab', '1. a\n- b\n- ¦c\n\n2. d'],
  ['whatever they begin with', '12. a\n- b\n- ¦c\n\n13. d', 'Tab Shift+Tab', '12. a\n- b\n- ¦c\n\n13. d'],
  ['as items, even below a text', '24. ¦a\n25. b\n31. c', 'Backspace', '¦a\n\n25. b\n31. c'],
  ['and when they come out again', '3. a\n2. b¦\n1. c', 'Tab Shift+Tab', '3. a\n\n2. b¦\n1. c'],
  ['and so does one for all', '1. a\n1. b¦\n1. c', 'Tab Shift+Tab', '1. a\n1. b¦\n1. c'],
  ['one with none above it goes a little further in', '- [ ] a¦\n- [ ] b', 'Tab Tab Tab', '  - [ ] a¦\n- [ ] b'],
  ['and back', '- a¦\n- b', 'Tab Shift+Tab', '- a¦\n- b'],
  ['unless others would stand in it then', '  - a¦\n  - b', 'Shift+Tab', '  - a¦\n  - b'],
  ['any text goes in until it would be code', 'a\n\nb¦', 'Tab Tab Tab', 'a\n\n  b¦'],
  ['below a text that comes out, items stay items', '1. a\n\n   b¦\n2. c', 'Shift+Tab', '1. a\n\n b¦\n1. c'],
  ['and below a blank line keep their numbers', '1. a\n\n   b¦\n\n2. c', 'Shift+Tab', '1. a\n\n b¦\n\n2. c'],
  ['also with a selected line', '1. a\n\n   ¦b\n¦\n2. c', 'Shift+Tab', '1. a\n\n b\n¦\n2. c'],
  ['by tabs where its list has them', '- a\n\t- b\n- c¦', 'Tab Tab', '- a\n\t- b\n\t\t- c¦'],
  [
    'in a quote, too, where they lead less far in',
    '> * a\n> \t1. b¦\n> \t\t- c\n> \t2. d',
    'Shift+Tab',
    '> * a\n> 1. b¦\n>    - c\n>    1. d',
  ],
  ['words at the edge of the text stay there', '- a\n- b¦\nc', 'Tab', '- a\n  - b¦\nc'],
  ['as far in as the words above it', '-   a\n-   b¦', 'Tab', '-   a\n    -   b¦'],
  ['of another kind, too', '1. a\n- b¦', 'Tab', '1. a\n   - b¦'],
  ['below one that begins an outer one', '1. - a\n   - b¦', 'Tab', '1. - a\n     - b¦'],
  ['and out from wherever it stands', '- a\n    - b\n        - c¦', 'Shift+Tab Shift+Tab', '- a\n    - b\n- c¦'],
  ['in a quote, too', '> - a\n>   - b\n> - c¦', 'Tab Tab Shift+Tab', '> - a\n>   - b\n>   - c¦'],
  ['Enter in a code block stays in its item', '1. ```js¦', 'Enter a', '1. ```js\n   a¦'],
  ['and in its quote', '> - ```js\n>     a¦', 'Enter b', '> - ```js\n>     a\n>     b¦'],
  ['Enter leaves bold text whole', '- **a¦**\nb', 'Enter', '- **a**\n- ¦\nb'],
  ['with the blank that a keyboard adds', '==**a ¦**==\nb', 'Enter c', '==**a**== \nc¦\nb'],
  ['amid a line, too', 'a **b¦** c\n', 'Enter', 'a **b**\n¦c\n'],
  ['and text in it, too', '**a *b¦***\n', 'Enter', '**a *b***\n¦\n'],
  ['and takes marks away that hold none', 'a\n- **==¦==**', 'Enter', 'a\n¦'],
  ['but not from code', '```js\n`¦`\n```', 'Enter', '```js\n`\n¦`\n```'],
  ['marks that begin something stay with it', '*.js and ¦*.ts\n', 'Enter', '*.js and \n¦*.ts\n'],
  ['and so do numbers', 'a ~~b ¦~~5~~ $5 $6\n', 'Enter', 'a ~~b \n¦~~5~~ $5 $6\n'],
  ['Enter breaks a line where the caret is', 'a [[b¦]] c\n', 'Enter', 'a [[b\n¦]] c\n'],
  ['Backspace takes away the mark of an item', '- [ ] a\n\n- [ ] ¦b', 'Backspace', '- [ ] a\n\n  ¦b'],
  ['of an empty one', '- ¦\nb', 'Backspace', '¦\nb'],
  ['of a quote', '> a\n> ¦b', 'Backspace', '> a\n¦b'],
  ['of a heading', 'a\n## ¦b', 'Backspace', 'a\n¦b'],
  ['but no number behind it', 'a\n## ¦24. b', 'Backspace', 'a\n¦24. b'],
  ['the items below one without its mark stay items', '1. ¦a\n2. b\n3. c', 'Backspace', '¦a\n1. b\n2. c'],
  ['below a table, too', '1. ¦a\n\n   | b |\n   | - |\n2. c', 'Backspace', '¦a\n\n   | b |\n   | - |\n1. c'],
  ['and those that stood in it', '- ¦a\n    - b', 'Backspace', '¦a\n- b'],
  ['all side by side', '- ¦a\n\t- b\n\t\t- c\n\t- d\n- e', 'Backspace', '¦a\n- b\n\t- c\n- d\n- e'],
  ['in another item, too', '- a\n\t- ¦b\n\t\t- c\n\t- d', 'Backspace', '- a\n\t¦b\n\t- c\n\t- d'],
  ['in a quote, too, below a list', '2. a\n> - ¦b\n>\n> \tc', 'Backspace', '2. a\n> ¦b\n>\n> \tc'],
  ['and those below a text that comes out of one', '1. a\n\n   ¦b\n2. c', 'Backspace', '1. a\n\n¦b\n1. c'],
  [
    'an item that was begun by mistake leaves no trace',
    '1. a¦\n2. b',
    'Enter Backspace Backspace Backspace Backspace',
    '1. a¦\n2. b',
  ],
  ['a line above, from before the mark of a heading', 'a\n\n¦## b', 'Backspace', 'a\n¦## b'],
  ['a mark goes as a whole from before what it marks', 'a **¦bc** d', 'Backspace', 'a ¦bc** d'],
  ['Delete does so the other way', 'a **bc¦**', 'Delete', 'a **bc¦'],
  ['a picture goes as a whole', 'a ![[b.png]]¦', 'Backspace Backspace', 'a ¦'],
  ['from before it, too', '¦![b](c.png)', 'Delete Delete', '¦'],
  ['with the last letter of bold text its marks go', 'a **b**¦', 'Backspace Backspace', 'a ¦'],
  ['a selected mark can be deleted', 'a ¦**¦bc**', 'Backspace', 'a ¦bc**'],
  ['a selection goes with the marks in it', 'a¦b **c¦d**', 'Backspace', 'a¦d**'],
  ['words that are written over keep their look', 'a ***¦bc¦***', 'd', 'a ***d¦***'],
  ['the caret steps over a mark', 'a ¦**b**', 'ArrowRight', 'a **¦b**'],
  ['and through an address', '[a](¦b.md)', 'ArrowRight', '[a](b¦.md)'],
  ['the end of a line is behind all marks that close it', '¦a **[[b]]**\nc', 'End', 'a **[[b]]**¦\nc'],
  ['but before the name of its block', '¦a **b** ^c', 'End', 'a **b**¦ ^c'],
  ['and before the end of a heading', '## ¦a ##', 'End', '## a¦ ##'],
  ['from there an arrow leads to the next line', '## a¦ ##\nb', 'ArrowRight ArrowRight', '## a ##\n¦b'],
  ['brackets that stay text are no marks', 'a [b¦]', 'ArrowLeft ArrowRight', 'a [b¦]'],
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

test('an item takes along what stands below the screen, however quick the keys and slow the phone', () => {
  starveParser();
  const list = `- a\n- b¦\n${'  - c\n'.repeat(1000)}`;
  const view = open(list, '\n');
  const press = (shiftKey: boolean) =>
    view.contentDOM.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', shiftKey }));
  press(false);
  // Whatever is given a certain time finds it over.
  let now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => (now += 1000));
  press(true);
  clock.mockRestore();
  expect(withCaret(view)).toBe(list);
});

test('a blank line above a date ends as all lines of a file from Windows', () => {
  const view = open('24. ¦a\n25. b', '\r\n');
  view.contentDOM.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace' }));
  expect(view.state.doc.toString()).toBe('a\r\n\r\n25. b');
});

const marks = ['[[ ]]', '[ ](b.md)', '** **', '* *', '` `', '~~ ~~', '== =='];

test.each([
  ['Home', '«bc» a¦', 'Home x', 'x¦«bc» a'],
  ['Home in a list', '- «bc» a¦', 'Home x', '- x¦«bc» a'],
  ['End', '¦a «bc»', 'End x', 'a «bc»x¦'],
  ['End, once more', '¦a «bc»', 'End End x', 'a «bc»x¦'],
  ['an arrow from the first letter', 'a «b¦c» d', 'ArrowLeft x', 'a x¦«bc» d'],
  ['Enter before the mark', 'a\n¦«bc»', 'Enter', 'a\n\n¦«bc»'],
  ['Enter behind it', 'a «b¦c»\nd', 'End Enter', 'a «bc»\n¦\nd'],
  ['Backspace before it', 'a ¦«bc»', 'Backspace', 'a¦«bc»'],
  ['Delete before it', 'a ¦«bc»', 'Delete', 'a «¦c»'],
  ['Delete behind it', 'a «bc»¦ d', 'Delete', 'a «bc»¦d'],
  ['deleting to the end of the line', 'a ¦«bc»', 'Shift+End Backspace', 'a ¦'],
  ['deleting to its start', '«bc»¦ a', 'Shift+Home Backspace', '¦ a'],
])('beside any mark, %s', (_, before, keys, after) => {
  const pressed = marks.map((pair) => {
    const [open = '', close = ''] = pair.split(' ');
    const marked = (text: string) => text.replace('«', open).replace('»', close);
    return [press(marked(before), keys, '\n'), marked(after)];
  });
  expect(pressed.map(([text]) => text)).toEqual(pressed.map(([, text]) => text));
});

test('an arrow leads into a mark and out of it, and Backspace takes the letter that is seen', () => {
  // The address of a link is seen, too.
  for (const pair of marks.filter((mark) => !mark.includes('b.md'))) {
    const text = `a ${pair.replace(' ', 'bc')}`;
    expect(press(`¦${text}`, 'End Backspace x', '\n')).toBe(text.replace('c', 'x¦'));
    expect(press(`¦${text}`, 'End ArrowLeft x', '\n')).toBe(text.replace('c', 'cx¦'));
    expect(press(text.replace('c', '¦c'), 'ArrowRight x', '\n')).toBe(`${text}x¦`);
  }
});

test('a command marks whole pairs, though the handles of a phone have left one mark out', () => {
  const view = open('a **¦b** c¦', '\n');
  toggleInlineMark(view, '==');
  expect(view.state.doc.toString()).toBe('a ==**b** c==');
});

test('several carets leave their marks at once, in text of either direction', async () => {
  const view = open('¦a **b**\nא [[ב]]\n', '\n');
  view.focus();
  view.dispatch({ selection: EditorSelection.create([EditorSelection.cursor(0), EditorSelection.cursor(8)]) });
  await userEvent.keyboard('{End}{End}x');
  expect(view.state.doc.toString()).toBe('a **b**x\nא [[ב]]x\n');
});

test.each(['a mouse', 'a finger'])('a caret that %s sets beside a mark stands outside of it', async (hand) => {
  for (const pair of marks) {
    const marked = pair.replace(' ', 'bc');
    const view = open(`${marked} a ${marked}\n\nd¦`, '\n');
    view.focus();
    const line = view.contentDOM.querySelector('.cm-line') ?? view.contentDOM;
    const set = async (position: number, beside: number) => {
      const { left = 0, top = 0, bottom = 0 } = view.coordsAtPos(position) ?? {};
      const { selection } = view.state;
      const x = left + beside;
      if (hand === 'a finger') await tapAt(x, (top + bottom) / 2);
      else {
        const box = line.getBoundingClientRect();
        await userEvent.click(line, { position: { x: x - box.left, y: (top + bottom) / 2 - box.top } });
      }
      await vi.waitFor(() => expect(view.state.selection).not.toBe(selection));
    };
    await set(view.state.doc.line(1).to, 30);
    expect(withCaret(view)).toBe(`${marked} a ${marked}¦\n\nd`);
    await set(0, -10);
    expect(withCaret(view)).toBe(`¦${marked} a ${marked}\n\nd`);
    view.destroy();
  }
});

test('a copy has what is selected of the source', () => {
  const clipboardData = new DataTransfer();
  const view = open('**a ¦b** c\n- d¦', '\r\n');
  view.focus();
  view.contentDOM.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }));
  expect(clipboardData.getData('text/plain')).toBe('b** c\n- d');
});

test('lines that are pasted into a cell stay in its row', () => {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', 'b\r\nc\n');
  const view = open('| a |\n| - |\n| ¦ |\n', '\n');
  view.focus();
  view.contentDOM.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  expect(view.state.doc.toString()).toBe('| a |\n| - |\n| b c |\n');
});

test('a press below the text leaves it as it is', async () => {
  const doc = '| a |\n| - |';
  const view = open(`¦${doc}`, '\n');
  view.contentDOM.style.minHeight = '300px';
  await userEvent.click(view.contentDOM, { position: { x: 100, y: 250 } });
  expect([view.state.doc.toString(), view.state.selection.main.head]).toEqual([doc, doc.length]);
});

test.each([
  ['a block', 'if (a) {{{Enter}b();{Enter}}', 'if (a) {\n  b();\n}'],
  [
    'blocks in a call',
    'f(() => {{{Enter}if (a) {{{Enter}b{Enter}}{Enter}});',
    'f(() => {\n  if (a) {\n    b\n  }\n});',
  ],
  ['a block that ends on its last line', 'a = {{{Enter}b }', 'a = {\n  b }'],
])('brackets that are typed by hand stand once: %s', async (_, keys, code) => {
  for (const lineEnd of ['\n', '\r\n']) {
    const view = open('```js\nlet z;\n¦\n```\n', lineEnd);
    await vi.waitFor(() => expect(view.dom.querySelector('.orvu-t-keyword')).not.toBeNull());
    view.focus();
    await userEvent.keyboard(keys);
    expect(view.state.doc.toString()).toBe(`\`\`\`js\nlet z;\n${code}\n\`\`\`\n`.replaceAll('\n', lineEnd));
  }
});

test('a code block is closed below an indented line, too', async () => {
  for (const lineEnd of ['\n', '\r\n']) {
    const view = open('a\n¦', lineEnd);
    view.focus();
    await userEvent.keyboard('```{Enter}    b{Enter}```{Enter}c');
    expect(view.state.doc.toString()).toBe('a\n```\n    b\n```\nc'.replaceAll('\n', lineEnd));
  }
});

test('Enter at the end of a link that is being typed leaves it whole', async () => {
  for (const lineEnd of ['\n', '\r\n']) {
    const view = open('- ¦\nb', lineEnd);
    view.focus();
    await userEvent.keyboard('see [[[[Camp site{Enter}Tent');
    expect(view.state.doc.toString()).toBe('- see [[Camp site]]\n- Tent\nb'.replaceAll('\n', lineEnd));
  }
});

test('Tab goes on indenting', async () => {
  const view = open('- a\n- b¦', '\n');
  view.focus();
  await userEvent.keyboard('{Tab}{Tab}');
  expect([view.state.doc.toString(), view.hasFocus]).toEqual(['- a\n    - b', true]);
});

test('a bracket that was there before is not taken for the typed one', async () => {
  const view = open('{\n¦\n}', '\n');
  view.focus();
  await userEvent.keyboard('}');
  expect(view.state.doc.toString()).toBe('{\n}\n}');
});

test('what is typed over drawn marks stays in its line', async () => {
  const view = open('- ¦a **b¦** c', '\n');
  view.focus();
  await userEvent.keyboard('d');
  expect(view.state.doc.toString()).toBe('- d** c');
});

test.each([
  ['an empty task', '- [ ] ¦'],
  ['a blank that is left of a deleted word', '- ¦ a'],
  ['a name behind another one', '[[a|¦b]] c'],
  ['an address', '[a](b¦.md) c'],
  ['words behind a link', '[a](b.md)¦c'],
  ['the middle of marks that are a fence until then', 'a\n\n~~¦~~'],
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
