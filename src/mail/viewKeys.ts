import type { Mailbox } from '../bridge/records/mail';
import { decodeLinkPath } from '../shared/text/linkText';
import { withMailStore } from './mailErrors';

/** The fixed views. Other keys are "mailbox:<id>" and "search:<encoded query>". */
const mailViewLabels: ReadonlyMap<string, string> = new Map([
  ['inbox', 'Inbox'],
  ['approvals', 'Needs approval'],
  ['starred', 'Starred'],
  ['snoozed', 'Snoozed'],
  ['drafts', 'Drafts'],
  ['scheduled', 'Scheduled'],
  ['sent', 'Sent'],
  ['all', 'All mail'],
  ['spam', 'Spam'],
  ['trash', 'Trash'],
  ['activity', 'Agent activity'],
]);

/** Filters over a view, each a search for its term. */
export const mailChips = [
  { chip: 'all', label: 'All', term: null },
  { chip: 'unread', label: 'Unread', term: 'is:unread' },
  { chip: 'starred', label: 'Starred', term: 'is:starred' },
  { chip: 'attachments', label: 'Attachments', term: 'has:attachment' },
] as const;

export type MailChip = (typeof mailChips)[number]['chip'];

/** A key may end in "@" and the id of the one account that it shows. */
export function splitMailViewAccount(key: string): { readonly view: string; readonly account: string | null } {
  const at = key.lastIndexOf('@acc_');
  return at < 0 ? { view: key, account: null } : { view: key.slice(0, at), account: key.slice(at + 1) };
}

/** The mailboxes of an account; none when the store fails. */
export function mailboxesOf(account: string | null): readonly Mailbox[] {
  return withMailStore([], (store) => store.mailboxes(account));
}

function mailboxName(view: string): string | undefined {
  return view.startsWith('mailbox:') ? mailboxesOf(null).find(({ id }) => view === `mailbox:${id}`)?.name : undefined;
}

export function mailViewTitle(view: string): string {
  const query = searchQueryOf(view);
  if (query !== null) return `Results for “${query}”`;
  return mailViewLabels.get(view) ?? mailboxName(view) ?? 'Email';
}

export function searchViewKey(query: string): string {
  return `search:${encodeURIComponent(query)}`;
}

/** The words that a view searches for; null for a view that is no search. */
export function searchQueryOf(view: string): string | null {
  return view.startsWith('search:') ? decodeLinkPath(view.slice('search:'.length)) : null;
}

/** Whether a view shows what somebody has searched for, not a chip. */
export function isTypedSearch(view: string, account: string | null): boolean {
  return searchQueryOf(view) !== null && parseChipView(view, account).chip === 'all';
}

/** The view that shows a chip over another view. */
export function chipViewKey(base: string, chip: MailChip): string {
  const term = mailChips.find((row) => row.chip === chip)?.term;
  if (!term) return base;
  const name = mailboxName(base) ?? base;
  return searchViewKey(`in:${/\s/.test(name) ? `"${name}"` : name} ${term}`);
}

/**
 * The view and the chip that a key of `chipViewKey` stands for. Any other view is its own base, under the chip "all".
 */
export function parseChipView(
  view: string,
  account: string | null,
): { readonly base: string; readonly chip: MailChip } {
  const [, written, term] = /^in:("[^"]*"|\S+) (\S+)$/.exec(searchQueryOf(view) ?? '') ?? [];
  const chip = mailChips.find((row) => row.term === term)?.chip;
  if (written === undefined || !chip) return { base: view, chip: 'all' };
  const name = written.replace(/^"|"$/g, '');
  if (mailViewLabels.has(name)) return { base: name, chip };
  const mailbox = mailboxesOf(account).find((candidate) => candidate.name === name);
  return mailbox ? { base: `mailbox:${mailbox.id}`, chip } : { base: view, chip: 'all' };
}
