import type { ComponentChildren } from 'preact';
import { IconButton } from '../controls/IconButton';

interface PanelSectionProps {
  readonly label: string;
  readonly count?: number;
  readonly action?: {
    readonly icon: string;
    readonly label: string;
    readonly onClick: () => void;
    readonly disabled?: boolean;
  };
  readonly disabled?: boolean;
  readonly children?: ComponentChildren;
}

/** A captioned part of a side panel or sheet. */
export function PanelSection({ label, count, action, disabled, children }: PanelSectionProps) {
  return (
    <section class="orvu-panel-section" aria-disabled={disabled ? 'true' : undefined}>
      <div class="orvu-panel-label">
        <span>{label}</span>
        {count !== undefined && <span class="orvu-tnum">{count}</span>}
        {action && <IconButton {...action} size={13} />}
      </div>
      {children}
    </section>
  );
}
