import { expect, test } from 'vitest';
import type { CalendarItem } from '../calendarItem';
import { dayBlocks, spanLanes } from './gridLayout';

const event: CalendarItem = {
  path: 'a.md',
  kind: 'event',
  startDay: '',
  endDay: '',
  allDay: false,
  readonly: false,
  linked: false,
};

test.each([
  ['09:00-10:00 10:00-11:00', '0/1 0/1'],
  ['10:00-11:00 09:00-10:30 10:45-11:15', '1/2 0/2 0/2'],
  ['09:00-09:10 09:20-10:00', '0/2 1/2'],
  ['09:00-10:00 09:00-12:00 12:00-13:00', '1/2 0/2 0/1'],
  ['09:00 09:45-10:00 9:30', '0/2 1/2'],
  ['09:00-08:00 09:25', '0/1 0/1'],
])('%s stand in the columns %s', (times, columns) => {
  const items = times.split(' ').map((span) => {
    const [startAt = '', endAt] = span.split('-');
    return { ...event, startAt, ...(endAt && { endAt }) };
  });
  expect(
    dayBlocks(items)
      .map(({ col, cols }) => `${col}/${cols}`)
      .join(' '),
  ).toBe(columns);
});

test('bars are cut to their week, the longer above, and share a lane where they can', () => {
  const spans = [
    ['02', '03'],
    ['01', '20'],
    ['03', '05'],
    ['04', '04'],
    ['09', '10'],
  ];
  const items = spans.map(([first, last]) => ({ ...event, startDay: `2026-03-${first}`, endDay: `2026-03-${last}` }));
  const { bars, laneCount } = spanLanes(items, { from: '2026-03-02', to: '2026-03-08' });
  expect(bars.map(({ start, end, lane }) => `${start}-${end}@${lane}`)).toEqual(['0-6@0', '0-1@1', '1-3@2', '2-2@1']);
  expect(laneCount).toBe(3);
});
