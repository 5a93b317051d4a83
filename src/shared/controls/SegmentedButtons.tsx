import { Icon } from '../icons/Icon';

interface SegmentedButtonsProps<Id extends string> {
  readonly value: Id;
  readonly options: readonly { readonly id: Id; readonly label: string; readonly icon?: string }[];
  readonly onPick: (id: Id) => void;
  readonly label: string;
  readonly disabled?: boolean;
}

/** A row of buttons of which one is chosen. */
export function SegmentedButtons<Id extends string>(props: SegmentedButtonsProps<Id>) {
  const { value, options, onPick, label, disabled } = props;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own
    <div class="orvu-theme-seg" role="group" aria-label={label}>
      {options.map((option) => (
        <button
          key={option.id}
          type="button"
          class="orvu-btn mod-sm mod-ghost"
          aria-pressed={option.id === value}
          disabled={disabled}
          title={option.label}
          onClick={() => onPick(option.id)}
        >
          {option.icon && <Icon name={option.icon} size={13} />}
          <span>{option.label}</span>
        </button>
      ))}
    </div>
  );
}
