import { effect, untracked, useSignal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { errorText } from '../../bridge/hostErrors';
import { onVaultChanges } from '../../bridge/vaultChanges';

interface TextEditor {
  /** Why the file can't be read, or null. */
  readonly failure: string | null;
  readonly retry: () => void;
}

/**
 * Opens the editor of a file before the page is painted, and closes it with what `open` answers. When `open` fails, it
 * is tried again as soon as the file changes: a sync may just have been at it.
 */
export function useTextEditor(path: string, open: () => () => void): TextEditor {
  const failure = useSignal<string | null>(null);
  const tries = useSignal(0);
  const retry = () => {
    tries.value++;
  };

  useLayoutEffect(() => {
    const tryToOpen = () => {
      try {
        const close = open();
        failure.value = null;
        return close;
      } catch (error) {
        failure.value = errorText(error);
        return onVaultChanges((events) => {
          if (events.some((event) => event.path === path)) tries.value++;
        });
      }
    };
    return effect(() => {
      tries.value;
      return untracked(tryToOpen);
    });
  }, [path, open]);

  return { failure: failure.value, retry };
}
