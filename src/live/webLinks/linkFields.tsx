import { IconButton } from '../../shared/controls/IconButton';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { TextButton } from '../../shared/controls/TextButton';
import { copyToClipboard } from '../../shared/copyToClipboard';

const expiryChoices = [0, 1, 7, 30] as const;
const expiryLabels = { 0: 'Never', 1: '1 day', 7: '7 days', 30: '30 days' } as const;

/** Copies without a toast, unless it fails. */
export function copyQuietly(text: string): void {
  void copyToClipboard(text, null);
}

/** A switch with its words before it. */
export function LinkSwitch(props: Parameters<typeof SwitchRow>[0]) {
  return (
    <div class="orvu-weblink-row">
      <span>{props.label}</span>
      <SwitchRow {...props} />
    </div>
  );
}

/** Stands in place of the password of a link that has none. */
export function NoPasswordHint() {
  return <p class="orvu-weblink-hint">Anyone with the link can view.</p>;
}

interface ExpirySelectProps {
  readonly days: number;
  /** The expiry that the link has now: shown in place of `days`. */
  readonly current?: string | null;
  readonly onPick: (days: number) => void;
}

/** The row that chooses how many days a link lasts; 0 is for ever. */
export function ExpirySelect({ days, current, onPick }: ExpirySelectProps) {
  const until = current && new Date(current).toLocaleDateString(undefined, { month: 'short', day: 'numeric' });
  const options = [
    ...(until ? [{ id: 'keep', label: `Until ${until}`, disabled: true }] : []),
    ...expiryChoices.map((choice) => ({ id: `${choice}`, label: expiryLabels[choice] })),
  ];
  return (
    <div class="orvu-weblink-row">
      <span>Expires</span>
      <SelectSetting
        label="Expires"
        options={options}
        value={until ? 'keep' : `${days}`}
        onPick={(id) => onPick(Number(id))}
      />
    </div>
  );
}

/** A password in the clear, to be copied or replaced. */
export function PasswordRow({
  password,
  onRegenerate,
}: {
  readonly password: string;
  readonly onRegenerate: () => void;
}) {
  return (
    <div class="orvu-weblink-row">
      <input class="orvu-input mod-sm mod-mono" aria-label="Password" readOnly value={password} />
      <IconButton icon="refresh-cw" size={13} title="Regenerate" label="Regenerate password" onClick={onRegenerate} />
      <TextButton icon="copy" label="Copy" onClick={() => copyQuietly(password)} />
    </div>
  );
}
