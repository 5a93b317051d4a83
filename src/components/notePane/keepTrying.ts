import type { Text } from '@codemirror/state';
import { computed, effect } from '@preact/signals';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { flushEditor } from '../../editor/autosave/autosave';
import type { FileEditor } from './openFileEditor';

const firstRetryMs = 5000;
const lastRetryMs = 60_000;

/**
 * An editor stops saving by itself when that fails. This tries again for it, now and then and as soon as its file is
 * touched: a text that was only held up is saved without anybody's doing, and what is typed meanwhile gets into the copy.
 * Answers the function that ends it.
 */
export function keepTrying({ handle, path, other, trouble }: Omit<FileEditor, 'close'>): () => void {
  const { view } = handle;
  const hasStopped = computed(() => other.value !== null || trouble.value !== null);
  return effect(() => {
    if (!hasStopped.value) return;
    let tried: Text | null = null;
    let wait = firstRetryMs;
    let timer = setTimeout(tryAgain, wait);
    const stopListening = onVaultChanges((events) => {
      if (trouble.peek() && events.some((event) => event.path === path)) flushEditor(view);
    });

    function tryAgain(): void {
      const { doc } = view.state;
      // A conflict waits for its user: only new words are to be kept until then.
      if (doc !== tried || !other.peek()) flushEditor(view);
      tried = doc;
      wait = Math.min(2 * wait, lastRetryMs);
      timer = setTimeout(tryAgain, wait);
    }

    return () => {
      clearTimeout(timer);
      stopListening();
    };
  });
}
