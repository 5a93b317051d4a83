import { applyMailOp } from './applyMailOp';
import { openMailboxPicker } from './MailboxPicker';
import type { MailboxMode } from './mailboxChoices';

/**
 * Asks for a mailbox of the first target's account and applies it to the targets of that account: a mailbox holds no
 * mail of another one. `onPicked` is not called when the picker is dismissed.
 */
export function labelOrMove(
  anchor: HTMLElement,
  mode: MailboxMode,
  targets: readonly { readonly key: string; readonly account: string }[],
  onPicked?: () => void,
): void {
  const account = targets[0]?.account;
  if (account === undefined) return;
  const keys = targets.filter((target) => target.account === account).map(({ key }) => key);
  openMailboxPicker(anchor, {
    account,
    mode,
    onPick({ id }) {
      applyMailOp(mode, keys, { mailbox: id });
      onPicked?.();
    },
  });
}
