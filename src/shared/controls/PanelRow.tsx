import type { ComponentChildren } from 'preact';

interface PanelRowProps {
  readonly label: string;
  readonly hint?: string | undefined;
  readonly children?: ComponentChildren;
}

/** A setting of a panel: what it is called, and its control at the end of the row. */
export function PanelRow({ label, hint, children }: PanelRowProps) {
  return (
    <div class="orvu-panel-row">
      <div>
        <span class="orvu-panel-row-label">{label}</span>
        {hint && <span class="orvu-panel-row-hint">{hint}</span>}
      </div>
      <div class="orvu-panel-row-control">{children}</div>
    </div>
  );
}
