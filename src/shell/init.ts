import { setBridgeToken } from '../bridge/hostCall';
import type { InitOptions } from '../bridge/records/page';
import { setAppOrigin, setVaultSettings } from '../bridge/vaultSettings';
import { applyDeviceOverrides } from '../state/settings/deviceOverrides';
import { start } from './startUp';

let initialised = false;

/** Whether `init` has come as far as starting the page, even if that failed. */
export function isInitialised(): boolean {
  return initialised;
}

/** Starts the page for one vault. Nothing is shown until the first `mount`. */
export function init(options: InitOptions): void {
  if (initialised) throw new Error('orvuContent.init: already initialised');
  setBridgeToken(options.bridgeToken);
  document.documentElement.dataset.orvuPlatform = 'phone';
  setAppOrigin(options.bundleOrigin);
  setVaultSettings(options);
  applyDeviceOverrides(options.deviceOverrides);
  // Up to here a second try does no harm. What `start` installs can't be taken back.
  initialised = true;
  start();
}
