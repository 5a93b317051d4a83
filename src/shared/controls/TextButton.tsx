import { Icon } from '../icons/Icon';

interface TextButtonProps {
  readonly label: string;
  readonly icon?: string;
  /** Classes such as "mod-ghost". */
  readonly mods?: string;
  readonly large?: boolean;
  readonly title?: string | undefined;
  /** Given for a button that stays on or off. */
  readonly pressed?: boolean;
  readonly disabled?: boolean;
  readonly onClick: (event: MouseEvent & { readonly currentTarget: HTMLButtonElement }) => void;
}

/** A button with words, and perhaps a glyph before them. It is small unless it is `large`. */
export function TextButton({ label, icon, mods = '', large, title, pressed, disabled, onClick }: TextButtonProps) {
  return (
    <button
      type="button"
      class={`orvu-btn ${large ? '' : 'mod-sm '}${mods}`}
      title={title}
      aria-pressed={pressed}
      disabled={disabled}
      onClick={onClick}
    >
      {icon && <Icon name={icon} size={large ? 16 : 14} />}
      <span>{label}</span>
    </button>
  );
}
