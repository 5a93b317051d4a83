import { EditorState, type TransactionSpec } from '@codemirror/state';
import { expect, test } from 'vitest';
import { withFirstScreenParsed } from '../setup/catchUpTree';
import { markdownLanguage } from '../setup/markdownLanguage';
import { bodyStart, titleFacet, titleField } from '../title/titleField';

const open = (doc: string, title: boolean | ((heading: string) => boolean) = true) =>
  withFirstScreenParsed(
    EditorState.create({
      doc,
      extensions: [EditorState.lineSeparator.of('\n'), markdownLanguage, titleField, titleFacet.of(title)],
    }),
  );

/** What is hidden of a text, with the title in brackets. */
function hiddenIn(state: EditorState): string {
  const { deco, heading } = state.field(titleField);
  const parts: string[] = [];
  deco.between(0, state.doc.length, (from, to) => void parts.push(state.sliceDoc(from, to)));
  return parts.join('+') + (heading ? ` [${heading.text}] ${state.sliceDoc(heading.textFrom, heading.textTo)}` : '');
}

test.each([
  ['---\na: 1\n---\n\n# Tea #\ntext', '---\na: 1\n---+# Tea # [Tea] Tea', 22],
  ['---\r\na: 1\r\n---\r\n# Tea\r\ntext', '---\r\na: 1\r\n---\r+# Tea\r [Tea] Tea', 23],
  ['\uFEFF  # Tea\ntext', '\uFEFF  # Tea [Tea] Tea', 9],
  ['---\na: 1\n---', '', 0],
  ['# Tea', '', 0],
  ['#\n# Tea\ntext', '', 0],
  ['text\n# Tea\ntext', '', 0],
])('of %j, the page shows elsewhere: %j', (doc, expected, start) => {
  const state = open(doc);
  expect([hiddenIn(state), bodyStart(state)]).toEqual([expected, start]);
});

test('the title is part of the text where the page shows none', () => {
  expect(hiddenIn(open('---\n---\n# Tea\ntext', false))).toBe('---\n---');
  expect(hiddenIn(open('---\n---\n# Tea\ntext', (heading) => heading === 'Milk'))).toBe('---\n---');
});

test('properties come into sight when someone writes in them, and go when the caret has left', () => {
  let state = open('---\na: 1\n---\ntext', false);
  const isShownAfter = (spec: TransactionSpec) => {
    state = state.update(spec).state;
    return state.field(titleField).revealed;
  };
  expect(isShownAfter({ selection: { anchor: 0 } })).toBe(false);
  expect(state.selection.main.head).toBe(13);
  expect(isShownAfter({ selection: { anchor: 5 } })).toBe(true);
  expect(isShownAfter({ selection: { anchor: 0 } })).toBe(true);
  expect(isShownAfter({ selection: { anchor: 14 } })).toBe(false);
  expect(isShownAfter({ changes: { from: 0, insert: '\uFEFF' }, selection: { anchor: 0 } })).toBe(false);
  expect(isShownAfter({ changes: { from: 13, insert: ' ' }, selection: { anchor: 13 }, userEvent: 'input.type' })).toBe(
    true,
  );
});

test('keys that lead to the hidden beginning lead behind it', () => {
  const state = open('---\n---\n# Tea\ntext');
  const caretAfter = (anchor: number) => state.update({ selection: { anchor } }).state.selection.main.head;
  expect([0, 7, 10, 14].map(caretAfter)).toEqual([14, 14, 14, 14]);
  expect(caretAfter(15)).toBe(15);
});
