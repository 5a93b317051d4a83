import { base64ToBytes } from '../base64';
import { requestHost } from '../hostRequest';
import { voiceDeviceHub } from '../pushHubs';
import type {
  VoiceAnswer,
  VoiceDeviceSettings,
  VoiceMessage,
  VoicePersonSettings,
  VoiceSettingsAnswer,
  VoiceSnapshot,
  VoiceStatus,
} from '../records/voice';

/** The host's voice engine as it answers. The app's own state of voice stands on it. */
export const voiceHost = {
  start: () => requestHost<VoiceStatus>('host.voiceStart'),
  status: () => requestHost<VoiceStatus>('host.voiceStatus'),
  snapshot: () => requestHost<VoiceSnapshot>('host.voiceSnapshot'),

  /** Never worth waiting for: what comes of a message arrives as voice events. */
  control: (message: VoiceMessage) => requestHost('host.voiceControl', [message]),
  /** The host keeps the time limit. */
  request: (message: VoiceMessage, timeoutMs: number) =>
    requestHost<VoiceAnswer>('host.voiceRequest', [message, timeoutMs]),

  getDevice: () => requestHost<VoiceDeviceSettings>('host.voiceGetDevice'),
  /** Null while another vault holds the person's settings. */
  getPerson: () => requestHost<VoicePersonSettings | null>('host.voiceGetPerson'),
  setDevice: (settings: Partial<VoiceDeviceSettings>) => saveSettings('host.voiceSetDevice', settings),
  setPerson: (settings: Partial<VoicePersonSettings>) => saveSettings('host.voiceSetPerson', settings),

  setSecret: (name: string, value: string) => requestHost('host.voiceSetSecret', [name, value]),
  /** Names only; a secret never comes back. */
  secretKeys: () => requestHost<readonly string[]>('host.voiceSecretKeys'),

  /** Offers a copy of a recording. */
  saveAs: (absolutePath: string, name: string) => requestHost('host.voiceSaveAs', [absolutePath, name]),
  /** The sound of an entry of the dictation history, if it was kept. */
  historyAudio: async (id: string) => {
    const audio = await requestHost<string | null>('host.voiceHistoryAudio', [id]);
    return audio === null ? null : base64ToBytes(audio);
  },
} as const;

/** Whoever shows the settings learns of the change before the caller does. */
async function saveSettings(method: string, settings: object): Promise<VoiceSettingsAnswer> {
  const answer = await requestHost<VoiceSettingsAnswer>(method, [settings]);
  if (answer.ok) voiceDeviceHub.deliver({ device: answer.device, person: answer.person });
  return answer;
}

/** Answers a "selection-request". The engine that asked may be gone by now. */
export function answerVoiceSelection(req: string, text: string | null): void {
  voiceHost.control({ t: 'orvu-selection', req, text }).catch(() => {});
}
