/*
 * Offers the ways to add an account: two providers that sign in on a page of their own, and IMAP
 * for the rest. A provider card passes its id and the address typed below to onAuth, while the
 * IMAP card just calls onImap. A provider listed in unconfigured can't be picked and shows the
 * reason in place of its hint. The typed address is the one piece of state, and it may be left
 * empty.
 */
import { useState } from 'preact/hooks';
import { openExternal } from '../../bridge/services/files';
import { OnboardingFeature } from '../../shared/blocks/OnboardingFeature';
import { isPhone } from '../../shared/isPhone';
import { LabelledField, verbatim } from './formParts';
import type { MailProvider } from './providerSignIn';

const privacyPage = 'https://orvu.example/legal/privacy';

/**
 * The ids are also the keys of unconfigured, and "as const" keeps them narrow enough to be passed
 * as a MailProvider.
 */
const providers = [
  { provider: 'gmail', label: 'Google', hint: 'Gmail and Google Workspace' },
  { provider: 'microsoft', label: 'Microsoft', hint: 'Outlook, Hotmail and Microsoft 365' },
] as const;

/**
 * The text is a single template string because JSX drops the space at a line break, which would
 * run sentences together. The sentence about agents is empty on a phone and brings its own
 * trailing space, so no double space is left when it is absent.
 */
function PrivacyNote() {
  const device = isPhone() ? 'this phone' : 'this computer';
  const agents = isPhone() ? '' : 'AI agents get access only if you turn it on for an account. ';
  return (
    <p class="orvu-mail-hint">
      {`orvu downloads your mail to ${device} and keeps it in this vault, with message bodies and attachments encrypted. If email sync is on, a copy is also kept in your orvu account, end-to-end encrypted so that only your devices can read it; otherwise it never leaves ${device}. ${agents}If account backup is on, the sign-in is also kept in your orvu account, end-to-end encrypted so that only your devices can open it. `}
      <button type="button" class="orvu-link-btn" onClick={() => openExternal(privacyPage)}>
        Privacy
      </button>
    </p>
  );
}

interface ProviderCardProps {
  readonly icon: string;
  readonly label: string;
  readonly hint: string;
  /** Why it can't be picked. */
  readonly disabled?: string | undefined;
  readonly onPick: () => void;
}

/**
 * The reason doubles as the flag: undefined means the card can be picked, and any text, even an
 * empty one, disables it. The reason is given both as the body and as the tooltip.
 */
function ProviderCard({ icon, label, hint, disabled, onPick }: ProviderCardProps) {
  return (
    <button type="button" class="orvu-mail-ob-card" disabled={disabled !== undefined} title={disabled} onClick={onPick}>
      <OnboardingFeature icon={icon} title={label} body={disabled ?? hint} />
    </button>
  );
}

interface ProviderStepProps {
  readonly unconfigured: Readonly<Partial<Record<MailProvider, string>>>;
  readonly onAuth: (provider: MailProvider, address: string) => void;
  readonly onImap: () => void;
}

export function ProviderStep({ unconfigured, onAuth, onImap }: ProviderStepProps) {
  // Not checked here, since it is just a hint for the sign-in page. startProviderSignIn trims it
  // and sends null for a blank one.
  const [address, setAddress] = useState('');
  return (
    <>
      <PrivacyNote />
      <div class="orvu-mail-ob-group">
        {providers.map(({ provider, ...texts }) => (
          <ProviderCard
            key={provider}
            icon="mail"
            {...texts}
            disabled={unconfigured[provider]}
            onPick={() => onAuth(provider, address)}
          />
        ))}
        <ProviderCard
          icon="at-sign"
          label="Other (IMAP)"
          hint="iCloud, Fastmail and any IMAP provider"
          onPick={onImap}
        />
      </div>
      <LabelledField label="Email address" value={address} onText={setAddress} input={{ type: 'email', ...verbatim }} />
    </>
  );
}
