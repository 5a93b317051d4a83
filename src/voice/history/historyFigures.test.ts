/*
 * Pins the day grouping, the four figures and the clip lengths to a fixed noon, so no result
 * depends on when the tests run.
 */
import { expect, test } from 'vitest';
import { dictationStats, formatClipLength, groupHistoryByDay } from './historyFigures';

/**
 * Months count from 0, so 2 is March. The times are local, as are the midnights under test.
 */
const on = (day: number, hour = 12, minute = 0) => new Date(2026, 2, day, hour, minute).getTime();
const rest = { id: '', text: '', raw: '', app: null, inserted: true, audio: false, pending: false };
const entry = (at: number, words = 0, minutes = 0) => ({ ...rest, at, words, ms: minutes * 60_000 });
const now = on(20);

test('days end at local midnight, the newest first', () => {
  const groups = groupHistoryByDay([entry(on(19, 23, 59)), entry(on(20, 0, 1)), entry(on(19))], now);
  expect(groups.map(({ label, entries }) => `${label} ${entries.length}`)).toEqual(['Today 1', 'Yesterday 2']);
});

// In the third case the 14th is the oldest day of the week. All 400 words still count for the
// rest: typed at 40 a minute they take 10 minutes, less 4 spoken, so 6 are saved.
test.each([
  [[], { wordsThisWeek: 0, wpm: 0, minutesSaved: 0, streak: 0 }],
  [[entry(on(18), 400, 20)], { wpm: 20, minutesSaved: 0, streak: 0 }],
  [[entry(on(14), 300, 3), entry(on(13), 100, 1)], { wordsThisWeek: 300, wpm: 100, minutesSaved: 6 }],
  [[19, 18, 17, 15].map((day) => entry(on(day))), { streak: 3 }],
])('figures %#', (entries, figures) => {
  expect(dictationStats(entries, now)).toMatchObject(figures);
});

test('lengths are rounded before their form is chosen', () => {
  expect([59_400, 59_600, 125_000].map(formatClipLength)).toEqual(['59 s', '1:00', '2:05']);
});
