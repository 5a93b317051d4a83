import { Text } from '@codemirror/state';
import { expect, test } from 'vitest';
import { footnoteDefinitions, footnoteIndex } from './footnotes';

test('the footnotes of a long text are known after each edit, with their lines', () => {
  const lines = Array.from({ length: 5000 }, (_, line) =>
    line % 700 ? `line ${line}` : `[^n${line % 3}]: note ${line}`,
  );
  let doc = Text.of(lines);
  const edits = [
    { at: 10, text: 'one\ntwo\n' },
    { at: 40_000, text: '\n[^N9]: new\n' },
    { at: 0, text: 'x' },
  ];
  for (const { at, text } of edits) {
    footnoteIndex(doc);
    doc = doc.replace(at, at, Text.of(text.split('\n')));
    expect(footnoteIndex(doc)).toEqual(footnoteDefinitions(doc.iterLines()));
  }
  expect(footnoteIndex(doc).get('n9')?.text).toBe('new');
});
