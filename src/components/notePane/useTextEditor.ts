import { effect, type ReadonlySignal, untracked, useSignal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { errorText } from '../../bridge/hostErrors';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { useOpenedPath } from '../../state/files/useOpenedPath';
import type { FileEditor } from './openFileEditor';

interface TextEditor {
  /** Why the file can't be read, or null. */
  readonly failure: string | null;
  readonly retry: () => void;
}

/**
 * Opens the editor of a file before the page is painted, and closes it with what `open` answers. Where `path` has changed
 * because the file was moved, `editor` has followed already and goes on. When `open` fails, it is tried again as soon as
 * the file changes: a sync may just have been at it.
 */
export function useTextEditor(
  path: string,
  editor: ReadonlySignal<FileEditor | null>,
  open: (path: string) => () => void,
): TextEditor {
  const failure = useSignal<string | null>(null);
  const tries = useSignal(0);
  const retry = () => {
    tries.value++;
  };
  const place = useOpenedPath(path, editor.peek()?.path.peek());

  useLayoutEffect(() => {
    const tryToOpen = () => {
      try {
        const close = open(place);
        failure.value = null;
        return close;
      } catch (error) {
        failure.value = errorText(error);
        return onVaultChanges((events) => {
          if (events.some((event) => event.path === place)) tries.value++;
        });
      }
    };
    return effect(() => {
      tries.value;
      return untracked(tryToOpen);
    });
  }, [place, open]);

  return { failure: failure.value, retry };
}
