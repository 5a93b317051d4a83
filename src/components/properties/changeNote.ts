import { batch } from '@preact/signals';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { flushEditor } from '../../editor/autosave/autosave';
import { currentNoteEditor } from '../../editor/currentEditor';
import { invalidateSchema } from '../../state/vault/revisions';

/**
 * Changes the file of a note that may be open. What was typed is saved first, and editors take in the change before the
 * next key, so that the two never have to be merged. Fails as `write` does.
 */
export function changeNote(path: string, write: () => void): void {
  const editor = currentNoteEditor.peek();
  if (editor?.path === path) flushEditor(editor.handle.view);
  write();
  batch(() => {
    fanOutWatchEvents([{ path, kind: 'modify' }]);
    invalidateSchema(path);
  });
}
