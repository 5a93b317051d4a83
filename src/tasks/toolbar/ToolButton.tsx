import { Icon } from '../../shared/icons/Icon';

interface ToolButtonProps {
  readonly icon: string;
  /** Left out where the view is narrow. */
  readonly text: string;
  readonly label?: string;
  readonly title?: string;
  readonly pressed?: boolean;
  readonly opens?: 'menu' | 'dialog';
  readonly onClick: (button: HTMLElement) => void;
}

/** A button of the toolbar with a glyph and a word. */
export function ToolButton({ icon, text, label = text, title = label, pressed, opens, onClick }: ToolButtonProps) {
  return (
    <button
      type="button"
      class="orvu-btn mod-sm mod-ghost mod-tool"
      title={title}
      aria-label={label}
      aria-pressed={pressed}
      aria-haspopup={opens}
      onClick={(event) => onClick(event.currentTarget)}
    >
      <Icon name={icon} size={14} />
      <span>{text}</span>
    </button>
  );
}
