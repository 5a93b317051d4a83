/*
 * Draws the mail views that aren't conversation lists: a header without filter chips over one
 * body, looked up by view key. The keys of that one table also tell callers which views belong
 * here, so the two can't drift apart.
 */
import type { ComponentChildren } from 'preact';
import { ActivityView } from '../approvals/ActivityView';
import { ApprovalList } from '../approvals/ApprovalList';
import { DraftsList } from '../drafts/DraftsList';
import { MailHeader, type MailViewProps } from './MailHeader';

const bodies: Readonly<Record<string, (account: string | null) => ComponentChildren>> = {
  approvals: (account) => <ApprovalList account={account} />,
  activity: (account) => <ActivityView account={account} />,
  drafts: (account) => <DraftsList view="drafts" account={account} />,
  scheduled: (account) => <DraftsList view="scheduled" account={account} />,
};

/** Views that are no lists of conversations. */
export const stackedViews: readonly string[] = Object.keys(bodies);

/** A header over one scrolling body. */
export function MailStackView(props: MailViewProps) {
  // A view without an entry in `bodies` would get the header over an empty body, so check
  // `stackedViews` first.
  return (
    <div class="orvu-mail-view mod-stack">
      <MailHeader {...props} chips={false} />
      <div class="orvu-mail-stack-body orvu-scroll">{bodies[props.view]?.(props.account)}</div>
    </div>
  );
}
