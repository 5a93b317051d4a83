import { bytesToBase64 } from '../../bridge/base64';
import { fileUrl } from '../../bridge/fileUrl';
import { sha256Hex } from '../../bridge/sha256';
import { appOrigin, currentVault } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { confirm } from '../../shared/dialog/dialogState';
import { toast } from '../../shared/toast/toast';

const vaultScript = 'design/orvu-components.js';

let designComponentsRequested = false;

/**
 * Brings the `orvu-*` elements of notes to life, once for the page. The vault's own script comes first, so its elements
 * win; the app's defines the rest, also when that one fails.
 *
 * The vault's script can do all that the app can, and comes with the files: in a download, or from whoever shares the
 * vault. So it runs only once this person has agreed to exactly these bytes. The device keeps the answer.
 */
export function loadDesignComponents(): void {
  if (designComponentsRequested || !currentVault()) return;
  designComponentsRequested = true;
  const addAppScript = () => void addModule(`${appOrigin()}/design-components.js`);
  const integrity = vaultScriptIntegrity();
  const answer = integrity && localStorage.getItem(answerKey(integrity));
  if (integrity && answer === 'run') {
    Object.assign(addVaultScript(integrity), { onload: addAppScript, onerror: addAppScript });
    return;
  }
  addAppScript();
  if (integrity && answer !== 'never') {
    toast('This vault has components of its own', { label: 'Run…', run: () => void askToRun(integrity) });
  }
}

const answerKey = (integrity: string) => `orvu-components ${integrity}`;

async function askToRun(integrity: string): Promise<void> {
  const isAgreed = await confirm({
    title: "Run this vault's own components?",
    body: `${vaultScript} could read and change everything in this app, your mail included. Run it only if you trust whoever wrote it.`,
    confirmLabel: 'Run',
    destructive: true,
  });
  // A tap beside the question closes it, too. Only who refuses twice is not asked again.
  const refusal = localStorage.getItem(answerKey(integrity)) ? 'never' : 'later';
  localStorage.setItem(answerKey(integrity), isAgreed ? 'run' : refusal);
  // Its versions of the app's own elements come with the next start.
  if (isAgreed) addVaultScript(integrity);
}

/** The browser runs these bytes and no others, whatever the file holds by then. */
function addVaultScript(integrity: string): HTMLScriptElement {
  return addModule(fileUrl(vaultScript), integrity);
}

function addModule(src: string, integrity = ''): HTMLScriptElement {
  return document.head.appendChild(Object.assign(document.createElement('script'), { type: 'module', integrity, src }));
}

/** Null when the vault has no script. */
function vaultScriptIntegrity(): string | null {
  let content: Uint8Array;
  try {
    content = vaultStore().read(vaultScript);
  } catch {
    return null;
  }
  const digits = sha256Hex(content).match(/../g) ?? [];
  return `sha256-${bytesToBase64(Uint8Array.from(digits, (pair) => Number.parseInt(pair, 16)))}`;
}
