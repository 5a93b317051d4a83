import type { RefObject } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { onPageLeaving } from '../../shared/onPageLeaving';

/**
 * The title and the properties are stored when their field is left. This leaves it for the user when the page goes away
 * under it. It must stand before the hook that closes the editor, which saves an edited heading.
 */
export function useFinishedFields(page: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = page.current;
    const finish = () =>
      element?.querySelector<HTMLElement>('.orvu-props input:focus, .orvu-inline-title:focus')?.blur();
    const stop = onPageLeaving(finish);
    return () => {
      stop();
      finish();
    };
  }, [page]);
}
