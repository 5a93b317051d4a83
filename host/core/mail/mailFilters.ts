/** Which messages a view or a search shows. */

import { searchKey } from '../../../src/shared/text/searchKey';
import type { MailStore } from './MailStore';
import { addressText, hasAttachments, type StoredMessage } from './storedMail';

export type MessageFilter = (message: StoredMessage) => boolean;

/**
 * The rule for lists that gather from several mailboxes: a starred or labelled message leaves them
 * once it is in the trash or in spam, and comes back with its folder.
 */
const isKept: MessageFilter = ({ folder }) => folder.role !== 'trash' && folder.role !== 'spam';

const views = new Map<string, (message: StoredMessage, now: number) => boolean>([
  ['inbox', (message, now) => message.folder.role === 'inbox' && message.snoozedUntil <= now],
  ['starred', (message) => message.starred && isKept(message)],
  ['snoozed', (message, now) => message.snoozedUntil > now && isKept(message)],
  ['sent', ({ folder }) => folder.role === 'sent'],
  ['all', isKept],
  ['spam', ({ folder }) => folder.role === 'spam'],
  ['trash', ({ folder }) => folder.role === 'trash'],
]);

const flags = new Map<string, MessageFilter>([
  ['is:unread', (message) => message.unread],
  ['is:starred', (message) => message.starred],
  ['has:attachment', hasAttachments],
]);

/** An unknown view shows nothing. */
export function viewFilter(view: string): MessageFilter {
  // The time is taken once for the filter, so all messages of one listing are judged by the same
  // moment. A filter that is kept for later would not notice a snooze that ends.
  const now = Date.now();
  const fixed = views.get(view);
  if (fixed) return (message) => fixed(message, now);
  // For any other view the number is NaN, which equals no id, so nothing passes. "mailbox:4" shows
  // what lies in folder 4 even if that is spam, but what merely bears the label 4 only while it is
  // kept.
  const id = Number(/^mailbox:(\d+)$/.exec(view)?.[1]);
  return (message) => message.folder.id === id || (message.labels.some((label) => label.id === id) && isKept(message));
}

/** Every term must hold. Spam and trash are searched only when the query names them. */
export function searchFilter(store: MailStore, query: string): MessageFilter {
  // Quoted words stay one term, also behind "in:". The query `in:"Old Bills" is:starred` gives two
  // terms, and the first loses its quotes below to become "in:old bills".
  const terms = searchKey(query).match(/(?:in:)?"[^"]*"|\S+/g) ?? [];
  const filters = terms.map((term) => flags.get(term) ?? termFilter(store, term.replace(/^(in:)?"(.*)"$/, '$1$2')));
  if (!terms.some((term) => term.startsWith('in:'))) filters.unshift(isKept);
  return (message) => filters.every((filter) => filter(message));
}

function termFilter(store: MailStore, term: string): MessageFilter {
  if (!term.startsWith('in:')) return (message) => searchedText(message).includes(term);
  const place = term.slice('in:'.length);
  if (views.has(place) || place.startsWith('mailbox:')) return viewFilter(place);
  // All accounts are looked through, so one name may stand for several mailboxes, and a message in
  // any of them passes.
  const named = store
    .mailboxes()
    .filter(({ name, path }) => searchKey(name) === place || searchKey(path) === place)
    .map(({ id }) => viewFilter(`mailbox:${id}`));
  return (message) => named.some((filter) => filter(message));
}

/**
 * Folding the whole text is done once for each message. Folder, labels and flags aren't part of
 * it, so filing a message leaves the kept text valid.
 */
const searchedTexts = new WeakMap<StoredMessage, string>();

function searchedText(message: StoredMessage): string {
  let searched = searchedTexts.get(message);
  if (searched === undefined) {
    const { thread, from, to, cc, parts, text } = message;
    const people = [...(from ? [from] : []), ...to, ...cc].map(addressText);
    searched = searchKey([thread.subject, ...people, ...parts.map((part) => part.filename), text].join('\n'));
    searchedTexts.set(message, searched);
  }
  return searched;
}
