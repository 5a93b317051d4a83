import { mailStore } from '../../bridge/mailStore';
import type { Mailbox } from '../../bridge/records/mail';
import { toastMailError } from '../mailErrors';
import { bumpMail, onMailEvent } from '../mailState';
import { mailboxesOf } from '../viewKeys';

export type MailboxMode = 'label' | 'move';

const destinationRoles: readonly string[] = ['inbox', 'archive', 'spam', 'trash'];
const folderWaitMs = 15_000;

/** The user's own mailboxes; for moving, the special ones that take mail come before them. */
export function pickableMailboxes(mailboxes: readonly Mailbox[], mode: MailboxMode): readonly Mailbox[] {
  return mailboxes
    .filter(({ hidden, role }) => !hidden && (!role || (mode === 'move' && destinationRoles.includes(role))))
    .sort((a, b) => Number(!a.role) - Number(!b.role) || a.path.localeCompare(b.path));
}

/** Finds a mailbox by its name or path, in any letter case. */
export function findMailbox(mailboxes: readonly Mailbox[], text: string): Mailbox | undefined {
  const wanted = text.toLowerCase();
  return mailboxes.find(({ name, path }) => name.toLowerCase() === wanted || path.toLowerCase() === wanted);
}

/** Has a folder made and hands it over once it is there. One that takes too long is given up without a word. */
export function createMailFolder(account: string, name: string, onPick: (mailbox: Mailbox) => void): void {
  const store = mailStore();
  if (!store) return;
  const report = (failure: unknown) => toastMailError(failure, `Couldn't create “${name}”`);
  let op: string | undefined;
  try {
    op = store.applyOp('folder_create', [], { name, account }).op;
  } catch (failure) {
    report(failure);
    return;
  }
  bumpMail();
  let isDone = false;
  const stop = onMailEvent((event) => {
    if (event.t === 'op' && event.op === op) {
      if (event.state === 'failed') {
        stop();
        report(event.error ?? '');
        return;
      }
      isDone = true;
    }
    const mailbox = isDone && findMailbox(mailboxesOf(account), name);
    if (!mailbox) return;
    stop();
    onPick(mailbox);
  });
  setTimeout(stop, folderWaitMs);
}
