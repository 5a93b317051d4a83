import { chipHue } from '../../shared/text/textHues';

/** The name of a group and how many rows it has; nothing for the one group of a view that isn't grouped. */
export function GroupHeading({ label, count }: { readonly label: string | null; readonly count: number }) {
  if (label === null) return null;
  return (
    <h3 class="orvu-base-group">
      <span class="orvu-board-dot" style={{ '--h': chipHue(label) }} />
      <span dir="auto">{label}</span>
      <span class="orvu-badge mod-count">{count}</span>
    </h3>
  );
}
