import type { DictationEntry } from '../../bridge/records/voice';
import { dayMs } from '../../shared/dates/clockTexts';
import { groupBy } from '../../shared/groupBy';

const typedWordsPerMinute = 40;

/** The local midnight that begins the day of a time. */
function startOfLocalDay(time: number): number {
  return new Date(time).setHours(0, 0, 0, 0);
}

const dayBefore = (midnight: number) => startOfLocalDay(midnight - 1);

function dayLabel(day: number, today: number): string {
  if (day === today) return 'Today';
  if (day === dayBefore(today)) return 'Yesterday';
  return new Date(day).toLocaleDateString(undefined, { weekday: 'short', day: 'numeric', month: 'short' });
}

/** The newest day first; within a day the entries keep their order. */
export function groupHistoryByDay(entries: readonly DictationEntry[], now: number) {
  return [...groupBy(entries, ({ at }) => startOfLocalDay(at))]
    .sort(([a], [b]) => b - a)
    .map(([day, entries]) => ({ day, label: dayLabel(day, startOfLocalDay(now)), entries }));
}

/** A day without dictation so far doesn't end the streak. */
function streakOf(entries: readonly DictationEntry[], today: number): number {
  const days = new Set(entries.map(({ at }) => startOfLocalDay(at)));
  let streak = 0;
  for (let day = days.has(today) ? today : dayBefore(today); days.has(day); day = dayBefore(day)) streak += 1;
  return streak;
}

/** The week is today and the six days before it. */
export function dictationStats(entries: readonly DictationEntry[], now: number) {
  const today = startOfLocalDay(now);
  const words = entries.reduce((sum, entry) => sum + entry.words, 0);
  const minutes = entries.reduce((sum, { ms }) => sum + ms, 0) / 60_000;
  return {
    wordsThisWeek: entries.reduce((sum, entry) => sum + (entry.at >= today - 6 * dayMs ? entry.words : 0), 0),
    wpm: minutes > 0 ? Math.round(words / minutes) : 0,
    minutesSaved: Math.max(0, Math.round(words / typedWordsPerMinute - minutes)),
    streak: streakOf(entries, today),
  };
}

/** "59 s", "2:05". Minutes go on past 60. */
export function formatClipLength(ms: number): string {
  const seconds = Math.round(ms / 1000);
  return seconds < 60 ? `${seconds} s` : `${Math.floor(seconds / 60)}:${`${seconds % 60}`.padStart(2, '0')}`;
}
