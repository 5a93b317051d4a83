import { useLayoutEffect, useRef } from 'preact/hooks';
import { type MailKeyHandler, pushMailKeys } from './mailKeys';

/** Answers mail keys while mounted, and ahead of all others once the focus has entered `scope`. No owner, no keys. */
export function useMailKeys(
  owner: string | null,
  scope: () => Element | null | undefined,
  handler: MailKeyHandler,
): void {
  const latest = useRef(handler);
  latest.current = handler;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the scope is the same element for as long as the owner is
  useLayoutEffect(() => {
    if (owner === null) return;
    const push = () => pushMailKeys(owner, (action) => latest.current(action));
    let remove = push();
    const onFocus = () => {
      remove = push();
    };
    const element = scope();
    element?.addEventListener('focusin', onFocus);
    return () => {
      element?.removeEventListener('focusin', onFocus);
      remove();
    };
  }, [owner]);
}
