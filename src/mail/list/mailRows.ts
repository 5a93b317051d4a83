import type { MailStore } from '../../bridge/mailStore';
import type { MailAddress, MailListPage, MailMessageRow, MailThreadRow } from '../../bridge/records/mail';
import { searchQueryOf } from '../viewKeys';

/** A conversation or a single message, as lists show it. */
export interface MailListRow extends Omit<MailMessageRow, 'from'> {
  readonly count: number;
  readonly participants: readonly MailAddress[];
  readonly draft: string | null;
  readonly needsApproval: boolean;
}

/** What an action needs to know of a conversation or message. */
export type MailTarget = Pick<MailListRow, 'key' | 'thread' | 'account' | 'starred'>;

export type MailPage = MailListPage<MailListRow>;

function fromThread({ lastDate, unread, starred, draft = null, ...row }: MailThreadRow): MailListRow {
  return { ...row, thread: row.key, date: lastDate, unread: unread > 0, starred: starred > 0, draft };
}

function fromMessage({ from, ...row }: MailMessageRow): MailListRow {
  return { ...row, count: 1, participants: from ? [from] : [], draft: null, needsApproval: false };
}

function normalised<Row>({ rows, next = null }: MailListPage<Row>, toRow: (row: Row) => MailListRow): MailPage {
  return { rows: rows.map(toRow), next };
}

/** One page of a view. The cursor is the `next` of the page before, or null. */
export async function fetchMailPage(
  store: MailStore,
  view: string,
  account: string | null,
  cursor: unknown,
  limit: number,
  conversations: boolean,
): Promise<MailPage> {
  const query = searchQueryOf(view);
  const args = [query ?? view, account, cursor, limit] as const;
  return conversations
    ? normalised(query === null ? store.threads(...args) : await store.searchThreads(...args), fromThread)
    : normalised(query === null ? store.messages(...args) : await store.searchMessages(...args), fromMessage);
}
