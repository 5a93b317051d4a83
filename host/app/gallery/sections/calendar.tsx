/*
 * Shows one fixed set of items in five calendar views. The day that counts as today is a constant,
 * so the samples look the same whenever they are opened. Each sample keeps its own view and
 * anchor, and can be moved about without affecting the others.
 */
import { useState } from 'preact/hooks';
import type { CalendarItem } from '../../../../src/calendar/calendarItem';
import { CalendarBody } from '../../../../src/calendar/grid/CalendarBody';
import type { CalendarViewKind } from '../../../../src/shared/dates/calendarRanges';
import type { GallerySection } from '../section';

const today = '2026-10-14';

/**
 * `day` goes into the date as it is, so it needs two digits: 7 would give `2026-10-7`. An item
 * lasts all day unless it has a `startAt`. `more` is spread last, which lets the hut weekend end
 * on the 19th.
 */
function item(title: string, kind: CalendarItem['kind'], day: number, more?: Partial<CalendarItem>): CalendarItem {
  const startDay = `2026-10-${day}`;
  const allDay = !more?.startAt;
  return { path: `${title}.md`, kind, startDay, endDay: startDay, allDay, readonly: false, linked: false, ...more };
}

/**
 * The roofer and the dentist overlap from 10:00 to 10:30, so the hours view has to place two
 * events side by side.
 */
const items = [
  item('Lift the dahlias', 'task', 12),
  item('Order straw', 'task', 14),
  item('Pear cake', 'note', 14),
  item('Soil notes', 'mention', 14),
  item('Roofer', 'event', 14, { startAt: '09:00', endAt: '10:30' }),
  item('Dentist', 'event', 14, { startAt: '10:00', endAt: '11:00', color: '#2f7fc4', linked: true }),
  item('Choir', 'event', 15, { startAt: '08:00', color: '#8660c4', readonly: true }),
  item('Hut weekend', 'event', 16, { endDay: '2026-10-19', color: '#2f9364' }),
];

/**
 * `first` only sets the initial view; after that the state decides.
 */
function Calendar({ first }: { readonly first: CalendarViewKind }) {
  const [view, onView] = useState(first);
  const [anchor, onAnchor] = useState(today);
  return (
    <div class="orvu-cal-pane" style={{ height: '480px' }}>
      <CalendarBody
        {...{ view, anchor, today, onView, onAnchor }}
        items={() => items}
        weekStart="monday"
        editable={false}
        hourStart={7}
      />
    </div>
  );
}

export const calendarSections: readonly GallerySection[] = [
  { title: 'Calendar: hours', Samples: () => <Calendar first="3days" /> },
  { title: 'Calendar: weeks', Samples: () => <Calendar first="2weeks" /> },
  { title: 'Calendar: year', Samples: () => <Calendar first="year" /> },
  { title: 'Calendar: agenda', Samples: () => <Calendar first="agenda" /> },
  { title: 'Calendar: journal', Samples: () => <Calendar first="journal" /> },
];
