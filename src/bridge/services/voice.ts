import { base64ToBytes } from '../base64';
import { requestHost } from '../hostRequest';
import { voiceDeviceHub } from '../pushHubs';
import type { VoiceDeviceSettings, VoiceMessage, VoicePersonSettings, VoiceSettingsAnswer } from '../records/voice';

/** The host's voice engine as it answers. The app's own state of voice stands on it. */
export const voiceHost = {
  start: () => requestHost('host.voiceStart'),
  status: () => requestHost('host.voiceStatus'),
  snapshot: () => requestHost('host.voiceSnapshot'),

  /** Never worth waiting for: what comes of a message arrives as voice events. */
  control: (message: VoiceMessage) => requestHost('host.voiceControl', [message]),
  /** The host keeps the time limit. */
  request: (message: VoiceMessage, timeoutMs: number) => requestHost('host.voiceRequest', [message, timeoutMs]),

  getDevice: () => requestHost('host.voiceGetDevice'),
  /** Null while another vault holds the person's settings. */
  getPerson: () => requestHost('host.voiceGetPerson'),
  setDevice: (settings: Partial<VoiceDeviceSettings>) => announced(requestHost('host.voiceSetDevice', [settings])),
  setPerson: (settings: Partial<VoicePersonSettings>) => announced(requestHost('host.voiceSetPerson', [settings])),

  setSecret: (name: string, value: string) => requestHost('host.voiceSetSecret', [name, value]),
  /** Names only; a secret never comes back. */
  secretKeys: () => requestHost('host.voiceSecretKeys'),

  /** Offers a copy of a recording. */
  saveAs: (absolutePath: string, name: string) => requestHost('host.voiceSaveAs', [absolutePath, name]),
  /** The sound of an entry of the dictation history, if it was kept. */
  historyAudio: async (id: string) => {
    const audio = await requestHost('host.voiceHistoryAudio', [id]);
    return audio === null ? null : base64ToBytes(audio);
  },
} as const;

/** Whoever shows the settings learns of the change before the caller does. */
async function announced(saving: Promise<VoiceSettingsAnswer>): Promise<VoiceSettingsAnswer> {
  const answer = await saving;
  if (answer.ok) voiceDeviceHub.deliver({ device: answer.device, person: answer.person });
  return answer;
}

/** Answers a "selection-request". The engine that asked may be gone by now. */
export function answerVoiceSelection(req: string, text: string | null): void {
  voiceHost.control({ t: 'orvu-selection', req, text }).catch(() => {});
}
