import { bytesToBase64 } from '../../bridge/base64';
import { fileUrl } from '../../bridge/fileUrl';
import { sha256Hex } from '../../bridge/sha256';
import { appOrigin, currentVault } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { confirm } from '../../shared/dialog/dialogState';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';

const vaultScript = 'design/orvu-components.js';

let loading: Promise<void> | undefined;
let hasOffered = false;

/**
 * Brings the `orvu-*` elements of notes to life, once for the page. The vault's own script comes first, so its elements
 * win; the app's defines the rest, also when that one fails.
 *
 * The vault's script can do all that the app can, and comes with the files: in a download, or from whoever shares the
 * vault. So it runs only once this person has agreed to exactly these bytes. They are asked where a note has an element
 * that only this script knows.
 */
export async function loadDesignComponents(noteText = ''): Promise<void> {
  if (!currentVault()) return;
  loading ??= addScripts();
  await loading;
  offerVaultScript(noteText);
}

async function addScripts(): Promise<void> {
  const script = readVaultScript();
  if (script && answerTo(script.integrity) === 'run') await settled(addVaultScript(script.integrity));
  await settled(addModule(`${appOrigin()}/design-components.js`));
}

function offerVaultScript(noteText: string): void {
  const names = Array.from(noteText.matchAll(/<(orvu-[a-z-]+)/g), ([, name = '']) => name);
  const unknown = names.filter((name) => !customElements.get(name));
  if (hasOffered || unknown.length === 0) return;
  const script = readVaultScript();
  if (!script || !unknown.some((name) => script.text.includes(name))) return;
  const answer = answerTo(script.integrity);
  if (answer !== null && answer !== 'again') return;
  hasOffered = true;
  // A message that nobody takes up doesn't come back.
  keepAnswer(script.integrity, 'later');
  const run = () => void askToRun(script.integrity, answer === null);
  toast('This vault has components of its own', { label: 'Run…', run });
}

/** A tap beside the question closes it, too. So who does that once is asked again. */
async function askToRun(integrity: string, mayAskAgain: boolean): Promise<void> {
  const isAgreed = await confirm({
    title: "Run this vault's own components?",
    body: `${vaultScript} could read and change everything in this app, your mail included. Run it only if you trust whoever wrote it.`,
    confirmLabel: 'Run',
    destructive: true,
  });
  if (isAgreed || mayAskAgain) keepAnswer(integrity, isAgreed ? 'run' : 'again');
  // Its versions of the app's own elements come with the next start.
  if (isAgreed) addVaultScript(integrity);
}

type Answer = 'run' | 'later' | 'again';

const answerKey = (integrity: string) => `orvu-components ${integrity}`;

/** The device keeps it. Android's web view has no `localStorage` unless the app turns it on: then nothing is remembered. */
const answerTo = (integrity: string) => withFallback(() => localStorage.getItem(answerKey(integrity)), null);

function keepAnswer(integrity: string, answer: Answer): void {
  withFallback(() => localStorage.setItem(answerKey(integrity), answer), undefined);
}

/** The browser runs these bytes and no others, whatever the file holds by then. */
function addVaultScript(integrity: string): HTMLScriptElement {
  return addModule(fileUrl(vaultScript), integrity);
}

function addModule(src: string, integrity = ''): HTMLScriptElement {
  return document.head.appendChild(Object.assign(document.createElement('script'), { type: 'module', integrity, src }));
}

function settled(script: HTMLScriptElement): Promise<void> {
  return new Promise((resolve) => Object.assign(script, { onload: () => resolve(), onerror: () => resolve() }));
}

/** Null when the vault has no script. */
function readVaultScript(): { readonly text: string; readonly integrity: string } | null {
  const content = withFallback(() => vaultStore().read(vaultScript), null);
  if (!content) return null;
  const digits = sha256Hex(content).match(/../g) ?? [];
  const hash = bytesToBase64(Uint8Array.from(digits, (pair) => Number.parseInt(pair, 16)));
  return { text: new TextDecoder().decode(content), integrity: `sha256-${hash}` };
}
