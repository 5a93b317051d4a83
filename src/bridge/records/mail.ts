/** What page and host tell each other about mail. Types only: both sides import them. Times are milliseconds. */

export interface MailAddress {
  readonly name?: string;
  readonly addr: string;
}

type MailAccountState = 'idle' | 'syncing' | 'paused' | 'reconnect' | 'offline' | 'error';

export interface MailAccount {
  readonly id: string;
  readonly label: string;
  readonly address: string;
  readonly displayName: string;
  readonly hue: number;
  readonly canSend: boolean;
  /** The account that answers for one that can't send. */
  readonly replyVia?: string;
  readonly state: MailAccountState;
  readonly lastError?: string;
  /** Null: bodies of all mails are kept. */
  readonly bodyWindowDays?: number | null;
  readonly signatureMd: string;
  readonly paused: boolean;
  readonly lastSync: number | null;
}

export interface MailAccountStatus {
  readonly id: string;
  readonly state: MailAccountState;
  readonly done: number;
  readonly total: number;
  readonly error?: string;
  readonly last_sync: number | null;
}

export interface Mailbox {
  /** Unique over all accounts. */
  readonly id: number;
  readonly name: string;
  readonly path: string;
  readonly kind: 'folder' | 'label';
  readonly hidden: boolean;
  /** Absent: the user's own. */
  readonly role?: 'inbox' | 'archive' | 'spam' | 'trash' | 'sent';
}

export interface MailListPage<Row> {
  readonly rows: readonly Row[];
  /** Where the next page begins; null after the last one. */
  readonly next: unknown;
}

export interface MailThreadRow {
  readonly key: string;
  readonly account: string;
  readonly subject: string;
  readonly snippet: string;
  readonly lastDate: number;
  readonly unread: number;
  readonly count: number;
  readonly starred: number;
  readonly hasAttachments: boolean;
  readonly participants: readonly MailAddress[];
  /** Who wrote a draft that waits here: "user", or an agent. */
  readonly draft?: string | null;
  readonly needsApproval: boolean;
}

export interface MailMessageRow {
  readonly key: string;
  readonly thread: string;
  readonly account: string;
  readonly subject: string;
  readonly snippet: string;
  readonly date: number;
  readonly unread: boolean;
  readonly starred: boolean;
  readonly hasAttachments: boolean;
  readonly from?: MailAddress;
}

export interface MailThread {
  readonly account: string;
  readonly subject: string;
  /** The latest last. */
  readonly messages: readonly MailMessage[];
  readonly drafts: readonly { readonly key: string; readonly origin: string; readonly bodyMd: string }[];
}

export interface MailMessage {
  readonly key: string;
  readonly thread: string;
  readonly from?: MailAddress;
  readonly to: readonly MailAddress[];
  readonly cc: readonly MailAddress[];
  readonly bcc: readonly MailAddress[];
  readonly date: number;
  readonly snippet: string;
  readonly unread: boolean;
  readonly starred: boolean;
  readonly attachments: readonly MailAttachment[];
  readonly mailboxes: readonly Mailbox[];
  /** The header as it is. */
  readonly listUnsubscribe?: string;
  /** Changes whenever the body arrives or fails to. */
  readonly bodyState: string;
}

/** What names an attachment towards the host. */
export interface MailPartRef {
  readonly message: string;
  readonly part: string;
}

export interface MailAttachment extends MailPartRef {
  readonly filename: string;
  readonly size: number;
  readonly inline: boolean;
}

export interface MailBodyContent {
  readonly state: 'none' | 'failed' | 'ready';
  readonly html?: string;
  readonly text: string;
  /** Where the quoted end begins in `text`. */
  readonly quoteAt?: number;
  /** Addresses of remote pictures that were held back. */
  readonly remote: readonly string[];
}

export interface MailDraft {
  readonly key: string;
  readonly account: string;
  readonly to: readonly MailAddress[];
  readonly cc: readonly MailAddress[];
  readonly bcc: readonly MailAddress[];
  readonly subject: string;
  readonly bodyMd: string;
  /** Rises with every change, whoever made it. */
  readonly revision: number;
  /** "user", or an agent. */
  readonly origin: string;
  readonly attachments: readonly { readonly filename: string; readonly size: number }[];
  readonly quoteMessage?: string;
  readonly includeQuote: boolean;
}

export type MailDraftPatch = Partial<
  Pick<MailDraft, 'account' | 'to' | 'cc' | 'bcc' | 'subject' | 'bodyMd' | 'includeQuote'>
>;

export interface NewMailDraft {
  readonly account: string;
  readonly mode: 'new' | 'reply' | 'reply-all' | 'forward';
  readonly replyTo?: string;
  readonly to?: readonly MailAddress[];
}

/** "unknown": nobody can tell whether it went out. */
export type MailDraftState = 'editing' | 'queued' | 'missed' | 'failed' | 'unknown';

export interface MailDraftEntry {
  readonly key: string;
  readonly state: MailDraftState;
  readonly sendAt?: number;
  readonly origin: string;
  readonly updatedAt: number;
  readonly subject: string;
  readonly error?: string;
  readonly to: readonly MailAddress[];
  readonly cc: readonly MailAddress[];
}

export interface MailApproval {
  readonly key: string;
  readonly draft: string;
  readonly account: string;
  /** "user", or an agent. */
  readonly requestedBy: string;
  readonly requestedAt: number;
  readonly summary: { readonly to: readonly string[]; readonly cc: readonly string[]; readonly subject: string };
}

export interface MailActivityRow {
  readonly id: string;
  readonly at: number;
  readonly actor: string;
  readonly account?: string;
  readonly verb: MailOpVerb | 'send';
  readonly target?: string;
  readonly summary?: string;
  readonly result: 'done' | 'sent' | 'failed' | 'refused' | 'denied';
  readonly op?: string;
}

export type MailOpVerb =
  | 'archive'
  | 'unarchive'
  | 'trash'
  | 'untrash'
  | 'read'
  | 'unread'
  | 'star'
  | 'unstar'
  | 'move'
  | 'label'
  | 'unlabel'
  | 'snooze'
  | 'unsnooze'
  | 'folder_create';

export type MailOpArgs =
  { readonly mailbox: number } | { readonly until: number } | { readonly name: string; readonly account: string };

export interface MailOpResult {
  /** Undoing all of them undoes the operation. */
  readonly ops: readonly string[];
  /** Of an operation without keys, such as making a folder. */
  readonly op?: string;
}

export interface AgentMailPolicy {
  readonly v: 1;
  readonly agents: boolean;
  readonly undo_seconds: number;
  readonly accounts: Readonly<
    Record<string, { readonly access: 'off' | 'read' | 'organize' | 'draft' | 'send'; readonly auto_send: boolean }>
  >;
}

export interface ImapServer {
  readonly host: string;
  readonly port: number;
  readonly security: 'tls' | 'starttls' | 'plain';
}

export interface ImapConfig {
  readonly imap: ImapServer;
  readonly smtp: ImapServer;
  readonly username: string;
}

/** An answer that may be a refusal. */
export interface MailAnswer {
  readonly ok: boolean;
  readonly error?: string;
}

/** The process that fetches and sends. */
export interface MailRunnerState {
  readonly state: 'running' | 'busy' | 'error' | 'no-keyring' | 'no-binary';
  readonly error?: string;
  /** Who runs it instead of us, when "busy". */
  readonly holder?: { readonly pid: number; readonly kind: string };
}

export type MailControlMessage =
  | { readonly t: 'focus'; readonly on: boolean }
  | { readonly t: 'sync-now'; readonly account: string | null }
  | { readonly t: 'fetch-body'; readonly message: string }
  | {
      readonly t: 'auth-start';
      readonly req: string;
      readonly provider: 'gmail' | 'microsoft';
      readonly login_hint: string | null;
    }
  | { readonly t: 'auth-cancel'; readonly req: string }
  | { readonly t: 'imap-discover'; readonly req: string; readonly address: string }
  | ({
      readonly t: 'imap-add';
      readonly req: string;
      readonly address: string;
      readonly display_name: string;
      readonly password: string;
    } & ImapConfig);

export type MailEvent =
  | { readonly t: 'ready'; readonly kind: 'app' }
  /** Null: anything may have changed. */
  | { readonly t: 'changed'; readonly threads: readonly string[] | null }
  | { readonly t: 'op'; readonly op: string; readonly state: 'done' | 'failed'; readonly error?: string }
  | { readonly t: 'sent' }
  | { readonly t: 'send-failed'; readonly draft: string; readonly error: string }
  | {
      readonly t: 'approval';
      readonly draft: string;
      readonly auto: boolean;
      readonly send_at: number | null;
      readonly requested_by: string;
      readonly subject: string;
    }
  | { readonly t: 'auth-open'; readonly url: string }
  | { readonly t: 'auth-done'; readonly req: string; readonly account: { readonly id: string } }
  | { readonly t: 'auth-error'; readonly req: string; readonly code: string; readonly message: string }
  | { readonly t: 'imap-discovered'; readonly req: string; readonly config: ImapConfig | null }
  | { readonly t: 'status'; readonly accounts: readonly MailAccountStatus[] }
  | ({ readonly t: 'archive'; readonly account: string } & MailArchiveState);

export interface MailArchiveState {
  readonly state: string;
  readonly objects: number;
  readonly pending: number;
}

/** The runner ended. */
export interface MailExit {
  readonly code: number;
}

/** What the host wants shown, as after a tapped notification. */
export type MailReveal =
  { readonly thread: string } | { readonly approval: string } | { readonly draft: string } | { readonly view: string };
