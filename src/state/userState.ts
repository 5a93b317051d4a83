import { ipcRenderer } from '../bridge/desktop/ipcRenderer';
import { readJsonObjectFile, userStatePath } from '../bridge/userFiles';
import { currentUserId } from '../bridge/vaultSettings';
import { EventHub } from '../shared/eventHub';
import { StateFile } from './StateFile';
import { normaliseUserState, type UserState } from './userStateFormat';
import { workspaceStatePath } from './workspaceStateFormat';

const userStateSaveDelayMs = 400;

const file = new StateFile<UserState>({
  path: () => userStatePath(currentUserId()),
  read: (stored) => (stored.version === 1 ? normaliseUserState(stored) : null),
  defaults: normaliseUserState({}),
  // Earlier versions kept both states in one file.
  takeOver: () => normaliseUserState(readJsonObjectFile(workspaceStatePath)),
  isWrittenAtOnce: true,
  saveDelayMs: userStateSaveDelayMs,
  onStored: (isNews) => (isNews ? reloadHub.deliver(file.record) : ipcRenderer.send('user-state-written')),
});

const reloadHub = new EventHub<UserState>();

/** What is remembered of the user, read at first use. */
export function userState(): UserState {
  return file.record;
}

/** Replaces top-level fields: copy the whole group before changing one field in it. */
export function patchUserState(changes: Partial<UserState>): void {
  file.patch(changes);
}

/** Writes what is unsaved, before the page goes away. */
export function flushUserState(): void {
  file.flush();
}

/** Follows a change of the file by another device. What was changed here stays. */
export function reloadUserState(): void {
  file.reload();
}

/** The listener gets the new state whenever one came from outside. */
export function onUserStateReload(listener: (state: UserState) => void): void {
  reloadHub.on(listener);
}
