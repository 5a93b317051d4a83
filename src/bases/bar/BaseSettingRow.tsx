import type { ComponentChildren } from 'preact';

/** A control of a popover behind its name. */
export function BaseSettingRow({ label, children }: { readonly label: string; readonly children: ComponentChildren }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is among the children
    <label class="orvu-popover-row orvu-base-setting">
      <span class="orvu-base-setting-label">{label}</span>
      {children}
    </label>
  );
}
