import { EditorState } from '@codemirror/state';
import { expect, test } from 'vitest';
import { withFirstScreenParsed } from '../setup/catchUpTree';
import { markdownLanguage } from '../setup/markdownLanguage';
import { fenceBodyForCopy } from './fenceTools';

test.each([
  ['```js\na\n\n  b\n```\nc', 'a\n\n  b'],
  ['~~~\r\na\r\nb\r\n~~~\r\n', 'a\nb'],
  ['```\na\n', 'a\n'],
  ['```\n```', ''],
  ['```', ''],
  ['- x\n\n  ```\n  a\n    b\n  ```', 'a\n  b'],
  ['> ```\n> a\n> > b\n> ```', 'a\n> b'],
])('of %j, %j is copied', (doc, code) => {
  const state = withFirstScreenParsed(
    EditorState.create({ doc, extensions: [EditorState.lineSeparator.of('\n'), markdownLanguage] }),
  );
  expect(fenceBodyForCopy(state, state.doc.lineAt(doc.search(/```|~~~/)).to)).toBe(code);
  expect(fenceBodyForCopy(state, 0)).toBeNull();
});
