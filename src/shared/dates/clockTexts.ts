import { dayFormat } from './dayLabels';

export const minuteMs = 60_000;
export const hourMs = 60 * minuteMs;
export const dayMs = 24 * hourMs;

/** How long ago a moment was, for lists: "just now", "5 min ago", "yesterday"; after a week the date. */
export function formatTimeAgo(time: number, now: number = Date.now()): string {
  const passed = now - time;
  if (passed < minuteMs) return 'just now';
  if (passed < hourMs) return `${Math.floor(passed / minuteMs)} min ago`;
  if (passed < dayMs) return `${Math.floor(passed / hourMs)} h ago`;
  const days = Math.floor(passed / dayMs);
  if (days === 1) return 'yesterday';
  if (days < 7) return `${days} days ago`;
  const date = new Date(time);
  return date.toLocaleDateString(undefined, dayFormat(date, now));
}

/** The position in a recording: "0:07", "1:02:05". */
export function formatClock(seconds: number): string {
  if (!Number.isFinite(seconds) || seconds < 0) return '0:00';
  const whole = Math.floor(seconds);
  const parts = [Math.floor(whole / 60) % 60, whole % 60];
  if (whole >= 3600) parts.unshift(Math.floor(whole / 3600));
  return parts.map((part, index) => (index === 0 ? `${part}` : `${part}`.padStart(2, '0'))).join(':');
}

/** The length of a recording: like a position in it, but to the nearest second. */
export function formatDuration(seconds: number): string {
  return formatClock(Math.round(seconds));
}

/** Minutes after midnight as HH:MM. Hours go on past 24. */
export function minutesToClock(minutes: number): string {
  return [Math.floor(minutes / 60), minutes % 60].map((part) => `${part}`.padStart(2, '0')).join(':');
}

/** HH:MM as minutes after midnight; null for what is no time. */
export function clockToMinutes(text: string | null | undefined): number | null {
  if (!text) return null;
  const minutes = Number(text.slice(0, 2)) * 60 + Number(text.slice(3, 5));
  return Number.isNaN(minutes) ? null : minutes;
}

/** A range of times, such as "09:00–10:30". */
export function clockRange(startMin: number, endMin: number): string {
  return `${minutesToClock(startMin)}–${minutesToClock(endMin)}`;
}

/** What the clock on the wall shows, in minutes after midnight. */
export function minuteOfDay(now: Date = new Date()): number {
  return now.getHours() * 60 + now.getMinutes();
}

/** The position in a recording with its hours, as transcripts have it: "00:01:05". */
export function clockTime(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds));
  return `${minutesToClock(Math.floor(whole / 60))}:${`${whole % 60}`.padStart(2, '0')}`;
}

/** The position in a recording to the nearest millisecond: "00:02:05,250" in SubRip, with a dot in WebVTT. */
export function subtitleTime(seconds: number, separator: ',' | '.'): string {
  const ms = Math.round(Math.max(0, seconds) * 1000);
  return `${clockTime(ms / 1000)}${separator}${`${ms % 1000}`.padStart(3, '0')}`;
}
