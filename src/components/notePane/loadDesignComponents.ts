import { fileUrl } from '../../bridge/fileUrl';
import { appOrigin, currentVault } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';

const vaultScript = 'design/orvu-components.js';

let designComponentsRequested = false;

function hasVaultScript(): boolean {
  try {
    vaultStore().readText(vaultScript);
    return true;
  } catch {
    return false;
  }
}

function addModule(src: string): HTMLScriptElement {
  return document.head.appendChild(Object.assign(document.createElement('script'), { type: 'module', src }));
}

/**
 * Brings the `orvu-*` elements of notes to life, once for the page. The vault's own script comes first, so its elements
 * win; the app's defines the rest, also when that one fails.
 */
export function loadDesignComponents(): void {
  if (designComponentsRequested || !currentVault()) return;
  designComponentsRequested = true;
  const addAppScript = () => addModule(`${appOrigin()}/design-components.js`);
  if (hasVaultScript()) Object.assign(addModule(fileUrl(vaultScript)), { onload: addAppScript, onerror: addAppScript });
  else addAppScript();
}
