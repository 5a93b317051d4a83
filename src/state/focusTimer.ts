import { computed } from '@preact/signals';
import { type LinkClickIntent, navigateTo } from './navigate';
import { idleTimerState, type TimerLengths } from './settings/focusTimerSettings';
import { preferences } from './settings/preferences';

/** The lengths that the user has set. */
const focusTimerSettings = computed((): TimerLengths => {
  const { pomodoroFocusMin, pomodoroShortMin, pomodoroLongMin, pomodoroLongEvery } = preferences.value;
  return {
    focusMin: pomodoroFocusMin,
    shortMin: pomodoroShortMin,
    longMin: pomodoroLongMin,
    longEvery: pomodoroLongEvery,
  };
});

/** Made at first use, and idle for ever: on the phone the host runs the timer. */
export const focusTimerState = computed(() => idleTimerState(focusTimerSettings.peek()));

/** Does nothing on the phone, whose timer is a screen of the app. */
export function openFocusTimer(_options?: LinkClickIntent): void {}

/** Asks the host, which runs the focus timer, to open it for a task. */
export function startFocus(taskPath: string): void {
  navigateTo(taskPath, 'pomodoro');
}
