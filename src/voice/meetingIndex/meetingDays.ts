import { dayFormat } from '../../shared/dates/dayLabels';
import { addDays, type IsoDate, localDateTime, todayIso } from '../../shared/dates/days';
import { memoize } from '../../shared/memoize';
import { type MeetingRecord, meetingTime } from './meetingRecord';

/** Meetings of one day that follow each other in a list. */
export interface DayRun {
  readonly key: IsoDate;
  readonly label: string;
  readonly items: readonly MeetingRecord[];
}

/** The day of a meeting on the device's calendar. */
function meetingDayKey(record: MeetingRecord): IsoDate {
  return todayIso(new Date(meetingTime(record)));
}

/** Kept, since labels are worded while scrolling and a format is slow to make. */
const formatOf = memoize(
  (year: Intl.DateTimeFormatOptions['year']) =>
    new Intl.DateTimeFormat(undefined, { weekday: 'short', month: 'short', day: 'numeric', year }),
);

/** "Today", "Yesterday", else the date with its weekday in the reader's language. */
function meetingDayLabel(key: IsoDate, now: Date): string {
  const today = todayIso(now);
  if (key === today) return 'Today';
  if (key === addDays(today, -1)) return 'Yesterday';
  const date = new Date(localDateTime(key, '12:00'));
  return formatOf(dayFormat(date, now.getTime()).year).format(date);
}

/** A day that comes again after another starts a new run. Labels are worded when they are read: most never are. */
export function groupRunsByDay(records: readonly MeetingRecord[], now: Date): readonly DayRun[] {
  const runs: (DayRun & { readonly items: MeetingRecord[] })[] = [];
  for (const record of records) {
    const key = meetingDayKey(record);
    const last = runs.at(-1);
    if (last?.key === key) {
      last.items.push(record);
      continue;
    }
    let label: string | undefined;
    runs.push({
      key,
      items: [record],
      get label() {
        label ??= meetingDayLabel(key, now);
        return label;
      },
    });
  }
  return runs;
}

/** "45m", "1h 05m"; nothing for a length that isn't known. */
export function formatMeetingLength(seconds: number | null): string {
  if (seconds === null) return '';
  const minutes = Math.round(seconds / 60);
  return minutes < 60 ? `${minutes}m` : `${Math.floor(minutes / 60)}h ${String(minutes % 60).padStart(2, '0')}m`;
}
