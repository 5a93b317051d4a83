import { IconButton } from '../../shared/controls/IconButton';
import { Icon } from '../../shared/icons/Icon';
import { mailAccountById, mailAccountStatus } from '../mailState';
import { sendMailControl } from '../sendMailControl';

interface MailIconButtonProps {
  readonly label: string;
  readonly icon: string;
  readonly onClick: (button: HTMLElement) => void;
}

/** Hands over its element, for menus and pickers to open at. The press never reaches the row that it stands in. */
export function MailIconButton({ label, icon, onClick }: MailIconButtonProps) {
  const press = (event: MouseEvent) => {
    event.stopPropagation();
    if (event.currentTarget instanceof HTMLElement) onClick(event.currentTarget);
  };
  return <IconButton icon={icon} label={label} size={16} onClick={press} />;
}

/** Null stands for all accounts. */
export function AccountHueDot({ hue }: { readonly hue: number | null }) {
  if (hue === null) return <span class="orvu-mail-dot mod-all" aria-hidden="true" />;
  return <span class="orvu-mail-dot" data-orvu-accent="" style={{ '--orvu-accent-h': hue }} aria-hidden="true" />;
}

/** Nothing for an account that is gone. */
export function MailAccountChip({ account }: { readonly account: string }) {
  const found = mailAccountById(account);
  if (!found) return null;
  return (
    <span class="orvu-chip mod-plain orvu-mail-account-chip" title={found.address}>
      <AccountHueDot hue={found.hue} />
      <span class="orvu-chip-label">{found.label}</span>
    </span>
  );
}

/** Spins while the account syncs; without one, while any does. */
export function MailSyncButton({ account }: { readonly account: string | null }) {
  const label = 'Check for new email';
  const isSyncing = [...mailAccountStatus.value.values()].some(
    ({ id, state }) => state === 'syncing' && (account === null || id === account),
  );
  return (
    <button
      type="button"
      class="orvu-btn mod-icon mod-ghost mod-sm"
      title={label}
      aria-label={label}
      onClick={() => void sendMailControl({ t: 'sync-now', account })}
    >
      <Icon name="refresh-cw" class={isSyncing ? 'orvu-spinner' : ''} />
    </button>
  );
}
