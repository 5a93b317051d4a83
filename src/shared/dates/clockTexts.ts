import { dayFormat } from './dayLabels';

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;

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
