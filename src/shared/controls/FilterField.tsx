import { Icon } from '../icons/Icon';

interface FilterFieldProps {
  /** Read out, and shown in the empty field unless there is a shorter placeholder. */
  readonly label: string;
  readonly placeholder?: string;
  readonly value: string;
  readonly onInput: (text: string) => void;
}

/** A small search field above a list, which tells of every key. */
export function FilterField({ label, placeholder = label, value, onInput }: FilterFieldProps) {
  return (
    <label class="orvu-field">
      <Icon name="search" size={14} />
      <input
        type="search"
        class="orvu-input mod-sm"
        aria-label={label}
        placeholder={placeholder}
        value={value}
        onInput={(event) => onInput(event.currentTarget.value)}
      />
    </label>
  );
}
