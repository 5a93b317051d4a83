import { classNames } from '../../shared/classNames';
import { longDateLabel } from '../../shared/dates/dayLabels';
import { type IsoDate, isoDateParts } from '../../shared/dates/days';
import type { OpenDay } from './gridState';

interface DayNumberProps {
  readonly day: IsoDate;
  readonly today: IsoDate;
  readonly onOpenDay?: OpenDay | undefined;
}

/** The day of the month: a button where it leads to the daily note. */
export function DayNumber({ day, today, onOpenDay }: DayNumberProps) {
  const classes = classNames('orvu-cal-num', day === today && 'is-today');
  const [, , number] = isoDateParts(day);
  if (!onOpenDay) return <span class={classes}>{number}</span>;
  return (
    <button
      type="button"
      class={classes}
      title="Open the daily note"
      aria-label={longDateLabel(day, true)}
      aria-current={day === today ? 'date' : undefined}
      onClick={({ metaKey, ctrlKey }) => onOpenDay(day, metaKey || ctrlKey)}
    >
      {number}
    </button>
  );
}
