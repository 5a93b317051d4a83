interface SelectSettingProps<Id extends string> {
  readonly value: Id;
  readonly options: readonly { readonly id: Id; readonly label: string; readonly disabled?: boolean }[];
  readonly onPick: (id: Id) => void;
  readonly label: string;
  readonly title?: string;
  readonly disabled?: boolean;
}

/** A small field that opens the system's list of choices. */
export function SelectSetting<Id extends string>({
  value,
  options,
  onPick,
  label,
  title,
  disabled,
}: SelectSettingProps<Id>) {
  const pick = (event: Event & { readonly currentTarget: HTMLSelectElement }) => {
    const option = options[event.currentTarget.selectedIndex];
    if (option) onPick(option.id);
  };
  return (
    <select
      class="orvu-select mod-sm"
      aria-label={label}
      title={title}
      disabled={disabled}
      value={value}
      onChange={pick}
    >
      {options.map((option) => (
        <option key={option.id} value={option.id} disabled={option.disabled}>
          {option.label}
        </option>
      ))}
    </select>
  );
}
