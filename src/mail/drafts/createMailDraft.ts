import { type MailStore, mailStore } from '../../bridge/mailStore';
import type { MailAccount, MailDraftPatch, NewMailDraft } from '../../bridge/records/mail';
import { toastMailError } from '../mailErrors';
import { bumpMail, mailAccountById, mailAccounts, mailDefaultAccount } from '../mailState';
import { openMailCompose } from '../routes';
import { rememberUntouched } from './untouchedDrafts';

type DraftMode = NewMailDraft['mode'];
export type ReplyMode = Exclude<DraftMode, 'new'>;

export type DraftText = Pick<MailDraftPatch, 'subject' | 'bodyMd'>;

interface DraftRequest {
  readonly mode: DraftMode;
  /** A message, or a thread for its last one. */
  readonly replyTo?: string;
  readonly account?: string | null | undefined;
  readonly to?: readonly string[];
  readonly text?: DraftText;
  /** The caller shows the draft itself. */
  readonly inline?: boolean;
}

export function sendableMailAccounts(): readonly MailAccount[] {
  return mailAccounts.value.filter(({ canSend }) => canSend);
}

/** The named account if it can send, else the one that stands in for it, else any. Null without accounts. */
function sendingAccountFor(mode: DraftMode, account?: string | null): MailAccount | null {
  const named = mailAccountById(account);
  const standIn = mailAccountById(mode === 'new' ? mailDefaultAccount.value : named?.replyVia);
  return (
    [named, standIn, ...mailAccounts.value].find((candidate) => candidate?.canSend) ?? mailAccounts.value[0] ?? null
  );
}

function answeredMessage(store: MailStore, request: DraftRequest): Pick<DraftRequest, 'replyTo' | 'account'> {
  if (!request.replyTo?.startsWith('t_')) return request;
  const thread = store.thread(request.replyTo);
  const last = thread?.messages.at(-1);
  if (!thread || !last) throw new Error(`${request.replyTo} is not a thread in this vault.`);
  return { replyTo: last.key, account: request.account ?? thread.account };
}

/** Makes a draft, opens it and answers its key. Null when there is no account, or after a toast that says why not. */
export function createMailDraft(request: DraftRequest): string | null {
  const store = mailStore();
  if (!store) return null;
  const { mode, to, text, inline } = request;
  try {
    const { replyTo, account } = answeredMessage(store, request);
    const sender = sendingAccountFor(mode, account);
    if (!sender) return null;
    const key = store.createDraft({
      account: sender.id,
      mode,
      ...(replyTo ? { replyTo } : {}),
      ...(to ? { to: to.map((addr) => ({ addr })) } : {}),
    });
    if (text?.subject || text?.bodyMd) store.updateDraft(key, text);
    rememberUntouched(store, key);
    bumpMail();
    if (!inline) openMailCompose(key);
    return key;
  } catch (failure) {
    toastMailError(failure);
    return null;
  }
}
