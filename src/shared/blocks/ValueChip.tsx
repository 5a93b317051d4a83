import type { ComponentChildren } from 'preact';
import { Icon } from '../icons/Icon';

interface ValueChipProps {
  readonly label: string;
  /** Usually `chipHue` of the value. */
  readonly hue?: number;
  readonly icon?: string;
  readonly tone?: string;
  readonly title?: string;
  /** Shown in place of the label. */
  readonly children?: ComponentChildren;
}

/** A value in a hairline pill, with a dot in its hue. */
export function ValueChip({ label, hue, icon, tone, title, children }: ValueChipProps) {
  return (
    <span
      class="orvu-chip mod-value"
      data-hued={hue === undefined ? undefined : ''}
      data-tone={tone}
      title={title}
      style={{ '--h': hue }}
    >
      {icon && <Icon name={icon} size={12} />}
      <span class="orvu-chip-label" dir="auto">
        {children ?? label}
      </span>
    </span>
  );
}
