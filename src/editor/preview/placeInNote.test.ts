/*
 * Checks that showPlaceInNote sets the caret on the line that an anchor names, first for several
 * anchors in a short note, then for a heading at the end of a very long one.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { testEditor } from '../../../tests/support/testEditor';
import { createEditor } from '../setup/createEditor';
import { livePreviewDecorations } from './livePreview';
import { showPlaceInNote } from './placeInNote';

const text = '# Array\n## Usage\n# Lists\n## Usage\n## C#\nwords ^id\n';

test.each([
  ['usage', 2],
  ['Lists#Usage', 4],
  ['Array#Usage', 2],
  ['Nowhere#Lists', 3],
  ['C#', 5],
  ['^id', 6],
  ['Lost', 1],
])('"#%s" leads to line %i', (anchor, line) => {
  const extensions = livePreviewDecorations({ path: 'Note.md', resolve: (target) => target, onNavigate: vi.fn() });
  const view = testEditor({ doc: text, extensions });
  showPlaceInNote(view, anchor);
  expect(view.state.doc.lineAt(view.state.selection.main.head).number).toBe(line);
});

test('a heading far down a long note that has just been opened is found', () => {
  const doc = `${'Some **words** and a [[link]].\n\n'.repeat(10_000)}# Far\n`;
  const { view, destroy } = createEditor({ doc, editable: true, parent: document.body });
  onTestFinished(destroy);
  showPlaceInNote(view, 'Far');
  expect(view.state.doc.lineAt(view.state.selection.main.head).text).toBe('# Far');
});
