import { navigateTo } from './navigate';

/** Asks the host, which runs the focus timer, to open it for a task. */
export function startFocus(taskPath: string): void {
  navigateTo(taskPath, 'pomodoro');
}
