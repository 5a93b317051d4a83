/*
 * Draws the toolbar that takes over while conversations are checked in a list, and runs one
 * operation on all the checked keys. A press hands the button's element, the keys and a callback
 * that clears the selection to the chosen row of `bulkActions`. Archive, trash and the read marks
 * clear as soon as they are applied, while label, move and snooze are handed the button and the
 * callback.
 */
import { TextButton } from '../../shared/controls/TextButton';
import { isPhone } from '../../shared/isPhone';
import { clearMailBulk, mailBulkSelection } from '../list/mailSelection';
import { applyMailOp } from '../operations/applyMailOp';
import { askAgentAboutThreads } from '../operations/askAgent';
import { labelOrMove } from '../operations/labelOrMove';
import { leaveAndApplyMailOp } from '../operations/leavingRows';
import type { MailboxMode } from '../operations/mailboxChoices';
import { pickAndSnooze } from '../operations/SnoozePicker';
import { threadOfMailKey } from '../operations/threadOfMailKey';
import { MailIconButton } from './MailIconButton';

/** `done` ends the selection. */
type BulkAction = (button: HTMLElement, keys: readonly string[], done: () => void) => void;

/**
 * Ignores the button and calls `done` as soon as `apply` returns, without waiting for work that it
 * may have started. If `apply` throws, the selection stays.
 */
function atOnce(apply: (keys: readonly string[]) => void): BulkAction {
  return (_, keys, done) => {
    apply(keys);
    done();
  };
}

/**
 * Calls no `done` itself: `labelOrMove` gets it, so the checks stay until that decides to end
 * them.
 */
function intoMailbox(mode: MailboxMode): BulkAction {
  return (button, keys, done) => {
    // An empty array drops a key whose thread or account isn't found: three keys with one
    // unresolved give two targets.
    const targets = keys.flatMap((key) => {
      const account = threadOfMailKey(key)?.account;
      return account ? [{ key, account }] : [];
    });
    labelOrMove(button, mode, targets, done);
  };
}

const bulkActions: readonly { readonly label: string; readonly icon: string; readonly run: BulkAction }[] = [
  { label: 'Archive', icon: 'archive', run: atOnce((keys) => leaveAndApplyMailOp('archive', keys)) },
  { label: 'Trash', icon: 'trash-2', run: atOnce((keys) => leaveAndApplyMailOp('trash', keys)) },
  { label: 'Mark read', icon: 'mail-open', run: atOnce((keys) => applyMailOp('read', keys)) },
  { label: 'Mark unread', icon: 'mail', run: atOnce((keys) => applyMailOp('unread', keys)) },
  { label: 'Label…', icon: 'tag', run: intoMailbox('label') },
  { label: 'Move…', icon: 'folder-input', run: intoMailbox('move') },
  { label: 'Snooze…', icon: 'clock', run: pickAndSnooze },
];

/** Stands in for the header while conversations are checked. */
export function MailBulkBar({ leafId }: { readonly leafId: string }) {
  // Copied to an array at render, so the count shown and the keys that an action gets are the
  // same.
  const keys = [...mailBulkSelection(leafId)];
  const clear = () => clearMailBulk(leafId);
  return (
    <div class="orvu-mail-head orvu-mail-bulk" role="toolbar" aria-label="Selected conversations">
      <span class="orvu-page-title orvu-mail-title">{keys.length} selected</span>
      <div class="orvu-mail-bulk-actions">
        {bulkActions.map(({ label, icon, run }) => (
          <MailIconButton key={label} label={label} icon={icon} onClick={(button) => run(button, keys, clear)} />
        ))}
      </div>
      <span class="orvu-spacer" />
      {!isPhone() && <TextButton label="Ask agent" onClick={() => askAgentAboutThreads(keys)} />}
      <TextButton label="Clear" onClick={clear} />
    </div>
  );
}
