import { type CalendarViewKind, calendarRangeModes, rangeTitle, stepDate, viewRange } from '../dates/calendarRanges';
import { type IsoDate, rangeContainsDay, type WeekStart } from '../dates/days';
import { IconButton } from './IconButton';
import { SelectSetting } from './SelectSetting';
import { TextButton } from './TextButton';

interface CalendarRangeBarProps {
  readonly range: CalendarViewKind;
  /** A day of the shown period. */
  readonly anchor: IsoDate;
  readonly today: IsoDate;
  readonly onAnchor: (day: IsoDate) => void;
  /** Given together with `onRange`, they let a person change the view. */
  readonly views?: readonly CalendarViewKind[];
  readonly onRange?: (range: CalendarViewKind) => void;
  readonly weekStart?: WeekStart;
}

/** Names the days on the screen and moves through time. */
export function CalendarRangeBar(props: CalendarRangeBarProps) {
  const { range, anchor, today, onAnchor, views, onRange, weekStart = 'monday' } = props;
  return (
    <div class="orvu-cal-nav">
      <span class="orvu-page-title orvu-cal-title" aria-live="polite">
        {rangeTitle(range, anchor, weekStart)}
      </span>
      <IconButton
        icon="arrow-left"
        title="Previous"
        label="Previous period"
        onClick={() => onAnchor(stepDate(range, anchor, -1))}
      />
      <TextButton
        label="Today"
        mods="mod-ghost"
        pressed={rangeContainsDay(viewRange(range, anchor, weekStart), today)}
        onClick={() => onAnchor(today)}
      />
      <IconButton
        icon="arrow-right"
        title="Next"
        label="Next period"
        onClick={() => onAnchor(stepDate(range, anchor, 1))}
      />
      {views && onRange && (
        <SelectSetting
          label="Calendar range"
          value={range}
          options={views.map((id) => ({ id, label: calendarRangeModes[id].label }))}
          onPick={onRange}
        />
      )}
    </div>
  );
}
