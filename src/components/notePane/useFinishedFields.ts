import type { RefObject } from 'preact';
import { useLayoutEffect } from 'preact/hooks';

/**
 * The title and the properties are stored when their field is left. This leaves it for the user when the screen goes away
 * under it. It must stand before the hook that closes the editor, which saves an edited heading.
 */
export function useFinishedFields(page: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = page.current;
    return () => element?.querySelector<HTMLElement>('.orvu-props input:focus, .orvu-inline-title:focus')?.blur();
  }, [page]);
}
