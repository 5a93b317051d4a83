interface SwitchRowProps {
  readonly checked: boolean;
  /** Read out, not shown: the row around it has the words. */
  readonly label: string;
  readonly onChange: (checked: boolean) => void;
  readonly disabled?: boolean | undefined;
}

/** A switch. */
export function SwitchRow({ checked, label, onChange, disabled }: SwitchRowProps) {
  return (
    <input
      type="checkbox"
      class="orvu-toggle"
      aria-label={label}
      checked={checked}
      disabled={disabled}
      onChange={(event) => onChange(event.currentTarget.checked)}
    />
  );
}
