import { autosaveSession } from '../../editor/autosave/autosave';
import { openText } from '../../editor/autosave/openText';
import { codeExtensions } from '../../editor/code/codeExtensions';
import { languageForPath } from '../../editor/code/codeLanguages';
import { leaves } from '../../state/leaves';
import { bumpArtifactRevisions } from '../../state/vault/artifactRevisions';
import { type FileEditor, openFileEditor } from '../notePane/openFileEditor';

/** Editors outlive the panes that show them. By mount id: the id of a leaf, perhaps followed by ":" and more. */
const codeEditorCache = new Map<string, FileEditor>();

/** Puts the editor of a file into a pane: the one that the leaf had, with caret and undo history, or a new one. */
export function attachCodeEditor(mountId: string, path: string, parent: HTMLElement): FileEditor {
  const kept = codeEditorCache.get(mountId);
  if (kept?.path.peek() === path) {
    parent.append(kept.handle.view.dom);
    kept.handle.view.requestMeasure();
    return kept;
  }
  closeCodeEditor(mountId);
  const editor = openFileEditor({
    leafId: mountId,
    path,
    parent,
    opened: openText(path),
    language: languageForPath(path),
    extensions: (autosave) => [codeExtensions(), autosaveSession(autosave)],
    onSaved: () => bumpArtifactRevisions(editor.path.peek()),
  });
  codeEditorCache.set(mountId, editor);
  return editor;
}

/** Takes the editor out of its pane, and ends it when its leaf was closed. */
export function detachCodeEditor(mountId: string): void {
  const [leafId = ''] = mountId.split(':', 1);
  if (leaves.peek().has(leafId)) codeEditorCache.get(mountId)?.handle.view.dom.remove();
  else closeCodeEditor(mountId);
}

function closeCodeEditor(mountId: string): void {
  codeEditorCache.get(mountId)?.close();
  codeEditorCache.delete(mountId);
}
