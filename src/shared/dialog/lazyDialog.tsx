import { signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { errorText } from '../errorText';
import { toastError } from '../toast/toast';

/**
 * A dialog, or another part that is rarely seen, whose script loads when it is first drawn. If that fails, the user is told,
 * and `close` is called.
 */
export function lazyDialog<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  close: () => void,
): ComponentType<Props> {
  const loaded = signal<ComponentType<Props> | null>(null);
  const start = async () => {
    try {
      loaded.value = await load();
    } catch (error) {
      close();
      toastError(errorText(error));
    }
  };
  return (props) => {
    const Dialog = loaded.value;
    useLayoutEffect(() => {
      if (!loaded.peek()) void start();
    }, []);
    return Dialog && <Dialog {...props} />;
  };
}
