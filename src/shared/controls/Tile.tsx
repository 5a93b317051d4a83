import type { ComponentChildren, CSSProperties } from 'preact';
import { Icon } from '../icons/Icon';

interface TileProps {
  readonly icon: string;
  readonly label: string;
  readonly title?: string;
  readonly selected?: boolean;
  readonly disabled?: boolean;
  readonly onPick: () => void;
  readonly style?: CSSProperties;
}

/** One choice of a grid: a glyph with a word under it. */
export function Tile({ icon, label, title = label, selected = false, disabled, onPick, style }: TileProps) {
  return (
    <button
      type="button"
      class={selected ? 'orvu-tile is-selected' : 'orvu-tile'}
      aria-pressed={selected}
      title={title}
      disabled={disabled}
      style={style}
      onClick={onPick}
    >
      <Icon name={icon} size={18} />
      <span class="orvu-tile-label">{label}</span>
    </button>
  );
}

/** Sets tiles side by side, as many as fit. */
export function TileGrid({
  children,
  class: extra,
}: {
  readonly children: ComponentChildren;
  readonly class?: string;
}) {
  return <div class={extra ? `orvu-tile-grid ${extra}` : 'orvu-tile-grid'}>{children}</div>;
}
