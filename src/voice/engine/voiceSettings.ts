import { batch } from '@preact/signals';
import { subscribeVoiceDevice, subscribeVoiceEvents, subscribeVoiceStatus } from '../../bridge/pushHubs';
import type { VoiceDeviceSettings, VoicePersonSettings, VoiceSettingsAnswer } from '../../bridge/records/voice';
import { voiceHost } from '../../bridge/services/voice';
import {
  applyVoiceSecretNames,
  applyVoiceSettings,
  applyVoiceSnapshot,
  applyVoiceStatus,
  handleVoiceEvent,
} from './voiceState';

export type VoiceSaveResult = { readonly ok: true } | Extract<VoiceSettingsAnswer, { ok: false }>;

/** How often settings were saved. */
let saves = 0;

function applied(answer: VoiceSettingsAnswer): VoiceSaveResult {
  if (!answer.ok) return answer;
  saves++;
  applyVoiceSettings(answer);
  return { ok: true };
}

/** The fields given take the place of the old ones. A refusal is an answer, and changes nothing. */
export async function setVoiceDevice(patch: Partial<VoiceDeviceSettings>): Promise<VoiceSaveResult> {
  return applied(await voiceHost.setDevice(patch));
}

/** The fields given take the place of the person's old ones. A refusal is an answer, and changes nothing. */
export async function setVoicePerson(patch: Partial<VoicePersonSettings>): Promise<VoiceSaveResult> {
  return applied(await voiceHost.setPerson(patch));
}

/** Hands a provider's key to the host. The page keeps only the provider's name. */
export async function setVoiceSecret(name: string, value: string): Promise<unknown> {
  const answer = await voiceHost.setSecret(name, value);
  applyVoiceSecretNames(await voiceHost.secretKeys());
  return answer;
}

/** Has the host start its engine. */
export async function startVoice(): Promise<void> {
  applyVoiceStatus(await voiceHost.start());
}

/** All three answers or none. Other windows and devices change them, too. */
export async function loadVoiceSettings(): Promise<void> {
  const savesBefore = saves;
  const [device, person, names] = await Promise.all([
    voiceHost.getDevice(),
    voiceHost.getPerson(),
    voiceHost.secretKeys(),
  ]);
  batch(() => {
    // What was saved since came back with newer ones.
    if (saves === savesBefore) applyVoiceSettings({ device, person });
    applyVoiceSecretNames(names);
  });
}

/** Both answers or none. */
async function loadVoiceStatus(): Promise<void> {
  const [status, snapshot] = await Promise.all([voiceHost.status(), voiceHost.snapshot()]);
  batch(() => {
    applyVoiceStatus(status);
    applyVoiceSnapshot(snapshot);
  });
}

/** Follows the engine from now on. What can't be loaded stays as it is until the host tells of it. */
export function startVoiceStore(): void {
  subscribeVoiceEvents(handleVoiceEvent);
  subscribeVoiceStatus(applyVoiceStatus);
  subscribeVoiceDevice(applyVoiceSettings);
  void Promise.allSettled([loadVoiceSettings(), loadVoiceStatus()]);
}
