/*
 * Shows a dismissible line that offers to connect a calendar, and hides it once it has no use.
 * Both of its buttons change state that the tip reads, so it goes away without being told to.
 */
import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { calendarSources, openCalendar, patchCalendarSources } from '../../calendar/calendarState';
import { IconButton } from '../../shared/controls/IconButton';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';
import { upcomingRecordable } from '../meetingIndex/autoRecord';

/**
 * Lives in memory only; the workspace state holds the lasting answer.
 */
const justDismissed = signal(false);

const calendarTipDismissed: ReadonlySignal<boolean> = computed(
  () => justDismissed.value || workspaceState().voiceCalendarTipDismissed,
);

function dismissCalendarTip(): void {
  // Set first, so the tip is hidden whatever becomes of the stored value.
  justDismissed.value = true;
  patchWorkspaceState({ voiceCalendarTipDismissed: true });
}

function showPhoneCalendars(): void {
  // Turning this source on also hides the tip.
  patchCalendarSources({ system: true });
  openCalendar();
}

/** A tip for those who have no calendar to see meetings in. */
export function CalendarTip() {
  if (calendarTipDismissed.value || calendarSources.value.system || upcomingRecordable.value.length > 0) return null;
  return (
    <div class="orvu-voice-tip">
      <button type="button" class="orvu-link-btn" onClick={showPhoneCalendars}>
        See meetings before they start — connect a calendar
      </button>
      <IconButton icon="x" label="Dismiss" onClick={dismissCalendarTip} />
    </div>
  );
}
