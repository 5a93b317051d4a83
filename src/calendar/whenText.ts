import { longDateLabel } from '../shared/dates/dayLabels';
import type { IsoDate } from '../shared/dates/days';

/** "Tuesday, 4 March · 09:00–10:00", "Tuesday, 4 March · all day", or both ends of what lasts several days. */
export function whenText(
  firstDay: IsoDate,
  lastDay: IsoDate,
  times: readonly [start: string, end: string] | null,
): string {
  const first = longDateLabel(firstDay);
  if (lastDay <= firstDay) return `${first} · ${times ? times.filter(Boolean).join('–') : 'all day'}`;
  const last = longDateLabel(lastDay);
  return times ? `${first} ${times[0]} – ${last} ${times[1]}`.trimEnd() : `${first} – ${last}`;
}
