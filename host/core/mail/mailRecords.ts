/** Stored mail in the shapes of the contract. */

import type { MailMessage, MailMessageRow, MailThread, MailThreadRow } from '../../../src/bridge/records/mail';
import type { MailStore } from './MailStore';
import { snippetOf } from './messageText';
import { distinctAddresses, hasAttachments, type StoredMessage, type StoredThread } from './storedMail';

export function threadRow(store: MailStore, thread: StoredThread): MailThreadRow {
  const { key, account, subject, messages, date } = thread;
  const drafts = store.draftsOf(thread);
  // Only what someone other than the user requested counts, so one's own send awaiting its
  // approval doesn't mark the row.
  const isAsked = (draft: string) =>
    store.pendingApprovals().some((approval) => approval.draft === draft && approval.requestedBy !== 'user');
  // `unread` and `starred` are numbers of messages, not flags. The participants are the writers
  // first, then those whom sent messages went to, so a conversation that nobody has answered still
  // names its recipients. Without messages the snippet is empty.
  return {
    key,
    account,
    subject,
    snippet: snippetOf(messages.at(-1)?.text ?? ''),
    lastDate: date,
    unread: messages.filter((message) => message.unread).length,
    count: messages.length,
    starred: messages.filter((message) => message.starred).length,
    hasAttachments: messages.some(hasAttachments),
    participants: distinctAddresses([
      ...messages.flatMap(({ from }) => from ?? []),
      ...messages.flatMap(({ folder, to }) => (folder.role === 'sent' ? to : [])),
    ]),
    draft: drafts.at(-1)?.origin ?? null,
    needsApproval: drafts.some((draft) => isAsked(draft.key)),
  };
}

export function messageRow(message: StoredMessage): MailMessageRow {
  const { account, subject } = message.thread;
  return { ...summary(message), account, subject, hasAttachments: hasAttachments(message) };
}

export function threadRecord(store: MailStore, thread: StoredThread): MailThread {
  return {
    account: thread.account,
    subject: thread.subject,
    messages: thread.messages.map(messageRecord),
    drafts: store.draftsOf(thread).map(({ key, origin, bodyMd }) => ({ key, origin, bodyMd })),
  };
}

/**
 * A part's name is its place counted from 1, the same number that "cid:" uses in a stored body, so
 * the order of `parts` must not change. The folder comes first among the mailboxes, and a label
 * that is also the folder appears once.
 */
function messageRecord(message: StoredMessage): MailMessage {
  const { key, to, cc, bcc, parts, folder, labels, listUnsubscribe, bodyState } = message;
  return {
    ...summary(message),
    to,
    cc,
    bcc,
    attachments: parts.map(({ filename, size, inline }, index) => ({
      message: key,
      part: String(index + 1),
      filename,
      size,
      inline,
    })),
    mailboxes: [...new Set([folder, ...labels])],
    ...(listUnsubscribe && { listUnsubscribe }),
    bodyState,
  };
}

/**
 * The fields that rows and full messages share. `from` is left out altogether when it is unknown,
 * rather than sent as undefined.
 */
function summary({ key, thread, from, date, text, unread, starred }: StoredMessage) {
  return { key, thread: thread.key, ...(from && { from }), date, snippet: snippetOf(text), unread, starred };
}
