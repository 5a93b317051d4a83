import { Icon } from '../icons/Icon';

interface TextButtonProps {
  readonly label: string;
  readonly icon?: string;
  /** Classes such as "mod-ghost". */
  readonly mods?: string;
  readonly title?: string | undefined;
  readonly disabled?: boolean;
  readonly onClick: () => void;
}

/** A small button with words, and perhaps a glyph before them. */
export function TextButton({ label, icon, mods = '', title, disabled, onClick }: TextButtonProps) {
  return (
    <button type="button" class={`orvu-btn mod-sm ${mods}`} title={title} disabled={disabled} onClick={onClick}>
      {icon && <Icon name={icon} size={14} />}
      <span>{label}</span>
    </button>
  );
}
