import type { MailActivityRow, MailAnswer, MailApproval } from '../../../src/bridge/records/mail';
import { waitUntil } from '../schedule';
import { removeDraft } from './drafts';
import type { MailStore, StoredApproval, StoredDraft } from './MailStore';
import { mailFailure } from './mailFailure';
import { draftHash, outgoingMessage, type RenderMarkdown } from './outgoingMessage';
import { filedIn } from './storedMail';

const recipientsOf = ({ to, cc, bcc }: StoredDraft) => [...to, ...cc, ...bcc].map(({ addr }) => addr);

/** Asking again answers the approval that still waits. */
export function requestSend(store: MailStore, key: string, requestedBy = 'user', requestedAt = Date.now()): string {
  const draft = store.draft(key).key;
  const waiting = store.pendingApprovals().find((other) => other.draft === draft && other.requestedBy === requestedBy);
  const approval = waiting ?? { key: store.newKey('a'), draft, requestedBy, requestedAt, isPending: true };
  store.approvals.set(approval.key, approval);
  return approval.key;
}

/** The summary is that of the draft as it is now, which is what would go out. */
export function approvalRecord(
  store: MailStore,
  { key, draft, requestedBy, requestedAt }: StoredApproval,
): MailApproval {
  const { account, to, cc, subject } = store.draft(draft);
  const summary = { to: to.map(({ addr }) => addr), cc: cc.map(({ addr }) => addr), subject };
  return { key, draft, account, requestedBy, requestedAt, summary };
}

function refusal(store: MailStore, draft: StoredDraft, hash: string): string | null {
  const { canSend, address } = store.account(draft.account);
  const recipients = recipientsOf(draft);
  const invalid = recipients.find((addr) => !/^[^\s@<>,;]+@[^\s@<>,;]+$/.test(addr));
  if (draftHash(draft) !== hash) return 'mail_changed: This email has changed since it was shown. Look at it again.';
  if (!canSend) return `mail_cannot_send: Sending from ${address} is switched off.`;
  if (recipients.length === 0) return 'mail_no_recipients: Add at least one recipient.';
  return invalid === undefined ? null : `mail_invalid: “${invalid}” is not an email address.`;
}

/** Lets a draft go out at a time, provided that it still is what `hash` stands for. */
export function approveSend(
  store: MailStore,
  key: string,
  hash: string,
  sendAt: number,
  render: RenderMarkdown,
): MailAnswer {
  const approval = store.approvals.get(key);
  if (!approval?.isPending) return { ok: false, error: 'mail_not_pending: This email no longer waits for approval.' };
  const draft = store.draft(approval.draft);
  const error = refusal(store, draft, hash);
  if (error) {
    if (approval.requestedBy === 'user') store.approvals.delete(key);
    return { ok: false, error };
  }
  for (const other of store.pendingApprovals()) if (other.draft === draft.key) other.isPending = false;
  queueDraft(store, draft, sendAt, render, approval.requestedBy);
  return { ok: true };
}

/** Holds a draft until its time. Cancelling, discarding or queueing it anew meanwhile ends this wait. */
export function queueDraft(
  store: MailStore,
  draft: StoredDraft,
  sendAt: number,
  render: RenderMarkdown,
  actor: string,
): void {
  const status = { state: 'queued', sendAt } as const;
  draft.status = status;
  waitUntil(sendAt, () => {
    if (draft.status === status && store.drafts.has(draft.key)) deliver(store, draft, render, actor);
  });
}

/** Nothing leaves: the message is only filed in Sent. An address that ends in ".invalid" shows how a failure looks. */
function deliver(store: MailStore, draft: StoredDraft, render: RenderMarkdown, actor: string): void {
  const unreachable = recipientsOf(draft).find((addr) => /\.invalid$/i.test(addr));
  if (unreachable) {
    const error = `The server knows no ${unreachable}.`;
    draft.status = { state: 'failed', error };
    recordSend(store, actor, draft, 'failed');
    store.tell({ t: 'send-failed', draft: draft.key, error });
    return;
  }
  const thread = threadToJoin(draft) ?? store.newThread(draft.account, draft.subject);
  store.addMessage(thread, outgoingMessage(store, draft, render), filedIn(store.roleMailbox(draft.account, 'sent')));
  removeDraft(store, draft.key);
  recordSend(store, actor, draft, 'sent', thread.key);
  store.tell({ t: 'sent' });
}

/** A conversation has one account and one subject, so an answer that changed either begins a new one. */
function threadToJoin({ thread, account, subject }: StoredDraft) {
  const bare = (text: string) => text.replace(/^((re|fwd?):\s*)+/i, '').trim();
  return thread?.account === account && bare(thread.subject) === bare(subject) ? thread : null;
}

function recordSend(
  store: MailStore,
  actor: string,
  draft: StoredDraft,
  result: MailActivityRow['result'],
  target = draft.key,
): void {
  if (actor === 'user') return;
  store.recordActivity({
    at: Date.now(),
    actor,
    account: draft.account,
    verb: 'send',
    target,
    summary: draft.subject,
    result,
  });
}

export function cancelSend(store: MailStore, key: string): void {
  const draft = store.drafts.get(key);
  if (!draft) throw mailFailure('gone', 'This email has been sent or discarded already.');
  draft.status = { state: 'editing' };
}

/** The draft stays. The reason would go to the agent, and there is none here. */
export function denyApproval(store: MailStore, key: string): void {
  const approval = store.approvals.get(key);
  if (!approval?.isPending) throw mailFailure('not_pending', 'This email no longer waits for approval.');
  approval.isPending = false;
  recordSend(store, approval.requestedBy, store.draft(approval.draft), 'denied');
}
