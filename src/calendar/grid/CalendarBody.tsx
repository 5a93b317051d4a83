import type { ComponentChildren } from 'preact';
import { type CalendarViewKind, viewRange } from '../../shared/dates/calendarRanges';
import type { IsoDate, WeekStart } from '../../shared/dates/days';
import type { ItemSource } from '../itemSources';
import { AgendaView } from '../lists/AgendaView';
import { JournalView } from '../lists/JournalView';
import { YearView } from '../lists/YearView';
import type { GridProps } from './gridState';
import { MonthGridView } from './MonthGrid';
import { TimeGridView } from './TimeGrid';

interface CalendarBodyProps extends Omit<GridProps, 'window' | 'items'> {
  readonly view: CalendarViewKind;
  readonly anchor: IsoDate;
  readonly items: ItemSource;
  readonly weekStart: WeekStart;
  /** The hour that a time grid opens at. */
  readonly hourStart: number;
  readonly onAnchor: (day: IsoDate) => void;
  readonly onView: (view: CalendarViewKind) => void;
}

/** The props with the view's days and their items. */
function withItems(props: CalendarBodyProps) {
  const window = viewRange(props.view, props.anchor, props.weekStart);
  return { ...props, window, items: props.items(window.from, window.to) };
}

const showAs =
  ({ onAnchor, onView }: CalendarBodyProps, view: CalendarViewKind) =>
  (day: IsoDate) => {
    onAnchor(day);
    onView(view);
  };

const hours = (props: CalendarBodyProps) => <TimeGridView {...withItems(props)} />;

const weeks = (props: CalendarBodyProps, month: string | null) => (
  <MonthGridView {...withItems(props)} month={month} onMore={showAs(props, 'agenda')} />
);

const views: Readonly<Record<CalendarViewKind, (props: CalendarBodyProps) => ComponentChildren>> = {
  day: hours,
  '3days': hours,
  week: hours,
  '2weeks': (props) => weeks(props, null),
  month: (props) => weeks(props, props.anchor.slice(0, 7)),
  year: (props) => <YearView {...withItems(props)} onDay={showAs(props, 'day')} onMonth={showAs(props, 'month')} />,
  agenda: (props) => <AgendaView key={props.anchor} {...withItems(props)} />,
  journal: (props) => <JournalView key={props.anchor} {...props} />,
};

/** Any of the calendar's views. Another view starts afresh, without the drag or scroll position of the last. */
export function CalendarBody(props: CalendarBodyProps) {
  return (
    <div key={props.view} class="orvu-cal" data-view={props.view}>
      {views[props.view](props)}
    </div>
  );
}
