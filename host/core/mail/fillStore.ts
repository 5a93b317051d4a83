/*
 * Fills a mail store from a parsed mailbox file. `fillStore` first prepares what can be added or
 * restored later, then adds accounts, threads, drafts and activity in that order, because later
 * steps look up what earlier ones stored: a thread its account, a reply its message, an activity
 * row its thread or draft. Arrivals are only queued, as functions that add their thread when
 * called.
 */
import type { Mailbox } from '../../../src/bridge/records/mail';
import type { Vault } from '../vault';
import { createDraft } from './drafts';
import type { MailStore } from './MailStore';
import {
  type MailboxFile,
  timeOf,
  type WrittenActivity,
  type WrittenDraft,
  type WrittenPart,
  type WrittenThread,
} from './mailboxFile';
import { applyOperation, tellWhenAwake } from './operations';
import type { RenderMarkdown } from './outgoingMessage';
import { queueDraft, requestSend } from './sending';
import { partOfBytes, type StoredPart } from './storedMail';

export interface Filling {
  readonly store: MailStore;
  readonly vault: Vault;
  readonly render: RenderMarkdown;
}

/**
 * Uses the written text when no file is named or the vault has no entry for it.
 */
function partOf(vault: Vault, { name, file, text, inline }: WrittenPart): StoredPart {
  // Read at once: the note's picture may be moved or deleted later, the mail's may not.
  const bytes = file && vault.entry(file) ? vault.bytes(file) : new TextEncoder().encode(text);
  return { ...partOfBytes(name, bytes), inline };
}

/**
 * Matches by path alone, so a written "Inbox" finds the folder that `addAccount` made, and an
 * existing mailbox is taken even if its kind differs.
 */
function mailboxAt(store: MailStore, account: string, path: string, kind: Mailbox['kind']): Mailbox {
  return store.mailboxes(account).find((mailbox) => mailbox.path === path) ?? store.addMailbox(account, path, kind);
}

/**
 * `fillStore` passes one `now` for all its threads; arrivals and new accounts leave it out, so
 * theirs is the moment at which they are added.
 */
function addThread({ store, vault }: Filling, written: WrittenThread, account: string, now = Date.now()): void {
  const { displayName, address } = store.account(account);
  const owner = { name: displayName, addr: address };
  const thread = store.newThread(account, written.subject, written.key);
  const folder = mailboxAt(store, account, written.folder, 'folder');
  const labels = written.labels.map((path) => mailboxAt(store, account, path, 'label'));
  const snoozedUntil = written.snoozed ? timeOf(written.snoozed, now) : 0;
  if (snoozedUntil) tellWhenAwake(store, snoozedUntil);
  for (const { from, to, cc, when, text, html, files, unread, starred, body, listUnsubscribe } of written.messages) {
    const parts = files.map((file) => partOf(vault, file));
    const date = timeOf(when, now);
    // A message without `from` is the owner's own and goes to Sent, whatever the thread's folder;
    // one without recipients is addressed to the owner. `bodyState` is set afterwards because
    // `addMessage` starts it at 'ready'.
    store.addMessage(
      thread,
      { from: from ?? owner, to: to.length > 0 ? to : [owner], cc, bcc: [], date, text, html, parts, listUnsubscribe },
      {
        folder: from ? folder : store.roleMailbox(account, 'sent'),
        trashedFrom: null,
        labels,
        unread,
        starred,
        snoozedUntil,
      },
    ).bodyState = body;
  }
}

function addDraft({ store, vault, render }: Filling, written: WrittenDraft, account: string, now: number): void {
  const { key, replyTo, to, origin, state, error } = written;
  // For a reply the recipients come from the message that it answers, and the written `to` is not
  // used.
  const draft = createDraft(store, { account, ...(replyTo ? { mode: 'reply', replyTo } : { mode: 'new', to }) }, key);
  // Set directly and not through `updateDraft`, which would put the present time into `updatedAt`
  // and tell of a change.
  draft.subject = written.subject ?? draft.subject;
  draft.bodyMd = written.text;
  draft.parts = written.files.map((file) => partOf(vault, file));
  draft.origin = origin;
  draft.updatedAt = timeOf(written.when, now);
  if (state === 'asked') requestSend(store, draft.key, origin, draft.updatedAt);
  else if (state === 'queued') queueDraft(store, draft, timeOf(written.sendAt, now), render, origin);
  else draft.status = { state, ...(error && { error }) };
}

function addActivity(
  store: MailStore,
  { actor, when, verb, target, summary, result }: WrittenActivity,
  now: number,
): void {
  const about = store.threads.get(target ?? '') ?? store.drafts.get(target ?? '');
  // A finished operation is carried out on the store, not just listed, and what `applyOperation`
  // returns goes into the row as `op`.
  const op = about && verb !== 'send' && result === 'done' ? applyOperation(store, verb, [about.key]) : null;
  store.recordActivity({
    at: timeOf(when, now),
    actor,
    verb,
    result,
    summary: summary ?? about?.subject ?? '',
    ...(about && { account: about.account, target: about.key }),
    ...(op && { op }),
  });
}

/** Gives a store only what its first steps need: what there is to add and to restore. */
export function prepareFirstSteps(filling: Filling, file: MailboxFile): void {
  if (file.v === 0) return;
  filling.store.restorableAddress = file.restorableAddress ?? null;
  filling.store.fillNewAccount = ({ id }) => {
    // Without its key each thread gets a new one, so filling a second account doesn't replace the
    // threads of the first.
    for (const thread of file.newAccountThreads) addThread(filling, { ...thread, key: undefined }, id);
  };
}

/** Gives an empty store all that a mailbox file holds. */
export function fillStore(filling: Filling, file: MailboxFile): void {
  const { store } = filling;
  const now = Date.now();
  // Stands before the return below, so that a file without accounts still sets up what can be
  // added or restored.
  prepareFirstSteps(filling, file);
  const [first] = file.accounts.map((account) => store.addAccount(account).id);
  if (first === undefined) return;
  store.meta.set('onboarded', '1');
  store.policyJson = file.policy;
  for (const address of file.trusted) store.trustedSenders.add(address.toLowerCase());
  for (const thread of file.threads) addThread(filling, thread, thread.account ?? first, now);
  for (const draft of file.drafts) addDraft(filling, draft, draft.account ?? first, now);
  for (const row of file.activity) addActivity(store, row, now);
  for (const thread of file.arrivals) {
    const account = thread.account ?? first;
    store.arrivals.push({ account, deliver: () => addThread(filling, thread, account) });
  }
}
