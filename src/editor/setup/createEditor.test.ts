import { expect, test } from 'vitest';
import { createEditor } from './createEditor';

test('a text that nobody changes stays the same to the byte', () => {
  const doc = '\uFEFF# a\r\nb\nc\rd';
  const editor = createEditor({ doc, editable: true, parent: document.body });
  expect(editor.view.state.sliceDoc()).toBe(doc);
  editor.destroy();
});
