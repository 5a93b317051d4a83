import { expect, test, vi } from 'vitest';
import { testEditor } from '../../../tests/support/testEditor';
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
