/*
 * Builds the mail tab from what the host's mail store answers. `readOverview` gathers accounts,
 * mailboxes and the pending count into one value, `MailTab` keeps it as state, and `sectionsOf`
 * turns it into rows for `TargetList`. Until the first read ends, there are neither sections nor a
 * remark.
 */
import { useEffect, useState } from 'preact/hooks';
import type { AnswerOf, ArgumentsOf } from '../../src/bridge/records/contract';
import type { MailAccount, Mailbox } from '../../src/bridge/records/mail';
import type { MailStoreCalls } from '../../src/bridge/records/mailMethods';
import { currentRoute } from './currentRoute';
import { callHost } from './hostRoute';
import { type Target, TargetList, type TargetSection } from './TargetList';

interface MailOverview {
  readonly accounts: readonly (MailAccount & { readonly mailboxes: readonly Mailbox[] })[];
  readonly approvalsPending: number;
}

const views = [
  ['inbox', 'Inbox', 'inbox'],
  ['approvals', 'Needs approval', 'shield-check'],
  ['starred', 'Starred', 'star'],
  ['snoozed', 'Snoozed', 'clock'],
  ['drafts', 'Drafts', 'square-pen'],
  ['scheduled', 'Scheduled', 'calendar-clock'],
  ['sent', 'Sent', 'send'],
  ['all', 'All mail', 'mails'],
  ['spam', 'Spam', 'octagon-alert'],
  ['trash', 'Trash', 'trash-2'],
  ['activity', 'Agent activity', 'bot'],
] as const;

/**
 * `Name` ties the arguments and the answer to one method. The answer's type is only asserted, not
 * checked at run time.
 */
function askStore<Name extends keyof MailStoreCalls>(method: Name, ...args: ArgumentsOf<MailStoreCalls[Name]>) {
  return callHost('host.mail', method, args) as Promise<AnswerOf<MailStoreCalls[Name]>>;
}

/** A store that can't be read counts as one without accounts: the mail screen says what is wrong with it. */
async function readOverview(): Promise<MailOverview> {
  try {
    // These two don't need each other, so they run side by side; the mailboxes must wait for the
    // account ids.
    const [listed, { approvalsPending }] = await Promise.all([askStore('accounts'), askStore('counts', null)]);
    const accounts = listed.map(async (account) => ({
      ...account,
      mailboxes: await askStore('mailboxes', account.id),
    }));
    // If the mailboxes of one account can't be read, this rejects as a whole, and the tab shows no
    // accounts.
    return { accounts: await Promise.all(accounts), approvalsPending };
  } catch {
    return { accounts: [], approvalsPending: 0 };
  }
}

function accountSection({ id, address, hue, mailboxes }: MailOverview['accounts'][number]): TargetSection {
  // The account stands behind the view: for account `a1`, `inbox` becomes `inbox@a1`. The views
  // over all accounts have no such ending.
  const row = (view: string, label: string, icon: string): Target => ({
    kind: 'mail',
    target: `${view}@${id}`,
    label,
    icon,
    hue,
  });
  // Of the mailboxes with a role only the archive is listed, and its role serves as its icon.
  // Sorting in place is harmless here, because `filter` has made a new array.
  const listed = mailboxes
    .filter(({ hidden, role }) => !hidden && (!role || role === 'archive'))
    .sort((a, b) => a.kind.localeCompare(b.kind) || a.path.localeCompare(b.path))
    .map(({ id: mailbox, path, kind, role }) =>
      row(`mailbox:${mailbox}`, path, role ?? (kind === 'folder' ? 'folder' : 'tag')),
    );
  return { title: address, targets: [row('inbox', 'Inbox', 'inbox'), ...listed] };
}

function sectionsOf({ accounts, approvalsPending }: MailOverview): TargetSection[] {
  if (accounts.length === 0)
    return [{ title: null, targets: [{ kind: 'mail', target: 'inbox', label: 'Set up email', icon: 'mail-plus' }] }];
  // Only approvals carry a count: 2 pending show as 2, while 0 and null leave the row without a
  // number.
  const targets = views.map(([target, label, icon]) => ({
    kind: 'mail',
    target,
    label,
    icon,
    count: target === 'approvals' ? approvalsPending : null,
  }));
  return [{ title: null, targets }, ...accounts.map(accountSection)];
}

function remarkOn({ accounts }: MailOverview): string {
  return accounts.length > 0 ? 'Demo mailbox: nothing leaves this computer.' : 'This preview reaches no mail server.';
}

/** The views over all accounts, then each account's mailboxes. Read anew whenever it comes back into sight. */
export function MailTab() {
  const [overview, setOverview] = useState<MailOverview>();
  const isInSight = currentRoute.value === null;
  // Runs on mount and when `isInSight` changes; the change to false reads nothing. The old
  // overview stays drawn until the new one arrives.
  useEffect(() => {
    if (isInSight) void readOverview().then(setOverview);
  }, [isInSight]);
  return (
    <TargetList
      title="Mail"
      icon="mail"
      remark={overview && remarkOn(overview)}
      sections={overview ? sectionsOf(overview) : []}
    />
  );
}
