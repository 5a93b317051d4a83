/*
 * Runs the task calls through a whole host on files in memory, so that index, vault and activity
 * log work together as they do for the page. Most tests start from `openTask`, which writes one
 * note with the id T-1, and then compare answers, the note's exact text or its log.
 */
import { expect, test, vi } from 'vitest';
import { createHost } from '../createHost';
import type { Json } from '../host';
import { memoryFiles } from '../memoryFiles';

const note = (lines: string) => `---\ntype: task\nid: T-1\n${lines}\n---\nBody\n`;

function openTask(lines: string) {
  const page = createHost(memoryFiles()).connect(null, vi.fn());
  const call = (method: string, ...args: Json[]) => page.call(method, args);
  call('write', 'a.md', note(lines), '');
  return call;
}

test('a finished task has its day and keeps it, and reopening gives the bytes back', () => {
  const call = openTask('status: todo # mine\nother:   1');
  expect(call('setTaskStatus', 'a.md', 'done', '2026-03-10')).toEqual({ status: 'done', done: true });
  // Status and day are already set, so `changeStatus` has nothing to write and the 10th stays.
  call('setTaskStatus', 'a.md', 'done', '2026-03-12');
  expect(call('readText', 'a.md')).toContain('completedDate: 2026-03-10');
  // Reopening clears `completedDate`, which must take its whole line away and leave the comment
  // behind the status alone.
  call('setTaskStatus', 'a.md', 'todo', '2026-03-10');
  expect(call('readText', 'a.md')).toBe(note('status: todo # mine\nother:   1'));
});

// Today is a Friday.
test.each([
  ['daily', 'due: 2026-03-01', 'due: 2026-03-14'],
  ['daily', 'due: 2026-03-20T09:30', 'due: 2026-03-21T09:30'],
  ['weekdays', 'scheduled: 2026-03-13', 'scheduled: 2026-03-16'],
  ['weekly', 'due: 2026-03-02\nscheduled: 2026-02-27', 'due: 2026-03-16\nscheduled: 2026-03-13'],
  ['monthly', 'due: 2026-01-31', 'due: 2026-03-31'],
  ['yearly', 'due: 2024-02-29', 'due: 2027-02-28'],
  ['weekly', 'other: 1', 'other: 1\ndue: 2026-03-20'],
  ['Daily', 'due: some day', 'due: some day\nscheduled: 2026-03-14'],
])('a task that repeats %s moves on from %j', (recurrence, before, after) => {
  // The first date sets the number of steps for both: weekly from 2 March takes two to pass the
  // 13th, so 27 February lands on the 13th itself. A due text that is no day stays, and the empty
  // `scheduled` gets the new date.
  const call = openTask(`status: doing\nrecurrence: ${recurrence}\n${before}`);
  const result = call('setTaskStatus', 'a.md', 'done', '2026-03-13');
  expect(result).toMatchObject({ status: 'todo', done: false, rolled: { recurrence } });
  expect(call('readText', 'a.md')).toBe(note(`status: todo\nrecurrence: ${recurrence}\n${after}`));
});

// 28 February alone can't tell which day is meant. After a move from 31 January the log says 31,
// after one from 28 January it says 28, and with no history a monthly task takes it for the last
// day while a yearly one keeps the 28th.
test.each([
  ['monthly', '2025-12-31', '2026-01-31 2026-02-28 2026-03-31 2026-04-30 2026-05-31'],
  ['monthly', '2025-12-28', '2026-01-28 2026-02-28 2026-03-28'],
  ['monthly', '2026-02-28', '2026-03-31 2026-04-30'],
  ['yearly', '2024-02-29', '2025-02-28 2026-02-28 2027-02-28 2028-02-29'],
  ['yearly', '2026-02-28', '2027-02-28 2028-02-28'],
])('a task that repeats %s from %s on stays on its day, with an id or without', (recurrence, first, later) => {
  const call = openTask(`recurrence: ${recurrence}\ndue: ${first}`);
  // Without an id the log is named after a hash of the path, and holds only moves onto the last
  // day of a month.
  call('write', 'b.md', `---\ntype: task\nrecurrence: ${recurrence}\ndue: ${first}\n---\n`, '');
  const days = [first, ...later.split(' ')];
  for (const path of ['a.md', 'b.md']) {
    // Each task is finished on the very day it is due, so every call moves it by one step.
    const next = days.slice(0, -1).map((day) => call('setTaskStatus', path, 'done', day));
    expect(next.map((result) => Object(result).rolled.due)).toEqual(days.slice(1));
  }
});

test('cancelling ends a repeating task', () => {
  // Only the first completed status of the vocabulary makes a task repeat; any other one finishes
  // it.
  const call = openTask('recurrence: daily');
  expect(call('setTaskStatus', 'a.md', 'cancelled', '2026-03-13')).toEqual({ status: 'cancelled', done: true });
});

test('a conflict copy of a task is no task', () => {
  const call = openTask('status: todo');
  call('conflictSidecar', 'a.md', note('status: done'), '', 'editor');
  expect(call('taskPaths')).toEqual(['a.md']);
});

test('the activity has every change, whichever method made it', () => {
  const call = openTask('status: todo');
  call('propSet', 'a.md', 'contexts', ['phone']);
  // `colour` is not among the recorded keys, so the list below has no entry for it.
  call('propSet', 'a.md', 'colour', 'red');
  call('write', 'a.md', note('status: doing\ncontexts: [phone]'), null);
  call('activityComment', 'T-1', 'two\nlines');
  expect(call('activityRead', 'T-1')).toMatchObject([
    { kind: 'created' },
    { kind: 'changed', key: 'contexts', from: null, to: ['phone'] },
    { kind: 'changed', key: 'status', from: 'todo', to: 'doing' },
    { kind: 'comment', text: 'two\nlines' },
  ]);
  expect(call('activityRead', 'T-2')).toEqual([]);
});

test('a comment from another device is seen, also where a sync has put it into a second log', () => {
  const call = openTask('status: todo');
  const line = (at: string, text: string) => `${JSON.stringify({ at, kind: 'comment', text })}\n`;
  const first = line('2026-01-01T08:00:00Z', 'first');
  call('write', '.orvu/activity/T-1', first + line('2026-01-01T10:00:00Z', 'here'), null);
  // "first" is the same line in both logs and counts once; the others are merged by their time.
  call('write', '.orvu/activity/T-1.sync-conflict-20260101', first + line('2026-01-01T09:00:00Z', 'there'), '');
  // Its name begins with T-1 too, but the "1" that follows is no conflict mark, so its lines must
  // stay out.
  call('write', '.orvu/activity/T-11', line('2026-01-01T08:00:00Z', 'another task'), '');
  call('activityComment', 'T-1', 'last');
  const texts = (call('activityRead', 'T-1') as { text: string }[]).map(({ text }) => text);
  expect(texts).toEqual(['first', 'there', 'here', 'last']);
});

// Such ids would lead out of the activity folder or name no file in it. The listener passes them
// over so that the note can still be saved, while calls that name the id directly fail.
test.each(['../preferences.json', 'a/b', '..'])('a task with the id %s has no log, and can be changed', (id) => {
  const call = openTask('status: todo');
  call('propSet', 'a.md', 'id', id);
  expect(call('setTaskStatus', 'a.md', 'done', '2026-03-10')).toMatchObject({ done: true });
  expect(() => call('activityComment', id, 'x')).toThrow('no activity');
  expect(() => call('activityRead', id)).toThrow('no activity');
});
