import type { VoiceDeviceSettings, VoicePersonSettings } from '../../../src/bridge/records/voice';

/** The engine's settings, in memory. */
export interface Settings {
  device: VoiceDeviceSettings;
  person: VoicePersonSettings;
  /** Names of providers: their keys are dropped. */
  readonly secretNames: Set<string>;
}

/** The models that a real engine downloads, with their sizes in bytes. */
export const models = [
  { id: 'parakeet-tdt-0.6b-v3-int8', size: 670_000_000 },
  { id: 'silero-vad-v5', size: 2_300_000 },
  { id: 'qwen3-1.7b-q4km', size: 1_110_000_000 },
] as const;

export function defaultSettings(isSetUp: boolean): Settings {
  return {
    device: {
      micId: null,
      engine: 'local',
      modelId: models[0].id,
      holdKey: 'Ctrl+Space',
      editKey: 'Ctrl+Shift+Space',
      pasteLastKey: 'Ctrl+Alt+V',
      meetingDetect: true,
      systemAudio: false,
      keepRunning: false,
      openAtLogin: false,
      cleanupEngine: 'off',
      setupDone: isSetUp,
      // This host has one vault, so whichever is named is the open one.
      voiceVault: isSetUp ? { id: 'vault', root: '' } : null,
      calendarRecord: 'ask',
      historyDays: 30,
    },
    person: {
      dictionary: [],
      snippets: [],
      styles: {
        messages: 'casual',
        'work-chat': 'casual',
        email: 'formal',
        documents: 'formal',
        code: 'as-spoken',
        other: 'as-spoken',
      },
      appCategories: {},
      tidy: isSetUp,
    },
    secretNames: new Set(),
  };
}
