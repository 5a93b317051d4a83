import { useLayoutEffect, useRef } from 'preact/hooks';
import { isTypingTarget } from '../shared/keyboard';
import { type MailKeyAction, mailShortcuts } from '../shared/shortcuts/appShortcuts';
import { matchesShortcut, shortcutPlatform } from '../shared/shortcuts/shortcutKeys';

/** Runs the action of a key. True when it had a use for it. */
export type MailKeyHandler = (action: MailKeyAction) => boolean;

/** The newest first. */
let mailKeyHandlers: readonly { readonly owner: string; readonly handler: MailKeyHandler }[] = [];

/** Puts a handler on top, in place of the owner's earlier one. Answers the function that removes exactly this one. */
export function pushMailKeys(owner: string, handler: MailKeyHandler): () => void {
  const entry = { owner, handler };
  mailKeyHandlers = [entry, ...mailKeyHandlers.filter((other) => other.owner !== owner)];
  return () => {
    mailKeyHandlers = mailKeyHandlers.filter((other) => other !== entry);
  };
}

/** Offers an action to the handlers until one uses it. */
export function dispatchMailKey(action: MailKeyAction): boolean {
  return mailKeyHandlers.some(({ handler }) => handler(action));
}

/** Whether single letters are commands now: the focus is in a list or a reader, and in nothing that takes text. */
export function mailKeysEnabled(): boolean {
  const focused = document.activeElement;
  return focused?.closest('.orvu-mail-list, .orvu-mail-reader') != null && !isTypingTarget(focused);
}

const arrows: Readonly<Record<string, MailKeyAction>> = { ArrowDown: 'next', ArrowUp: 'prev' };

function actionOf(press: KeyboardEvent): MailKeyAction | undefined {
  const found = mailShortcuts.find((shortcut) => matchesShortcut(shortcut, press, shortcutPlatform()));
  return found?.group === 'Email' ? found.action : arrows[press.key];
}

/** Handles the keys of a list or a reader, except those that the focused control needs itself. */
export function onMailKeyDown(press: KeyboardEvent): void {
  const isPressed = press.target instanceof Element && press.target.closest('button, a, summary') !== null;
  if (press.defaultPrevented || (isPressed && press.key === 'Enter') || !mailKeysEnabled()) return;
  const action = actionOf(press);
  if (action && dispatchMailKey(action)) press.preventDefault();
}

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
