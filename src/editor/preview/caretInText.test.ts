import { EditorState } from '@codemirror/state';
import { expect, test } from 'vitest';
import { markdownLanguage } from '../setup/markdownLanguage';
import { caretInText } from './caretInText';

test.each([
  ['Home leads to the text of an item', 'select', '- [ ] a b', 9, 0, 6],
  ['and of a quoted heading, not between its marks', 'select', '> # a b', 7, 2, 4],
  ['a step back from there leads before the marks', 'select', '- [ ] a b', 6, 0, 0],
  ['a press beside a quote means its text', 'select.pointer', '> a', 3, 0, 2],
  ['and beside a callout its title', 'select.pointer', '> [!tip]- a', 11, 2, 10],
  ['a kind that is shown for want of a title is text', 'select.pointer', '> [!tip]', 8, 0, 2],
  ['a press behind a line leads out of the link that ends it', 'select.pointer', 'a [[b]]', 0, 5, 7],
  ['and out of one with an address', 'select.pointer', 'a [b](c)', 0, 4, 8],
  ['one on the card of the address stays there', 'select.pointer', 'a [b](c)', 0, 7, 7],
  ['a press before a line leads out of what begins it', 'select.pointer', '- **a** b', 9, 4, 2],
  ['the name that links know a line by comes after its text', 'select.pointer', 'a ^id', 0, 5, 1],
  ['as do the marks that close a heading', 'select.pointer', '# a #', 0, 4, 3],
  ['a step leads to the last letter of a link', 'select', 'a [[b]]', 4, 5, 5],
  ['plain text has no marks', 'select.pointer', '  a', 3, 0, 0],
  ['a line below a heading is none', 'select', 'a\n---', 5, 0, 0],
])('%s', (_, userEvent, line, before, caret, expected) => {
  const doc = `x\n${line}`;
  const state = EditorState.create({
    doc,
    selection: { anchor: 2 + before },
    extensions: [markdownLanguage, caretInText],
  });
  expect(state.update({ selection: { anchor: 2 + caret }, userEvent }).state.selection.main.head - 2).toBe(expected);
});
