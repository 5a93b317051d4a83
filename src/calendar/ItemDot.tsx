import type { CalendarItem } from './calendarItem';

/** A dot in the colour of an item's calendar, or else of its kind. */
export function ItemDot({ kind, color }: { readonly kind: CalendarItem['kind']; readonly color?: string | undefined }) {
  return <span class="orvu-cal-dot" data-kind={kind} style={color ? { '--cal-color': color } : undefined} />;
}
