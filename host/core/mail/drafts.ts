/*
 * Creates mail drafts, changes them and turns them into records for callers. `createDraft` puts a
 * draft into the store, filled from the quoted message for a reply or a forward. Later patches and
 * file changes go through `revise`, which alters the stored object in place, takes back a waiting
 * send, tells of the change and counts the revision up.
 */
import type { MailDraft, MailDraftEntry, MailDraftPatch, NewMailDraft } from '../../../src/bridge/records/mail';
import { freePath } from '../files/freeName';
import type { MailStore, StoredDraft } from './MailStore';
import { distinctAddresses, partOfBytes, type StoredMessage, type StoredPart } from './storedMail';

/**
 * The fields that a patch may set. Other names in it are dropped, so key, status, revision or
 * parts can't be changed this way.
 */
const patchFields = ['account', 'to', 'cc', 'bcc', 'subject', 'bodyMd', 'includeQuote'] as const;

/** Answering one's own message goes to those whom it went to. */
function replyRecipients(store: MailStore, { from, to, cc }: StoredMessage, toAll: boolean) {
  const own = new Set(Array.from(store.accounts.values(), ({ address }) => address.toLowerCase()));
  const first = distinctAddresses(!from || own.has(from.addr.toLowerCase()) ? to : [from]);
  if (!toAll) return { to: first, cc: [] };
  const others = [...to, ...cc].filter(({ addr }) => !own.has(addr.toLowerCase()));
  const direct = distinctAddresses([...first, ...others.filter((address) => to.includes(address))]);
  // With `from` Ann, `to` me and Bob, and `cc` Cy, `direct` is Ann and Bob. They lead the joined
  // list, so cutting off its first two leaves Cy, and nobody stands in both fields.
  return { to: direct, cc: distinctAddresses([...direct, ...others]).slice(direct.length) };
}

function answerFields(store: MailStore, quoted: StoredMessage, mode: NewMailDraft['mode']): Partial<StoredDraft> {
  const { thread, key, parts } = quoted;
  const quote = { thread, quoteMessage: key, includeQuote: true };
  // In a reply "Plan" becomes "Re: Plan", while "Re: Plan" stays as it is.
  const subject = (prefix: string, known: RegExp) => (known.test(thread.subject) ? '' : prefix) + thread.subject;
  if (mode !== 'forward')
    return { ...quote, subject: subject('Re: ', /^re:/i), ...replyRecipients(store, quoted, mode === 'reply-all') };
  return {
    ...quote,
    subject: subject('Fwd: ', /^fwd?:/i),
    parts: parts.filter((part) => !part.inline).reduce(withPart, []),
  };
}

/** Files are removed by name, so no two have the same. */
function withPart(parts: readonly StoredPart[], part: StoredPart): readonly StoredPart[] {
  // "a/b.pdf" becomes "a-b.pdf", and an empty name "attachment".
  const name = part.filename.replace(/[/\\]/g, '-') || 'attachment';
  const filename = freePath('', name, (candidate) => parts.some((other) => other.filename === candidate));
  return [...parts, { ...part, filename }];
}

export function createDraft(
  store: MailStore,
  { account, mode, replyTo, to }: NewMailDraft,
  key = store.newKey('d'),
): StoredDraft {
  // Later spreads win: the answer's fields replace the defaults, and a given `to` replaces the
  // reply's recipients. The lookups run before the draft is stored, so one that fails leaves no
  // draft behind.
  const draft: StoredDraft = {
    key,
    account: store.account(account).id,
    thread: undefined,
    to: [],
    cc: [],
    bcc: [],
    subject: '',
    bodyMd: '',
    parts: [],
    includeQuote: false,
    origin: 'user',
    revision: 1,
    updatedAt: Date.now(),
    status: { state: 'editing' },
    ...(mode !== 'new' && answerFields(store, store.message(replyTo ?? ''), mode)),
    ...(to && { to }),
  };
  store.drafts.set(key, draft);
  return draft;
}

const takenBackText = 'Editing cancelled the send. Send or schedule it again.';

/** What waits to go out was approved as it was, so a change takes the send back, and the user is told. */
function revise(store: MailStore, draft: StoredDraft, fields: Partial<StoredDraft>): number {
  if (draft.status.state === 'queued') {
    draft.status = { state: 'editing' };
    store.tell({ t: 'send-failed', draft: draft.key, error: takenBackText });
  }
  Object.assign(draft, fields, { updatedAt: Date.now() });
  store.tell({ t: 'changed', threads: null });
  // A new draft has revision 1, so its first change answers 2.
  return ++draft.revision;
}

/** Answers the new revision. */
export function updateDraft(store: MailStore, key: string, patch: MailDraftPatch): number {
  // Looked up before `revise`, so that a failure here doesn't take back a send.
  if (patch.account !== undefined) store.account(patch.account);
  const fields = patchFields.filter((name) => name in patch).map((name) => [name, patch[name]]);
  return revise(store, store.draft(key), Object.fromEntries(fields));
}

export function addDraftFile(store: MailStore, key: string, name: string, bytes: Uint8Array): void {
  const draft = store.draft(key);
  revise(store, draft, { parts: withPart(draft.parts, partOfBytes(name, bytes)) });
}

export function removeDraftFile(store: MailStore, key: string, name: string): void {
  const draft = store.draft(key);
  revise(store, draft, { parts: draft.parts.filter((part) => part.filename !== name) });
}

/** With all that waits on it: approvals, and a send. */
export function removeDraft(store: MailStore, key: string): void {
  store.drafts.delete(key);
  for (const approval of store.approvals.values()) if (approval.draft === key) store.approvals.delete(approval.key);
}

/**
 * What isn't named here goes out with `fields`, so a new internal field of StoredDraft must be
 * named too if it is to stay inside.
 */
export function draftRecord({
  thread: _thread,
  updatedAt: _updatedAt,
  status: _status,
  parts,
  ...fields
}: StoredDraft): MailDraft {
  return { ...fields, attachments: parts.map(({ filename, size }) => ({ filename, size })) };
}

export function draftEntry({ key, status, origin, updatedAt, subject, to, cc }: StoredDraft): MailDraftEntry {
  return { key, ...status, origin, updatedAt, subject, to, cc };
}
