import { mailAccountById } from '../mailState';

/** A dot in the colour of an account; null stands for all accounts. */
export function AccountHueDot({ hue }: { readonly hue: number | null }) {
  if (hue === null) return <span class="orvu-mail-dot mod-all" aria-hidden="true" />;
  return <span class="orvu-mail-dot" data-orvu-accent="" style={{ '--orvu-accent-h': hue }} aria-hidden="true" />;
}

/** The name and colour of an account; nothing for an account that is gone. */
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
