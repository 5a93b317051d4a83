/*
 * Checks how two dates become a span of day indexes, and how overlapping spans are spread over
 * lanes.
 */
import { expect, test } from 'vitest';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { timelineLanes, timelineSpan } from './timelineLanes';

/**
 * Fourteen days from a Monday to a Sunday, so the last index passed below is 13.
 */
const range = { from: '2026-03-23', to: '2026-04-05' };
/**
 * The cast is enough because the code under test reads just these two fields.
 */
const task = (scheduled: string | null, due: string | null) => ({ scheduled, due }) as TaskRecord;

test.each([
  ['begins before the window', '2026-03-01', '2026-03-25', { start: 0, end: 2 }],
  ['ends after it, over a change of clocks', '2026-03-28', '2026-05-01', { start: 5, end: 13 }],
  ['is due before it is scheduled', '2026-04-01', '2026-03-30', { start: 7, end: 9 }],
  ['has one real date', 'next week', '2026-03-24', { start: 1, end: 1 }],
  ['lies outside', null, '2026-04-06', null],
  ['has no date', null, null, null],
])('the bar of a task that %s', (_, scheduled, due, span) => {
  expect(timelineSpan(task(scheduled, due), range, 13)).toEqual(span);
});

test('bars that share a day never share a lane', () => {
  // The result comes back ordered by start, then end, not in this order. The one-day task (5 to 5)
  // takes lane 0, the one from 5 to 8 overlaps it and takes lane 1, and the one from 6 to 7 finds
  // lane 0 free again.
  const tasks = [task('2026-03-29', '2026-03-30'), task('2026-03-28', '2026-03-31'), task(null, '2026-03-28')];
  expect(timelineLanes(tasks, range, 13).map(({ end, lane }) => [end, lane])).toEqual([
    [5, 0],
    [8, 1],
    [7, 0],
  ]);
});
