import { signal } from '@preact/signals';
import { isPlainObject } from '../../shared/recordRules';
import { appLockChannels, ipcRenderer } from './ipcRenderer';

/** Whether the desktop's lock screen is up. A phone locks itself, so it never is there. */
export const appLocked = signal(false);

/** Called once by the start-up list: what is typed before the lock screen must not reach what lies behind it. */
export function startAppLock(): void {
  appLocked.value = ipcRenderer.sendSync(appLockChannels.locked) === true;
  ipcRenderer.on(appLockChannels.changed, (_event: unknown, message: unknown) => {
    appLocked.value = isPlainObject(message) && message.locked === true;
  });
  addEventListener(
    'keydown',
    (event) => {
      if (appLocked.peek()) event.stopImmediatePropagation();
    },
    { capture: true },
  );
}
