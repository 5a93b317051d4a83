/** What the page asks about mail, and what it is told. Types only: both sides import them. */

import type { Base64 } from './bytes';
import type {
  MailAccount,
  MailActivityRow,
  MailAddress,
  MailAnswer,
  MailApproval,
  MailArchiveState,
  MailBodyContent,
  Mailbox,
  MailControlMessage,
  MailDraft,
  MailDraftEntry,
  MailDraftPatch,
  MailDraftState,
  MailEvent,
  MailExit,
  MailListPage,
  MailMessageRow,
  MailOpArgs,
  MailOpResult,
  MailOpVerb,
  MailPartRef,
  MailReveal,
  MailRunnerState,
  MailThread,
  MailThreadRow,
  NewMailDraft,
} from './mail';

export interface MailCalls {
  /** Whether there is a store. Asked again only after the event "ready". */
  'host.mailStoreOpen'(): boolean;
  /** Carries the methods of `MailStoreCalls`. */
  'host.mail'(method: string, args: readonly unknown[]): unknown;
}

export interface MailRequests {
  /** Carries the methods of `MailStoreRequests`. */
  'host.mail'(method: string, args: readonly unknown[]): unknown;
  /** Can be asked again; the event "ready" follows. */
  'host.mailRunnerStart'(): MailRunnerState;
  /** Says only whether the runner took the message. */
  'host.mailControl'(message: MailControlMessage): MailAnswer;
  /** Aligned with the addresses: `data:` sources, never the remote address. */
  'host.mailImages'(urls: readonly string[]): readonly (string | null)[];
  /** By account. */
  'host.mailArchiveStates'(): Readonly<Record<string, MailArchiveState>>;
}

/** Attachments that leave the app. */
export interface MailAttachmentRequests {
  'host.mailOpenAttachment'(part: MailPartRef): MailAnswer;
  'host.mailSaveAttachmentAs'(part: MailPartRef): MailAnswer;
}

export interface MailPushes {
  mailEvent(event: MailEvent): void;
  mailExit(exit: MailExit): void;
  mailReveal(reveal: MailReveal): void;
}

/** The mail store. An account of null means all accounts. */
export interface MailStoreCalls {
  accounts(): readonly MailAccount[];
  updateAccount(account: string, patch: { readonly bodyWindowDays?: number | null; readonly canSend?: boolean }): void;
  counts(account: null): { readonly approvalsPending: number };
  mailboxes(account: string | null): readonly Mailbox[];
  /** Newest first, like all lists. The cursor is the `next` of the page before, or null. */
  threads(view: string, account: string | null, cursor: unknown, limit: number): MailListPage<MailThreadRow>;
  messages(view: string, account: string | null, cursor: unknown, limit: number): MailListPage<MailMessageRow>;
  thread(key: string): MailThread | null;
  /** The thread that a message belongs to. */
  messageThread(message: string): string | null;
  trustSender(address: string): void;
  isTrusted(address: string): boolean;
  /** Keys of threads or of single messages. Each of the answered ids can be undone. */
  applyOp(verb: MailOpVerb, keys: readonly string[], args: MailOpArgs | null): MailOpResult;
  undoOp(op: string): void;
  createDraft(draft: NewMailDraft): string;
  draft(key: string): MailDraft | null;
  drafts(states: readonly MailDraftState[], account: string | null): readonly MailDraftEntry[];
  /** Answers the new revision: another one after each change. */
  updateDraft(key: string, patch: MailDraftPatch): number;
  discardDraft(key: string): void;
  addDraftFile(key: string, path: null, bytes: Base64, name: string): void;
  removeDraftFile(key: string, name: string): void;
  /** Stands for all that would be sent. */
  draftHash(key: string): string;
  requestSend(key: string): { readonly approval: string; readonly hash: string };
  /** Fails once the mail is gone. */
  cancelSend(key: string): void;
  approvals(state: 'pending' | null): readonly MailApproval[];
  deny(approval: string, reason: string | null): void;
  contacts(typed: string, limit: number): readonly MailAddress[];
  activity(limit: number, before: null): readonly MailActivityRow[];
  /** JSON text of an `AgentMailPolicy`. */
  policyJson(): string | null;
  meta(key: string): string | null;
  setMeta(key: string, value: string): void;
  storeId(): string;
  /** Changes when another process writes the store. */
  dataVersion(): unknown;
}

/** Methods of the store that take too long to wait for with the page standing still. */
export interface MailStoreRequests {
  searchThreads(query: string, account: string | null, cursor: unknown, limit: number): MailListPage<MailThreadRow>;
  searchMessages(query: string, account: string | null, cursor: unknown, limit: number): MailListPage<MailMessageRow>;
  /** `base` is where the parts that a message shows inside its text are found. */
  body(message: string, remoteImages: boolean, base: string): MailBodyContent;
  attachment(message: string, part: string): Base64;
  inlinePart(message: string, part: string): { readonly mime: string; readonly bytes: Base64 };
  /** `paths` says where attachments were saved in the vault, by "<message>/<part>". */
  threadMarkdown(
    key: string,
    paths: Readonly<Record<string, string>>,
  ): { readonly stem: string; readonly text: string };
  renderDraft(key: string): { readonly html: string };
  storageBytes(): unknown;
  rebuildSearch(): unknown;
  /** Lets a draft go out at `sendAt`, provided that it still is what `hash` stands for. */
  approveSend(approval: string, hash: string, sendAt: number): MailAnswer;
}
