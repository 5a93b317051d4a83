import { mailStore } from '../../bridge/mailStore';
import type { MailEvent, MailOpResult, MailOpVerb } from '../../bridge/records/mail';
import { EventHub } from '../../shared/eventHub';
import { toast } from '../../shared/toast/toast';
import { changeMail } from '../changeMail';
import { formatMailTime } from '../mailDates';
import { toastMailError } from '../mailErrors';
import { bumpMail, onMailEvent } from '../mailState';
import { mailboxesOf } from '../viewKeys';

/** What can be done to threads and messages. */
export type MailVerb = Exclude<MailOpVerb, 'folder_create'>;

type OpArgs = { readonly mailbox: number } | { readonly until: number } | null;

interface OpTexts {
  /** Follows "Couldn't". */
  readonly phrase: string;
  /** The toast, for operations that have one. */
  readonly done?: (count: number, args: OpArgs) => string | null;
}

function mailboxName(args: OpArgs): string {
  return args && 'mailbox' in args ? (mailboxesOf(null).find(({ id }) => id === args.mailbox)?.name ?? '') : '';
}

const opTexts: Readonly<Record<MailVerb, OpTexts>> = {
  archive: { phrase: 'archive', done: (count) => (count === 1 ? 'Archived' : `Archived ${count} conversations`) },
  unarchive: { phrase: 'move to Inbox' },
  trash: { phrase: 'move to Trash', done: () => 'Moved to Trash' },
  untrash: { phrase: 'restore from Trash' },
  read: { phrase: 'mark as read', done: () => 'Marked as read' },
  unread: { phrase: 'mark as unread', done: () => 'Marked as unread' },
  star: { phrase: 'star' },
  unstar: { phrase: 'unstar' },
  move: { phrase: 'move', done: (_, args) => `Moved to ${mailboxName(args)}` },
  label: { phrase: 'label', done: (_, args) => `Labelled ${mailboxName(args)}` },
  unlabel: { phrase: 'remove the label' },
  snooze: {
    phrase: 'snooze',
    done: (_, args) => (args && 'until' in args ? `Snoozed until ${formatMailTime(args.until)}` : null),
  },
  unsnooze: { phrase: 'unsnooze' },
};

/** Tells of each operation that the store has taken. */
export const mailOpApplied = new EventHub<{ readonly verb: MailVerb; readonly keys: readonly string[] }>();

/** Those of the last operation that can still be undone. */
let lastOps: string[] = [];

/** Operations that the store has taken and the server may still refuse. */
const pendingOps = new Map<string, MailVerb>();

function reportLateFailure(event: MailEvent): void {
  if (event.t !== 'op') return;
  const verb = pendingOps.get(event.op);
  pendingOps.delete(event.op);
  if (verb && event.state === 'failed')
    toastMailError(event.error || 'unknown error', `Couldn't ${opTexts[verb].phrase}`);
}

/** Applies an operation to threads or messages and offers to undo it, unless `quiet`. Null when nothing was done. */
export function applyMailOp(
  verb: MailVerb,
  keys: readonly string[],
  args: OpArgs = null,
  { quiet = false } = {},
): MailOpResult | null {
  const store = mailStore();
  if (!store || keys.length === 0) return null;
  onMailEvent(reportLateFailure);
  let result: MailOpResult;
  try {
    result = store.applyOp(verb, [...keys], args);
  } catch (failure) {
    toastMailError(failure, `Couldn't ${opTexts[verb].phrase}`);
    return null;
  }
  const ops = [...result.ops];
  for (const op of ops) pendingOps.set(op, verb);
  mailOpApplied.deliver({ verb, keys });
  bumpMail();
  if (quiet) return result;
  lastOps = ops;
  const text = opTexts[verb].done?.(keys.length, args);
  if (text) toast(text, { label: 'Undo', run: () => undoMailOps(ops) });
  return result;
}

/** Takes out of `ops` what is undone, and stops at the first that fails: false, and it can be called again for the rest. */
export function undoMailOps(ops: string[]): boolean {
  return changeMail((store) => {
    for (; ops[0] !== undefined; ops.shift()) store.undoOp(ops[0]);
  });
}

/** Takes the last change to mails back. False when there is none. */
export function undoLastMailOp(): boolean {
  if (lastOps.length === 0) return false;
  undoMailOps(lastOps);
  return true;
}
