/*
 * Draws a button that tells how the last calendar sync went and starts another when clicked. All
 * that it knows of syncing comes from the signals of calendarSync, read while rendering, so a new
 * status or report redraws it. Its own state is no more than a clock tick.
 */
import { useEffect, useState } from 'preact/hooks';
import type { CalendarSyncReport } from '../bridge/records/calendar';
import { formatTimeAgo } from '../shared/dates/clockTexts';
import { Icon } from '../shared/icons/Icon';
import { pluralize } from '../shared/text/countTexts';
import {
  calendarSyncing,
  startSyncStatus,
  syncCalendarsNow,
  syncStatus,
  systemCalendarsAvailable,
} from './calendarSync';

const counted = ['pulled', 'pushed', 'created', 'trashed', 'detached'] as const;
const refreshMs = 30_000;

/** "2 pulled · 1 conflict", "No changes"; then the first error, if there is one. */
function syncReportSummary(report: CalendarSyncReport): string {
  // Zero counts drop out and the order of the list above stays: 2 pulled, 0 pushed and 1 trashed
  // give "2 pulled · 1 trashed".
  const changes = counted.filter((name) => report[name] > 0).map((name) => `${report[name]} ${name}`);
  if (report.conflicts.length > 0) changes.push(pluralize(report.conflicts.length, 'conflict'));
  return [changes.join(' · ') || 'No changes', ...report.errors.slice(0, 1)].join(' · ');
}

function restingLabel(report: CalendarSyncReport | null): string {
  if (!report) return 'Not synced yet';
  return report.errors.length > 0 ? 'Sync failed' : `Synced ${formatTimeAgo(report.at)}`;
}

/** Tells how the last sync with the phone's calendars went, and starts one. Nothing while no calendar is synced. */
export function SyncChip() {
  // The value is never read. Setting it redraws the button, so that the "Synced" time ages even
  // when no signal changes.
  const [, setTime] = useState(0);
  useEffect(() => {
    startSyncStatus();
    const timer = setInterval(() => setTime(Date.now()), refreshMs);
    return () => clearInterval(timer);
  }, []);
  const status = syncStatus.value;
  // Stands below the hooks, which must run in the same order on every render.
  if (!status || !systemCalendarsAvailable.value || status.settings.calendarIds.length === 0) return null;
  const report = status.lastReport;
  // A running sync outranks the errors of the report before it.
  const state = calendarSyncing.value ? 'running' : report?.errors.length ? 'failed' : undefined;
  const label = state === 'running' ? 'Syncing…' : restingLabel(report);
  return (
    <button
      type="button"
      class="orvu-btn mod-sm mod-ghost orvu-cal-sync"
      data-state={state}
      aria-label={label}
      title={report ? `${syncReportSummary(report)} — click to sync now` : 'Sync with the system calendar now'}
      disabled={state === 'running'}
      onClick={syncCalendarsNow}
    >
      <Icon name={state === 'failed' ? 'triangle-alert' : 'refresh-cw'} size={14} />
      <span>{label}</span>
    </button>
  );
}
