/*
 * Runs the calendar calls end to end on a host over in-memory files. Each test writes its notes
 * through the host itself, makes calls by name as the page would, and then checks the answers or
 * reads the note back. The tests that move something look at the text of the note, since what the
 * page never sends, such as seconds or a zone, has to survive the move.
 */
import { expect, test } from 'vitest';
import type { CalendarItem } from '../../../src/bridge/records/calendar';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

function hostWith(files: Readonly<Record<string, string>>) {
  const host = createHost(memoryFiles()).connect(null, () => {});
  for (const [path, text] of Object.entries(files)) host.call('write', [path, text]);
  return host;
}

test('events, tasks, dated notes, daily notes and mentions are found and sorted', () => {
  const host = hostWith({
    'calendar/work/trip.md': '---\nstart: 2026-02-20T22:00\nend: 2026-03-02T06:00\n---\n',
    'calendar/local/backwards.md': '---\nstart: 2026-03-03T16:00\nend: 2026-03-01T10:00\n---\n',
    'calendar/no-day.md': '---\nstart: 2026-02-30\n---\n',
    'daily/2026-03-02.md': 'Of 2026-03-02 and 2026-03-04',
    'task.md':
      '---\ntype: task\ndue: 2026-03-02 9:00\ncreated: 2026-03-01\ndateCreated: 2026-03-01T08:00:00.000+01:00\nscheduled: 2026-04-01\n---\n',
    'z.md': '---\nread: 2026-03-02\n---\n',
  });
  // The trip counts although it starts before the range, because it ends inside it. Left out are
  // 30 February, which is no real day, `scheduled`, which lies after the range, `created`, which
  // is ignored by request, and the daily note's mention of its own day. On 2 March the task comes
  // last, as it alone has a time.
  const items = host.call('calendarItems', ['2026-02-25', '2026-03-07', ['created']]) as CalendarItem[];
  expect(items.map(({ kind, startDay, endDay, key, calendar }) => [kind, startDay, endDay, key ?? calendar])).toEqual([
    ['event', '2026-02-20', '2026-03-02', 'work'],
    ['daily', '2026-03-02', '2026-03-02', undefined],
    ['note', '2026-03-02', '2026-03-02', 'read'],
    ['task', '2026-03-02', '2026-03-02', 'due'],
    ['event', '2026-03-03', '2026-03-03', undefined],
    ['mention', '2026-03-04', '2026-03-04', undefined],
  ]);
  // The note says 9:00. The padded hour is what lets times be sorted as text.
  expect(items[3]?.startAt).toBe('09:00');
  // The end of the backwards event lies before its start, so it is dropped together with its time.
  expect(items.find(({ endAt }) => endAt === '10:00')).toBeUndefined();
  // No ignored keys are passed here and no preferences are written, so `created` is left out by
  // the default list.
  expect(host.call('notesInRange', ['2026-02-25', '2026-03-07'])).toMatchObject([
    { title: 'z', source: 'frontmatter' },
    { title: 'task', at: '09:00', noteType: 'task' },
    { source: 'body' },
  ]);
});

test.each(['T08:15', ' 9:00', ''])('a task whose date is followed by "%s" keeps that when it moves', (rest) => {
  const host = hostWith({ 'a.md': `---\ndue: 2026-03-02${rest}\n---\n` });
  host.call('setDateProp', ['a.md', 'due', '2026-03-03']);
  expect(host.call('readText', ['a.md'])).toBe(`---\ndue: 2026-03-03${rest}\n---\n`);
});

test('an all-day event that is written with times keeps them', () => {
  const text = '---\nstart: 2026-10-27T00:00:00\nend: 2026-10-28T00:00:00\nall_day: true\n---\n';
  const host = hostWith({ 'calendar/fair.md': text });
  host.call('setEventTimes', ['calendar/fair.md', '2026-10-28', '2026-10-29', true]);
  // The end has to be replaced first. With -27 turned into -28 beforehand, the second replacement
  // would hit the start instead of the end.
  expect(host.call('readText', ['calendar/fair.md'])).toBe(text.replace('-28', '-29').replace('-27', '-28'));
});

test('a moved event keeps its seconds and its zone, so moving it back gives the bytes back', () => {
  const text = '---\nstart: 2026-03-02T09:00:00+02:00\nend: 2026-03-02 10:00:30\n---\n';
  const host = hostWith({ 'calendar/call.md': text });
  host.call('setEventTimes', ['calendar/call.md', '2026-03-03T11:15', '2026-03-03T12:15', false]);
  expect(host.call('readText', ['calendar/call.md'])).toContain('start: 2026-03-03T11:15:00+02:00\n');
  // The page sends 10:00 without seconds, yet the :30 of the old end must come back.
  host.call('setEventTimes', ['calendar/call.md', '2026-03-02T09:00', '2026-03-02T10:00', false]);
  expect(host.call('readText', ['calendar/call.md'])).toBe(text);
});

test('a daily note is made once, from the template and with its own day', () => {
  const host = hostWith({ '.orvu/vault.json': '{"dailyTemplate": "t"}', 't.md': '# {{date}}' });
  // The first call only asks, the second makes the note, and the third finds it there.
  const answers = [false, true, true].map((create) => host.call('dailyNote', ['2020-01-02', create]));
  expect(answers).toMatchObject([{ exists: false }, { created: true }, { exists: true, created: false }]);
  expect(host.call('readText', ['daily/2020-01-02.md'])).toBe('# 2020-01-02');
});
