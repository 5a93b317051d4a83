import { batch } from '@preact/signals';
import { readMeta } from '../../bridge/indexLookups';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { flushEditor } from '../../editor/autosave/autosave';
import { currentNoteEditor } from '../../editor/currentEditor';
import { toastIfFails } from '../../shared/toast/toast';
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

/** Undoes a change of a file as it was written, and keeps what was written since. False when that is refused. */
export function bringBack(path: string, before: string, after: string): boolean {
  return toastIfFails(() =>
    changeNote(path, () => {
      const store = vaultStore();
      // The hash first: taken after the text, it could be that of a newer version, which would be written over.
      const hash = readMeta(path)?.hash ?? null;
      const now = store.readText(path);
      const joined = store.reconcile(path, after, now, before, false, 'external');
      if (joined.kind === 'conflict') throw new Error(`${path} was changed there since`);
      if (joined.kind !== 'unchanged')
        store.write(path, joined.kind === 'merged' ? joined.merged : joined.theirs, hash);
    }),
  );
}
