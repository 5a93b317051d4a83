import { computed, effect } from '@preact/signals';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { flushEditor } from '../../editor/autosave/autosave';
import type { FileEditor } from './openFileEditor';

/** A little less than until a copy is tried again, which nobody needs once the file itself takes the text. */
const retryMs = 4000;

/**
 * Saving by itself stops when it fails. While the text is nowhere but on the page, this tries again for it: now and then,
 * and as soon as its file is touched. So a text that was only held up is saved without anybody's doing. Answers the
 * function that ends it.
 */
export function retrySaving({ handle, path, trouble }: Omit<FileEditor, 'close'>): () => void {
  const isOnlyHere = computed(() => trouble.value?.copy === null);
  return effect(() => {
    if (!isOnlyHere.value) return;
    const save = () => void flushEditor(handle.view);
    const timer = setInterval(save, retryMs);
    const stopListening = onVaultChanges((events) => {
      if (events.some((event) => event.path === path.peek() && event.kind !== 'delete')) save();
    });
    return () => {
      clearInterval(timer);
      stopListening();
    };
  });
}
