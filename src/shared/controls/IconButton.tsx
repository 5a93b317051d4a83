import { Icon } from '../icons/Icon';
import { ignoreSecondTap } from '../secondTap';

interface IconButtonProps {
  readonly icon: string;
  /** What it does: read out, and shown as a tooltip unless there is a shorter title. */
  readonly label: string;
  readonly title?: string;
  readonly size?: number;
  /** Given for a button that stays on or off. */
  readonly pressed?: boolean;
  readonly disabled?: boolean | undefined;
  readonly onClick: (event: MouseEvent & { readonly currentTarget: HTMLButtonElement }) => void;
}

/** A small button that shows only a glyph. */
export function IconButton({ icon, label, title = label, size = 14, pressed, disabled, onClick }: IconButtonProps) {
  const isMore = icon === 'ellipsis';
  const press: IconButtonProps['onClick'] = (event) => {
    // The next bin of a list moves up under the finger.
    if (icon === 'trash-2') ignoreSecondTap();
    onClick(event);
  };
  return (
    <button
      type="button"
      class={isMore ? 'orvu-btn mod-icon mod-ghost mod-sm mod-more' : 'orvu-btn mod-icon mod-ghost mod-sm'}
      title={title}
      aria-label={label}
      aria-pressed={pressed}
      disabled={disabled}
      onClick={press}
    >
      {!isMore && <Icon name={icon} size={size} />}
    </button>
  );
}
