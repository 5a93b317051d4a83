import '../../design/tokens.css';
import '../../design/sheets/content.css';
import { expect, test } from 'vitest';
import { testEditor } from '../../../tests/support/testEditor';
import { livePreviewDecorations } from './livePreview';

test.each([
  ['text goes on', 'a', 'ab'],
  ['and a list', '- a', '- ab'],
  ['a finished one is left alone', '- a\n', '- a\n\nb'],
  ['as is a closed callout', '> [!tip]- a\n> c', '> [!tip]- a\n> c\n\nb'],
  ['a table gets no more rows', '| a |\n| - |', '| a |\n| - |\n\nb'],
  ['a picture stays one', 'a\n![[a.png]]', 'a\n![[a.png]]\n\nb'],
  ['code stays closed', '```\na\n```\n', '```\na\n```\n\nb'],
  ['free lines are used', '---\n\n\n', '---\n\n\nb'],
])('below the text, %s', (_, doc, expected) => {
  const view = testEditor({
    doc,
    extensions: livePreviewDecorations({ path: 'Note.md', resolve: () => null, onNavigate: () => {} }),
  });
  view.contentDOM.dispatchEvent(new MouseEvent('click', { clientY: 700, bubbles: true }));
  view.dispatch(view.state.replaceSelection('b'));
  expect(view.state.doc.toString()).toBe(expected);
});
