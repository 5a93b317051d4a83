/*
 * Lists the mail accounts with two settings for each: how long message bodies are kept and whether
 * sending is allowed. No draft is held here: a control hands its change to changeMail at once, and
 * the values shown are read from the account records in mailAccounts. There is therefore nothing
 * to save when the user leaves.
 */
import type { MailAccount } from '../../bridge/records/mail';
import { PanelRow } from '../../shared/controls/PanelRow';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { changeMail } from '../changeMail';
import { mailAccounts } from '../mailState';
import { AccountLine } from './AccountStatusRow';

const windowLabel = 'Keep message bodies for';
const sendLabel = 'Allow sending from this account';

/** In days. */
const bodyWindows = [
  { id: '30', label: '30 days' },
  { id: '90', label: '90 days' },
  { id: '365', label: '12 months' },
  { id: 'all', label: 'Everything' },
];

/**
 * The buttons work with text ids while the record holds a number or null, so the value is turned
 * both ways. A stored 90 selects "90" and null selects "all"; picking "365" stores the number 365,
 * and picking "all" stores null.
 */
function AccountSettings({ account }: { readonly account: MailAccount }) {
  // The patch names just the setting that was changed.
  const update = (patch: { readonly bodyWindowDays?: number | null; readonly canSend?: boolean }) =>
    changeMail((store) => store.updateAccount(account.id, patch));
  return (
    <div class="orvu-mail-ob-group">
      <AccountLine account={account} />
      <span class="orvu-mail-hint">{windowLabel}</span>
      <SegmentedButtons
        label={windowLabel}
        value={String(account.bodyWindowDays ?? 'all')}
        options={bodyWindows}
        onPick={(id) => update({ bodyWindowDays: id === 'all' ? null : Number(id) })}
      />
      <PanelRow label={sendLabel}>
        <SwitchRow label={sendLabel} checked={account.canSend} onChange={(canSend) => update({ canSend })} />
      </PanelRow>
    </div>
  );
}

/** How much of each account is kept, and whether it may send. The controls show what is stored. */
export function DownloadSettings() {
  return (
    <>
      {mailAccounts.value.map((account) => (
        <AccountSettings key={account.id} account={account} />
      ))}
      <p class="orvu-mail-hint">
        Headers for all mail are downloaded, so search covers everything. Older bodies download when you open them.
      </p>
    </>
  );
}
