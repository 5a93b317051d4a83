/*
 * Runs the calendar's keyboard shortcuts from one table. A pressed key is brought into the table's
 * spelling, and the first row that matches runs with the pane's context. Moving in time changes
 * the shared anchor, while a change of view goes through the pane's own setter.
 */
import { type CalendarViewKind, calendarRangeModes, calendarViews, stepDate } from '../shared/dates/calendarRanges';
import { type IsoDate, todayIso } from '../shared/dates/days';
import { isTypingTarget } from '../shared/keyboard';
import { newEventAtNextHalfHour, setCalendarAnchor } from './calendarState';

/** The pane that a key was pressed in. */
interface KeyContext {
  readonly view: CalendarViewKind;
  readonly anchor: IsoDate;
  readonly setView: (view: CalendarViewKind) => void;
}

interface CalendarKey {
  /** Letters in lower case. */
  readonly key: string;
  readonly name: string;
  readonly run: (pane: KeyContext) => void;
}

/**
 * The view and anchor are those at the key press, not those from when the table was built.
 */
const step =
  (periods: number) =>
  ({ view, anchor }: KeyContext) =>
    setCalendarAnchor(stepDate(view, anchor, periods));

function viewKey(view: CalendarViewKind): CalendarKey {
  const { key, label } = calendarRangeModes[view];
  // Lower case is needed here, as a capital would never match a pressed letter.
  return { key: key.toLowerCase(), name: `${label} view`, run: ({ setView }) => setView(view) };
}

const calendarKeyTable: readonly CalendarKey[] = [
  { key: 't', name: 'Go to today', run: () => setCalendarAnchor(todayIso()) },
  { key: 'ArrowLeft', name: 'Previous period', run: step(-1) },
  { key: 'ArrowRight', name: 'Next period', run: step(1) },
  ...calendarViews.map(viewKey),
  { key: 'n', name: 'New event at the next half hour', run: newEventAtNextHalfHour },
];

/** Runs the action of a key, unless it was typed into a field or with a modifier other than Shift. */
export function runCalendarKey(event: KeyboardEvent, pane: KeyContext): void {
  const { target, key, metaKey, ctrlKey, altKey } = event;
  if (isTypingTarget(target) || metaKey || ctrlKey || altKey) return;
  // "T" finds the row "t", so Shift and Caps Lock don't matter; longer names such as "ArrowLeft"
  // keep their capitals.
  const action = calendarKeyTable.find((row) => row.key === (key.length === 1 ? key.toLowerCase() : key));
  if (!action) return;
  event.preventDefault();
  action.run(pane);
}
