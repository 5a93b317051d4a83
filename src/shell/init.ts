import { setBridgeToken } from '../bridge/hostCall';
import { setAppOrigin, setVaultSettings, type VaultSettings } from '../bridge/vaultSettings';
import { applyDeviceOverrides } from '../state/settings/deviceOverrides';
import { start } from './startUp';

/** What the host hands over once, right after loading the page. */
export interface InitOptions extends VaultSettings {
  /** Passed back with every call, event and request. */
  readonly bridgeToken: string;
  /** Where `content.html` and `diagram.html` come from. */
  readonly bundleOrigin: string;
  readonly deviceOverrides: unknown;
}

let initialised = false;

/** Whether `init` has run, even if it failed half-way. */
export function isInitialised(): boolean {
  return initialised;
}

/** Starts the page for one vault. Nothing is shown until the first `mount`. */
export function init(options: InitOptions): void {
  if (initialised) throw new Error('orvuContent.init: already initialised');
  initialised = true;
  setBridgeToken(options.bridgeToken);
  document.documentElement.dataset.orvuPlatform = 'phone';
  setAppOrigin(options.bundleOrigin);
  setVaultSettings(options);
  applyDeviceOverrides(options.deviceOverrides);
  start();
}
