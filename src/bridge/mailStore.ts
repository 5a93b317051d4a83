import { type ReadonlySignal, signal } from '@preact/signals';
import { isPlainObject } from '../shared/recordRules';
import { base64ToBytes, bytesToBase64 } from './base64';
import { callHost } from './hostCall';
import { errorText } from './hostErrors';
import { requestHost } from './hostRequest';
import { methodProxy } from './methodProxy';
import { subscribeMailEvents } from './pushHubs';
import type {
  MailAccount,
  MailActivityRow,
  MailAddress,
  MailApproval,
  MailBodyContent,
  Mailbox,
  MailDraft,
  MailDraftEntry,
  MailDraftPatch,
  MailDraftState,
  MailListPage,
  MailMessageRow,
  MailOpArgs,
  MailOpVerb,
  MailThread,
  MailThreadRow,
  NewMailDraft,
} from './records/mail';
import { currentVault } from './vaultSettings';

/**
 * The host's mail store. Methods that answer a promise may be outstanding together; all others block the page. An
 * account of null means all accounts.
 */
export interface MailStore {
  accounts(): readonly MailAccount[];
  updateAccount(account: string, patch: { readonly bodyWindowDays?: number | null; readonly canSend?: boolean }): void;
  counts(account: null): { readonly approvalsPending: number };
  mailboxes(account: string | null): readonly Mailbox[];

  // Lists, newest first. The cursor is the `next` of the page before, or null.
  threads(view: string, account: string | null, cursor: unknown, limit: number): MailListPage<MailThreadRow>;
  messages(view: string, account: string | null, cursor: unknown, limit: number): MailListPage<MailMessageRow>;
  searchThreads(
    query: string,
    account: string | null,
    cursor: unknown,
    limit: number,
  ): Promise<MailListPage<MailThreadRow>>;
  searchMessages(
    query: string,
    account: string | null,
    cursor: unknown,
    limit: number,
  ): Promise<MailListPage<MailMessageRow>>;

  // Reading
  thread(key: string): MailThread | null;
  /** The thread that a message belongs to. */
  messageThread(message: string): string | null;
  /** `base` is where the parts that a message shows inside its text are found. */
  body(message: string, remoteImages: boolean, base: string): Promise<MailBodyContent>;
  attachment(message: string, part: string): Promise<Uint8Array<ArrayBuffer>>;
  inlinePart(message: string, part: string): Promise<MailInlinePart>;
  /** `paths` says where attachments were saved in the vault, by "<message>/<part>". */
  threadMarkdown(
    key: string,
    paths: Readonly<Record<string, string>>,
  ): Promise<{ readonly stem: string; readonly text: string }>;
  trustSender(address: string): void;
  isTrusted(address: string): boolean;

  // Changing
  /** Keys of threads or of single messages. Each of the answered ids can be undone. */
  applyOp(
    verb: MailOpVerb,
    keys: readonly string[],
    args: MailOpArgs | null,
  ): { readonly ops: readonly string[]; readonly op?: string };
  undoOp(op: string): void;

  // Writing and sending
  createDraft(draft: NewMailDraft): string;
  draft(key: string): MailDraft | null;
  drafts(states: readonly MailDraftState[], account: string | null): readonly MailDraftEntry[];
  /** Answers the new revision. */
  updateDraft(key: string, patch: MailDraftPatch): number;
  discardDraft(key: string): void;
  addDraftFile(key: string, path: null, bytes: Uint8Array, name: string): void;
  removeDraftFile(key: string, name: string): void;
  renderDraft(key: string): Promise<{ readonly html: string }>;
  /** Stands for all that would be sent. */
  draftHash(key: string): string;
  requestSend(key: string): { readonly approval: string; readonly hash: string };
  /** Fails once the mail is gone. */
  cancelSend(key: string): void;
  approvals(state: 'pending' | null): readonly MailApproval[];
  deny(approval: string, reason: string | null): void;
  contacts(typed: string, limit: number): readonly MailAddress[];

  // Agents, and the store itself
  activity(limit: number, before: null): readonly MailActivityRow[];
  /** JSON text of an `AgentMailPolicy`. */
  policyJson(): string | null;
  meta(key: string): string | null;
  setMeta(key: string, value: string): void;
  storeId(): string;
  /** Changes when another process writes the store. */
  dataVersion(): unknown;
  storageBytes(): Promise<unknown>;
  rebuildSearch(): Promise<unknown>;
}

export interface MailInlinePart {
  readonly mime: string;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

const storeError = signal<string | null>(null);

/** Why the store could not be opened, or null. */
export const mailStoreError: ReadonlySignal<string | null> = storeError;

/** Undefined: not asked for yet. Null: the host has none, or could not open it. */
let store: MailStore | null | undefined;
let followsMailEvents = false;

/** The mail store, or null when there is none. Opened on first use, and again after the host says that it is ready. */
export function mailStore(): MailStore | null {
  if (!followsMailEvents) {
    followsMailEvents = true;
    subscribeMailEvents((event) => {
      if (event.t === 'ready' && store === null) store = undefined;
    });
  }
  if (store === undefined) store = openStore();
  return store;
}

function openStore(): MailStore | null {
  if (!currentVault()) return null;
  try {
    const opened = callHost('host.mailStoreOpen');
    storeError.value = null;
    return opened ? methodProxy<MailStore>(mailMethod) : null;
  } catch (error) {
    storeError.value = errorText(error);
    return null;
  }
}

/** Methods that take too long to wait for with the page standing still. */
const asynchronousMethods: ReadonlySet<string> = new Set([
  'searchThreads',
  'searchMessages',
  'body',
  'attachment',
  'inlinePart',
  'renderDraft',
  'threadMarkdown',
  'storageBytes',
  'rebuildSearch',
]);

function mailMethod(name: string): (...args: unknown[]) => unknown {
  const sent = (args: readonly unknown[]) => [
    name,
    args.map((argument) => (argument instanceof Uint8Array ? bytesToBase64(argument) : argument)),
  ];
  if (!asynchronousMethods.has(name)) return (...args) => callHost('host.mail', sent(args));
  return async (...args) => withBytes(name, await requestHost('host.mail', sent(args)));
}

/** Files arrive as base64. */
function withBytes(method: string, answer: unknown): unknown {
  if (method === 'attachment' && typeof answer === 'string') return base64ToBytes(answer);
  if (method === 'inlinePart' && isPlainObject(answer)) {
    const { mime, bytes } = answer;
    return { mime, bytes: typeof bytes === 'string' ? base64ToBytes(bytes) : bytes };
  }
  return answer;
}
