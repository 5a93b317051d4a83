/*
 * Picks the icon, title and text for a list without rows by its kind and draws them as a notice
 * without actions.
 */
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';

interface MailEmptyStateProps {
  readonly kind: 'inbox' | 'search' | 'drafts' | 'other';
  /**
   * Null or left out, the inbox text reads "Nothing waiting in any account."
   */
  readonly accountLabel?: string | null;
  readonly query?: string;
}

/** What a list without rows says. */
export function MailEmptyState({ kind, accountLabel, query = '' }: MailEmptyStateProps) {
  // Typed by `kind`: a new kind without an entry here fails the type check at the lookup below.
  const notices = {
    inbox: { icon: 'inbox', title: 'Inbox zero', body: `Nothing waiting in ${accountLabel ?? 'any account'}.` },
    search: {
      icon: 'search',
      title: 'No results',
      body: `Nothing in this vault's mail matches “${query}”. Older messages are searchable by sender and subject only until their body is opened.`,
    },
    drafts: { icon: 'pencil-line', title: 'No drafts', body: null },
    other: { icon: 'mail', title: 'Nothing here', body: null },
  };
  return <NoticeBlock {...notices[kind]} />;
}
