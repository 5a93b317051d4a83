import { StateFile } from './StateFile';
import type { PomodoroTimer } from './settings/focusTimerSettings';
import { userState } from './userState';
import { normaliseWorkspaceState, type WorkspaceState, workspaceStatePath } from './workspaceStateFormat';

export { workspaceStatePath };

const workspaceSaveDelayMs = 400;

const file = new StateFile<WorkspaceState>({
  path: () => workspaceStatePath,
  read: (stored) => (stored.version === 1 ? normaliseWorkspaceState(stored) : null),
  defaults: normaliseWorkspaceState({}),
  saveDelayMs: workspaceSaveDelayMs,
});

/** How the screens of this device were left, read at first use. */
export function workspaceState(): WorkspaceState {
  // The user's state may have to be taken over from this file before anything replaces it.
  userState();
  return file.record;
}

/** Replaces top-level fields: copy the whole group before changing one field in it. */
export function patchWorkspaceState(changes: Partial<WorkspaceState>): void {
  userState();
  file.patch(changes);
}

/** Writes what is unsaved, before the page goes away. */
export function flushWorkspaceState(): void {
  file.flush();
}

/** What a window beside the main one writes: the focus timer, and nothing else of the file. The phone has no such window. */
export function writeWorkspacePomodoro(pomodoro: PomodoroTimer | null): void {
  patchWorkspaceState({ pomodoro });
  flushWorkspaceState();
}
