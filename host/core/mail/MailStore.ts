import type {
  MailAccount,
  MailActivityRow,
  MailApproval,
  Mailbox,
  MailDraft,
  MailDraftState,
  MailEvent,
} from '../../../src/bridge/records/mail';
import { found } from './mailFailure';
import type { Filing, MessageContent, StoredMessage, StoredPart, StoredThread } from './storedMail';
import { Timeline } from './Timeline';

type Writable<T> = { -readonly [Name in keyof T]: T[Name] };
type Role = NonNullable<Mailbox['role']>;

export interface StoredDraft extends Writable<Omit<MailDraft, 'attachments'>> {
  /** The conversation that it will join. */
  readonly thread: StoredThread | undefined;
  parts: readonly StoredPart[];
  updatedAt: number;
  /** Replaced as a whole: a wait that ends compares it with the one that it began with. */
  status: { readonly state: MailDraftState; readonly sendAt?: number; readonly error?: string };
}

export interface StoredApproval extends Omit<MailApproval, 'account' | 'summary'> {
  isPending: boolean;
}

export type NewAccount = Pick<MailAccount, 'label' | 'address' | 'displayName' | 'hue'> & Partial<MailAccount>;

const roleNames: readonly (readonly [Role, string])[] = [
  ['inbox', 'Inbox'],
  ['archive', 'Archive'],
  ['sent', 'Sent'],
  ['spam', 'Spam'],
  ['trash', 'Trash'],
];

/** All mail of a vault, in memory. */
export class MailStore {
  readonly accounts = new Map<string, MailAccount>();
  readonly threads = new Timeline<StoredThread>();
  readonly messages = new Timeline<StoredMessage>();
  readonly drafts = new Map<string, StoredDraft>();
  readonly approvals = new Map<string, StoredApproval>();
  /** What agents did, newest first. */
  readonly activity: MailActivityRow[] = [];
  /** What takes an operation back, by its id. */
  readonly undoSteps = new Map<string, () => void>();
  /** In lower case. */
  readonly trustedSenders = new Set<string>();
  readonly meta = new Map<string, string>();
  /** What the next sync brings. */
  readonly arrivals: { readonly account: string; readonly deliver: () => void }[] = [];
  policyJson: string | null = null;
  /** Fills an account that was just added. Null: no account can be added. */
  fillNewAccount: ((account: MailAccount) => void) | null = null;
  /** An account that a person who is signed in can restore. */
  restorableAddress: string | null = null;

  readonly tell: (event: MailEvent) => void;
  private readonly mailboxesByAccount = new Map<string, Mailbox[]>();
  private lastMailboxId = 0;
  private lastId = 0;

  constructor(tell: (event: MailEvent) => void) {
    this.tell = tell;
  }

  /** Begins with "0", which sets it apart from the keys that a mailbox file gives. */
  newKey(prefix: string): string {
    return `${prefix}_0${++this.lastId}`;
  }

  account(id: string): MailAccount {
    return found(this.accounts.get(id), 'account');
  }

  patchAccount(id: string, patch: Partial<MailAccount>): void {
    this.accounts.set(id, { ...this.account(id), ...patch });
  }

  addAccount(given: NewAccount): MailAccount {
    const account: MailAccount = {
      id: this.newKey('acc'),
      canSend: true,
      state: 'idle',
      bodyWindowDays: null,
      signatureMd: '',
      paused: false,
      lastSync: Date.now(),
      ...given,
    };
    this.accounts.set(account.id, account);
    this.mailboxesByAccount.set(account.id, []);
    for (const [role, name] of roleNames) this.addMailbox(account.id, name, 'folder', role);
    return account;
  }

  /** Of one account, or of all. */
  mailboxes(account?: string): readonly Mailbox[] {
    if (account === undefined) return [...this.mailboxesByAccount.values()].flat();
    return this.mailboxesByAccount.get(account) ?? [];
  }

  roleMailbox(account: string, role: Role): Mailbox {
    return found(
      this.mailboxes(account).find((mailbox) => mailbox.role === role),
      'account',
    );
  }

  addMailbox(account: string, path: string, kind: Mailbox['kind'], role?: Role): Mailbox {
    const name = path.slice(path.lastIndexOf('/') + 1);
    const mailbox = { id: ++this.lastMailboxId, name, path, kind, hidden: false, ...(role && { role }) };
    found(this.mailboxesByAccount.get(account), 'account').push(mailbox);
    return mailbox;
  }

  /** It is listed from its first message on. */
  newThread(account: string, subject: string, key = this.newKey('t')): StoredThread {
    return { key, account, subject, messages: [], date: 0 };
  }

  addMessage(thread: StoredThread, content: MessageContent, filing: Filing): StoredMessage {
    const key = `m${thread.key.slice(1)}_${thread.messages.length + 1}`;
    // Field by field: V8 reads objects that were spread together far more slowly, and lists look at all of them.
    const message: StoredMessage = {
      key,
      thread,
      bodyState: 'ready',
      from: content.from,
      to: content.to,
      cc: content.cc,
      bcc: content.bcc,
      date: content.date,
      text: content.text,
      html: content.html,
      parts: content.parts,
      listUnsubscribe: content.listUnsubscribe,
      folder: filing.folder,
      trashedFrom: filing.trashedFrom,
      labels: filing.labels,
      unread: filing.unread,
      starred: filing.starred,
      snoozedUntil: filing.snoozedUntil,
    };
    thread.messages.push(message);
    thread.date = Math.max(thread.date, message.date);
    this.threads.put(thread);
    this.messages.put(message);
    return message;
  }

  message(key: string): StoredMessage {
    return found(this.messages.get(key), 'message');
  }

  draft(key: string): StoredDraft {
    return found(this.drafts.get(key), 'draft');
  }

  /** Those that are being written in a conversation. */
  draftsOf(thread: StoredThread): StoredDraft[] {
    return [...this.drafts.values()].filter((draft) => draft.thread === thread && draft.status.state !== 'queued');
  }

  pendingApprovals(): StoredApproval[] {
    return [...this.approvals.values()].filter((approval) => approval.isPending);
  }

  recordActivity(row: Omit<MailActivityRow, 'id'>): void {
    this.activity.push({ id: this.newKey('act'), ...row });
    this.activity.sort((a, b) => b.at - a.at);
  }
}
