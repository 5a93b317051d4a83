import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { onUserStateReload, patchUserState, userState } from '../state/userState';
import type { UserState } from '../state/userStateFormat';
import { workspaceState } from '../state/workspaceState';
import type { WorkspaceState } from '../state/workspaceStateFormat';
import { saveCanvasWorkspace } from './boardCameras';

/** The pen mode belongs to the device, all else to the user. */
export type CanvasSettings = UserState['canvas'] & Pick<WorkspaceState['canvas'], 'penMode'>;

/** Null until they change: the state files are read at first use. */
const changedSettings = signal<CanvasSettings | null>(null);

function storedSettings(): CanvasSettings {
  return { ...userState().canvas, penMode: workspaceState().canvas.penMode };
}

export const canvasSettings: ReadonlySignal<CanvasSettings> = computed(() => changedSettings.value ?? storedSettings());

export function patchCanvasSettings(patch: Partial<CanvasSettings>): void {
  const { penMode, ...canvas } = { ...canvasSettings.peek(), ...patch };
  saveCanvasWorkspace(penMode);
  if (Object.keys(patch).some((key) => key !== 'penMode')) patchUserState({ canvas });
  changedSettings.value = storedSettings();
}

/** Follows what the user sets on another device. */
export function startCanvasSettings(): void {
  onUserStateReload(() => {
    changedSettings.value = storedSettings();
  });
}
