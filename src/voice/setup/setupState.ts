import { batch, signal } from '@preact/signals';
import type { VoiceDeviceSettings, VoicePersonSettings } from '../../bridge/records/voice';
import { currentVault } from '../../bridge/vaultSettings';
import { setupErrorText } from '../engine/voiceErrors';
import {
  setVoiceDevice,
  setVoicePerson,
  setVoiceSecret,
  startVoice,
  type VoiceSaveResult,
} from '../engine/voiceSettings';
import { showStoredSettings, voiceDevice } from '../engine/voiceState';

export const setupSteps = ['mic', 'engine', 'shortcut', 'meetings', 'cleanup', 'done'] as const;
export type SetupStep = (typeof setupSteps)[number];

export const setupStepTitles: Readonly<Record<SetupStep, string>> = {
  mic: 'Microphone',
  engine: 'Speech engine',
  shortcut: 'Shortcut',
  meetings: 'Meetings',
  cleanup: 'Clean up',
  done: 'Done',
};

/** Outlives the wizard, which so opens where it was left. */
export const setupStep = signal<SetupStep | 'intro'>('intro');
export const setupError = signal<string | null>(null);

let storingKey: Promise<boolean> | null = null;

export function goToSetupStep(step: SetupStep | 'intro'): void {
  storingKey = null;
  batch(() => {
    setupStep.value = step;
    setupError.value = null;
  });
}

/** Hands a key to the host. The error line has fixed words, since the host's could quote the key. */
export function storeProviderKey(provider: string, key: string): void {
  setupError.value = null;
  storingKey = setVoiceSecret(provider, key).then(
    () => true,
    () => {
      setupError.value = "Couldn't store the key. Paste it again.";
      return false;
    },
  );
}

/** Waits for a key that is being stored. False, once, when that failed. */
export async function providerKeyStored(): Promise<boolean> {
  const storing = storingKey;
  const isStored = (await storing) ?? true;
  if (storingKey === storing) storingKey = null;
  return isStored;
}

/** The open vault as the holder of the person's settings, unless one holds them already. */
function voiceVaultClaim(): Partial<VoiceDeviceSettings> | null {
  const vault = currentVault();
  return vault && !voiceDevice.peek()?.voiceVault ? { voiceVault: { id: vault.id, root: vault.path } } : null;
}

async function claimVoiceVault(): Promise<void> {
  const claim = voiceVaultClaim();
  if (claim) await setVoiceDevice(claim);
}

/** A choice that wasn't stored springs back, without a word. */
async function storeChoice(saving: Promise<VoiceSaveResult>): Promise<void> {
  const answer = await saving.catch(() => null);
  if (!answer?.ok) showStoredSettings();
}

export function chooseForDevice(fields: Partial<VoiceDeviceSettings>): Promise<void> {
  return storeChoice(setVoiceDevice(fields));
}

export function setPersonInVoiceVault(fields: Partial<VoicePersonSettings>): Promise<void> {
  return storeChoice(claimVoiceVault().then(() => setVoicePerson(fields)));
}

/** Marks the device as set up and restarts the engine. Rejects also when the host refuses. */
async function finishVoiceSetup(): Promise<void> {
  const answer = await setVoiceDevice({ setupDone: true, ...voiceVaultClaim() });
  if (!answer.ok) throw new Error(answer.error || setupErrorText(null));
  startVoice().catch(() => {});
}

/** Goes on from a step; the last one finishes the setup. After a failure the step stays. */
export async function leaveSetupStep(step: SetupStep): Promise<void> {
  if (!(await providerKeyStored()) || setupStep.peek() !== step) return;
  const next = setupSteps[setupSteps.indexOf(step) + 1];
  try {
    if (!next) await finishVoiceSetup();
    goToSetupStep(next ?? 'intro');
  } catch (error) {
    setupError.value = setupErrorText(error);
  }
}
