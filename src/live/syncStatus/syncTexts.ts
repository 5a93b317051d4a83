import { dayMs, hourMs, minuteMs } from '../../shared/dates/clockTexts';
import { pluralize } from '../../shared/text/countTexts';

/** Date and time in the user's locale; a text that is no date stays as it is. */
export function formatSyncTime(text: string | null | undefined): string {
  if (!text) return '—';
  const time = new Date(text);
  return Number.isNaN(time.getTime())
    ? text
    : time.toLocaleString(undefined, { dateStyle: 'medium', timeStyle: 'short' });
}

/** "1 minute", "47 hours", "2 days". With `unitOnly`, "1 hour" is "hour", as after "every". */
export function durationText(ms: number, unitOnly = false): string {
  const [unit, unitMs] = ms < hourMs ? ['minute', minuteMs] : ms < 2 * dayMs ? ['hour', hourMs] : ['day', dayMs];
  const count = Math.max(1, Math.round(ms / unitMs));
  return unitOnly && count === 1 ? unit : pluralize(count, unit);
}

/** "2 KB", "1.50 MB". Unlike `formatBytes`, each unit has a fixed number of decimals. */
export function byteSizeText(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1024 ** 2) return `${Math.round(bytes / 1024)} KB`;
  return bytes < 1024 ** 3 ? `${(bytes / 1024 ** 2).toFixed(2)} MB` : `${(bytes / 1024 ** 3).toFixed(2)} GB`;
}

export function emailAccountsText(count: number): string {
  return pluralize(count, 'email account');
}
