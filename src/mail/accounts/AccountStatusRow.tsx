/*
 * Draws an account as one line, with or without a text about its present state. The live entry in
 * mailAccountStatus goes before what the account record holds, so the text follows a running sync
 * and falls back to the record when there is no entry.
 */
import type { ComponentChildren } from 'preact';
import type { MailAccount } from '../../bridge/records/mail';
import { mailAccountStatus } from '../mailState';
import { AccountHueDot } from '../views/MailAccountChip';

const stateLabels: ReadonlyMap<string, string> = new Map([
  ['idle', 'Synced'],
  ['syncing', 'Syncing'],
  ['paused', 'Paused'],
  ['reconnect', 'Needs to sign in again'],
  ['offline', 'Offline'],
]);

function statusText(account: MailAccount): string {
  const status = mailAccountStatus.value.get(account.id);
  const state = status?.state ?? account.state;
  // An error gives its own message in place of a label: the live one, then the recorded one, then
  // a plain word.
  if (state === 'error') return status?.error ?? account.lastError ?? 'Error';
  // With done 40 and total 200 this gives " · 40 of 200". A total of 0 adds nothing, so "0 of 0"
  // is not shown.
  const progress = state === 'syncing' && status && status.total > 0 ? ` · ${status.done} of ${status.total}` : '';
  // A state without a label appears under its raw name.
  return (stateLabels.get(state) ?? state) + progress;
}

/** An account by its hue and address, and what is said of it. */
export function AccountLine({
  account,
  children,
}: {
  readonly account: MailAccount;
  readonly children?: ComponentChildren;
}) {
  return (
    <div class="orvu-mail-ob-account">
      <AccountHueDot hue={account.hue} />
      <span class="orvu-row-label">{account.address}</span>
      {children}
    </div>
  );
}

export function AccountStatusRow({ account }: { readonly account: MailAccount }) {
  return (
    <AccountLine account={account}>
      <span class="orvu-mail-hint">{statusText(account)}</span>
    </AccountLine>
  );
}
