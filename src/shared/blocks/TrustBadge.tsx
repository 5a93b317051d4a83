import { useState } from 'preact/hooks';
import { Icon } from '../icons/Icon';
import { openPopover } from '../popover/popoverState';

/** What can be said about how safe something is. The facts are shown in this order. */
export const trustKinds = {
  e2ee: {
    tone: 'mod-success',
    icon: 'shield-check',
    label: 'End-to-end encrypted',
    facts: [
      'Notes and files are sealed with AES-256-GCM',
      'File names are encrypted too',
      'Keys are made on your devices, never on the server',
      "orvu can't read your notes",
    ],
  },
  'zero-knowledge': {
    tone: 'mod-success',
    icon: 'lock-keyhole',
    label: 'Only you hold the key',
    facts: [
      'Keys derived on this device with Argon2id (64 MiB)',
      'orvu stores only a hash of your key',
      "Your vault password can't be reset — keep it safe",
    ],
  },
  plaintext: {
    tone: 'mod-warning',
    icon: 'globe-lock',
    label: 'Not end-to-end encrypted',
    facts: [
      "Published pages are stored readable on orvu's servers",
      'Anyone with the link, and its password if set, can read them',
      'Your synced vault stays end-to-end encrypted',
    ],
  },
  'two-step-on': {
    tone: 'mod-success',
    icon: 'fingerprint-pattern',
    label: 'Two-step on',
    facts: [
      'Signing in needs a code from your authenticator app',
      'So does connecting a new device',
      'Each recovery code works once',
    ],
  },
  'two-step-off': {
    tone: 'mod-warning',
    icon: 'shield-alert',
    label: 'Two-step off',
    facts: [
      'Signing in needs only your password',
      'Turn it on in Settings › Security',
      'Your notes stay end-to-end encrypted either way',
    ],
  },
} as const;

export type TrustKind = keyof typeof trustKinds;

interface TrustBadgeProps {
  readonly kind: TrustKind;
  /** Only the glyph. */
  readonly compact?: boolean;
  /** Shown in place of the kind's own label. */
  readonly label?: string;
}

/** Says how safe something is; a press tells what exactly that means. */
export function TrustBadge({ kind, compact = false, label }: TrustBadgeProps) {
  const [open, setOpen] = useState(false);
  const trust = trustKinds[kind];
  const shownLabel = label ?? trust.label;

  const showDetails = ({ currentTarget: button }: { readonly currentTarget: HTMLElement }) => {
    // There is one popover at a time: inside an overlay the details unfold in place and leave it open.
    if (button.closest('.orvu-popover, .orvu-modal')) setOpen(!open);
    else
      openPopover(button, () => <TrustDetails kind={kind} />, {
        id: `trust-${kind}`,
        label: trust.label,
        class: 'orvu-popover orvu-trust-pop',
      });
  };

  return (
    <span class="orvu-trust">
      <button
        type="button"
        class={`orvu-badge ${trust.tone} mod-trust${compact ? ' mod-compact' : ''}`}
        title={compact ? shownLabel : undefined}
        aria-label={compact ? shownLabel : undefined}
        aria-expanded={open}
        onClick={showDetails}
      >
        <Icon name={trust.icon} size={12} />
        {!compact && shownLabel}
      </button>
      {open && <TrustDetails kind={kind} />}
    </span>
  );
}

/** The facts behind a trust badge. */
export function TrustDetails({ kind }: { readonly kind: TrustKind }) {
  const { tone, icon, label, facts } = trustKinds[kind];
  return (
    <div class="orvu-trust-details" data-tone={tone}>
      <p class="orvu-trust-details-head">
        <Icon name={icon} size={16} />
        {label}
      </p>
      <ul>
        {facts.map((fact) => (
          <li key={fact}>{fact}</li>
        ))}
      </ul>
    </div>
  );
}
