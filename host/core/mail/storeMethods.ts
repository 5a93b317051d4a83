/*
 * Builds the object through which the page reads and changes the mail store. Most entries pass
 * straight on to a function that works on the store, and what is left here is paging, lookups,
 * base64 for file contents and the choice between null and a failure for something missing. All
 * entries share the one store and the one renderer given at the start. Sending takes two calls:
 * requestSend hands out an approval and a hash, and approveSend wants both back.
 */
import type { MailStoreCalls, MailStoreRequests } from '../../../src/bridge/records/mailMethods';
import { fromBase64, toBase64 } from '../base64';
import type { Answers } from '../host';
import { findContacts } from './contacts';
import {
  addDraftFile,
  createDraft,
  draftEntry,
  draftRecord,
  removeDraft,
  removeDraftFile,
  updateDraft,
} from './drafts';
import type { MailStore } from './MailStore';
import { found, mailFailure } from './mailFailure';
import { type MessageFilter, searchFilter, viewFilter } from './mailFilters';
import { messageRow, threadRecord, threadRow } from './mailRecords';
import { messageBody } from './messageBody';
import { applyOperation, undoOperation } from './operations';
import { draftHash, outgoingMessage, type RenderMarkdown } from './outgoingMessage';
import { partType } from './partType';
import { approvalRecord, approveSend, cancelSend, denyApproval, requestSend } from './sending';
import { threadMarkdown } from './threadMarkdown';

/** No screen asks for these. */
type Unused = 'storageBytes' | 'rebuildSearch';

/** What `host.mail` carries. */
export function storeMethods(
  store: MailStore,
  render: RenderMarkdown,
): Answers<MailStoreCalls, Omit<MailStoreRequests, Unused>> {
  // One fitting message is enough to list the whole thread, and the thread is listed once however
  // many fit. An account that is undefined or empty means all accounts.
  const threadPage = (wanted: MessageFilter, account: string | undefined, cursor: unknown, limit: number) =>
    store.threads.page(
      (thread) => (!account || thread.account === account) && thread.messages.some(wanted),
      cursor,
      limit,
      (thread) => threadRow(store, thread),
    );
  // Here each message is tested by itself, so one thread can give several rows.
  const messagePage = (wanted: MessageFilter, account: string | undefined, cursor: unknown, limit: number) =>
    store.messages.page(
      (message) => (!account || message.thread.account === account) && wanted(message),
      cursor,
      limit,
      messageRow,
    );
  // Part ids count from 1 and arrive as text: "1" reads index 0. For "0" or "x" the index is -1 or
  // NaN, which reads undefined, and that is left to found.
  const partOf = (message: string, part: string) => found(store.message(message).parts[Number(part) - 1], 'attachment');

  return {
    accounts: () => [...store.accounts.values()],
    // Fields left undefined stay out of the patch altogether. The test is against undefined and
    // not for truth, so canSend false still gets through.
    updateAccount: (account, { bodyWindowDays, canSend }) =>
      store.patchAccount(account, {
        ...(bodyWindowDays !== undefined && { bodyWindowDays }),
        ...(canSend !== undefined && { canSend }),
      }),
    counts: () => ({ approvalsPending: store.pendingApprovals().length }),
    mailboxes: (account) => store.mailboxes(account),

    threads: (view, ...page) => threadPage(viewFilter(view), ...page),
    messages: (view, ...page) => messagePage(viewFilter(view), ...page),
    searchThreads: (query, ...page) => threadPage(searchFilter(store, query), ...page),
    searchMessages: (query, ...page) => messagePage(searchFilter(store, query), ...page),
    // An unknown key is answered with null here, while threadMarkdown passes the same lookup
    // through found.
    thread(key) {
      const thread = store.threads.get(key);
      return thread ? threadRecord(store, thread) : null;
    },
    messageThread: (message) => store.messages.get(message)?.thread.key ?? null,
    body: (message, remoteImages) => messageBody(store.message(message), remoteImages),
    attachment: (message, part) => toBase64(partOf(message, part).bytes()),
    // Only parts marked inline are given out this way. The type comes from the file's name:
    // "a.png" gives image/png, while "a.svg" has no entry in partType and goes out as plain bytes.
    inlinePart(message, part) {
      const { filename, bytes, inline } = partOf(message, part);
      if (!inline) throw mailFailure('not_found', 'This file is not shown inside its message.');
      return { mime: partType(filename) ?? 'application/octet-stream', bytes: toBase64(bytes()) };
    },
    threadMarkdown: (key, paths) => threadMarkdown(found(store.threads.get(key), 'conversation'), paths),
    // Stored in lower case and looked up in lower case by isTrusted; both must fold alike or a
    // sender would not be found again.
    trustSender: (address) => void store.trustedSenders.add(address.toLowerCase()),
    isTrusted: (address) => store.trustedSenders.has(address.toLowerCase()),

    // The event is told only after the operation has been applied, so a failure in applyOperation
    // tells the page nothing.
    applyOp(verb, keys, args) {
      const op = applyOperation(store, verb, keys, args);
      store.tell({ t: 'op', op, state: 'done' });
      return { ops: [op], op };
    },
    undoOp: (op) => undoOperation(store, op),

    createDraft: (draft) => createDraft(store, draft).key,
    draft: (key) => (store.drafts.has(key) ? draftRecord(store.draft(key)) : null),
    // Latest change first. The filter makes a new array, so sorting in place doesn't touch the
    // store's own order.
    drafts: (states, account) =>
      [...store.drafts.values()]
        .filter((draft) => states.includes(draft.status.state) && (!account || draft.account === account))
        .sort((a, b) => b.updatedAt - a.updatedAt)
        .map(draftEntry),
    updateDraft: (key, patch) => updateDraft(store, key, patch),
    discardDraft: (key) => removeDraft(store, store.draft(key).key),
    // The path is ignored; name and content come from the other arguments.
    addDraftFile: (key, _path, bytes, name) => addDraftFile(store, key, name, fromBase64(bytes)),
    removeDraftFile: (key, name) => removeDraftFile(store, key, name),
    // Uses the same function as the real sending, so signature and quote appear in the preview
    // too.
    renderDraft: (key) => ({ html: outgoingMessage(store, store.draft(key), render).html }),
    contacts: (typed, limit) => findContacts(store, typed, limit),

    draftHash: (key) => draftHash(store.draft(key)),
    // The hash is taken in the same call as the request. approveSend hashes the draft afresh and
    // refuses if the two differ, so an edit of the subject between the calls needs a new look.
    requestSend: (key) => ({ approval: requestSend(store, key), hash: draftHash(store.draft(key)) }),
    approveSend: (approval, hash, sendAt) => approveSend(store, approval, hash, sendAt, render),
    cancelSend: (key) => cancelSend(store, key),
    // Any state that isn't empty gives the approvals still waiting; without one, those already
    // settled come along as well.
    approvals: (state) =>
      (state ? store.pendingApprovals() : [...store.approvals.values()]).map((approval) =>
        approvalRecord(store, approval),
      ),
    deny: (approval) => denyApproval(store, approval),
    activity: (limit) => store.activity.slice(0, limit),
    policyJson: () => store.policyJson,

    // Only a missing key becomes null; a stored empty string comes back as it is.
    meta: (key) => store.meta.get(key) ?? null,
    setMeta: (key, value) => void store.meta.set(key, value),
    storeId: () => 'preview',
    // No other process writes a store in memory.
    dataVersion: () => 1,
  };
}
