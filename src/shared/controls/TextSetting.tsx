import { isImeKey } from '../keyboard';
import { useFieldValue } from './useFieldValue';

interface TextSettingProps {
  readonly value: string;
  readonly label: string;
  readonly placeholder?: string | undefined;
  readonly disabled?: boolean;
  /** Called when the field is left, which Enter does, too. */
  readonly onCommit: (text: string) => void;
}

/** A small text field that hands over its text when it is finished. */
export function TextSetting({ value, label, placeholder, disabled, onCommit }: TextSettingProps) {
  return (
    <input
      ref={useFieldValue(value)}
      type="text"
      class="orvu-input mod-sm"
      aria-label={label}
      placeholder={placeholder}
      disabled={disabled}
      spellcheck={false}
      onBlur={(event) => onCommit(event.currentTarget.value)}
      onKeyDown={(event) => {
        if (event.key === 'Enter' && !isImeKey(event)) event.currentTarget.blur();
      }}
    />
  );
}
