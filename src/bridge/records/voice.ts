/** What page and host tell each other about recordings and dictation. Types only: both sides import them. */

import type { Base64 } from './bytes';

/** Why a voice request failed, such as "engine_unavailable" or "timeout". */
export interface VoiceFailure {
  readonly code: string;
  readonly detail?: string;
}

export type VoiceRequestResult =
  { readonly ok: true; readonly data: unknown } | { readonly ok: false; readonly error: VoiceFailure };

export interface VoiceStatus {
  /** "off": not running. */
  readonly status: string;
  readonly error: string | null;
}

export type RecordingState = 'idle' | 'listening' | 'paused' | 'error';

export interface Recording {
  readonly state: RecordingState;
  /** The note it goes into. */
  readonly path: string | null;
  readonly elapsedMs: number;
}

export interface VoiceModel {
  readonly state: 'ready' | 'downloading' | 'verifying' | 'corrupt';
  readonly bytes: number;
  readonly total: number;
}

export interface VoiceSnapshot {
  readonly dictation: { readonly state: string; readonly elapsedMs: number };
  readonly meeting: Recording;
  readonly voicenote: Recording;
  readonly models: Readonly<Record<string, VoiceModel>>;
}

export interface VoiceDeviceSettings {
  readonly micId: string | null;
  /** "local", "cloud", or "key:" and a provider. */
  readonly engine: string;
  readonly modelId: string;
  /** Keys are written like "Ctrl+Space". */
  readonly holdKey: string;
  readonly editKey: string;
  readonly pasteLastKey: string;
  readonly meetingDetect: boolean;
  readonly systemAudio: boolean;
  readonly keepRunning: boolean;
  readonly openAtLogin: boolean;
  /** "off", "local", "cloud", "key:" and a provider, or a server on this machine. */
  readonly cleanupEngine: string;
  /** Until then only the setup is shown. */
  readonly setupDone: boolean;
  /** The vault that holds the person's settings. */
  readonly voiceVault: { readonly id: string; readonly root: string } | null;
  readonly calendarRecord?: 'ask' | 'always' | 'never';
  /** 0: no history. */
  readonly historyDays?: number;
}

export type AppKind = 'messages' | 'work-chat' | 'email' | 'documents' | 'code' | 'other';

export type DictationStyle = 'formal' | 'casual' | 'very-casual' | 'as-spoken' | { readonly custom: string };

export interface VoicePersonSettings {
  readonly dictionary: readonly {
    readonly word: string;
    readonly replace: string | null;
    readonly by: 'you' | 'learned';
  }[];
  readonly snippets: readonly { readonly say: string; readonly insert: string }[];
  readonly styles: Readonly<Record<AppKind, DictationStyle>>;
  readonly appCategories: Readonly<Record<string, AppKind>>;
  readonly tidy: boolean;
  readonly consentReminder?: boolean;
  readonly consentMessage?: string;
  /** Speakers can be renamed in all notes at once. */
  readonly recogniseVoices?: boolean;
}

/** Both records as they now stand. The person is null while another vault holds its settings. */
export interface VoiceSettings {
  readonly device: VoiceDeviceSettings;
  readonly person: VoicePersonSettings | null;
}

export type VoiceSettingsAnswer =
  ({ readonly ok: true } & VoiceSettings) | { readonly ok: false; readonly error?: string };

/** A line of the dictation history. */
export interface DictationEntry {
  readonly id: string;
  /** Milliseconds since the epoch. */
  readonly at: number;
  readonly text: string;
  readonly raw: string;
  readonly words: number;
  readonly ms: number;
  readonly app: string | null;
  readonly inserted: boolean;
  readonly audio: boolean;
  readonly pending: boolean;
}

/** When each word of a recording was said; the file that a meeting note names in `timing`. */
export interface TranscriptTiming {
  readonly version: 1;
  /** Number of the speaker to name. */
  readonly speakers: Readonly<Record<string, string>>;
  /** In order; start and end in seconds. */
  readonly words: readonly {
    readonly w: string;
    readonly s: number;
    readonly e: number;
    readonly spk: number | null;
  }[];
  /** Loudness over the whole recording, 0 to 255. */
  readonly peaks?: readonly number[];
}

/** A message to the engine; `t` names its kind. */
export interface VoiceMessage {
  readonly t: string;
  readonly [field: string]: unknown;
}

export type VoiceEvent =
  | { readonly t: 'state'; readonly what: string; readonly state: RecordingState; readonly elapsed_ms: number }
  | { readonly t: 'meeting-started'; readonly path: string }
  /** Loudness, 0 to 255. */
  | { readonly t: 'level'; readonly me: readonly number[]; readonly them: readonly number[] | null }
  | { readonly t: 'partial'; readonly what: string; readonly committed: string; readonly tentative: string }
  /** `target` "orvu": to be put into the note last written in. */
  | { readonly t: 'final'; readonly what: string; readonly target?: string; readonly text?: string }
  | SelectionRequest
  | {
      readonly t: 'progress';
      readonly req: string;
      readonly done: number;
      readonly total: number;
      readonly label: string;
    }
  | ({ readonly t: 'model-state'; readonly id: string } & VoiceModel)
  | { readonly t: 'history-added'; readonly entry: DictationEntry }
  | { readonly t: 'notice' | 'error'; readonly code: string; readonly detail?: string };

/** The engine wants to know what is selected in the page. */
export interface SelectionRequest {
  readonly t: 'selection-request';
  readonly req: string;
}

export interface VoiceRequests {
  'host.voiceStart'(): VoiceStatus;
  'host.voiceStatus'(): VoiceStatus;
  'host.voiceSnapshot'(): VoiceSnapshot;
  'host.voiceGetDevice'(): VoiceDeviceSettings;
  /** Null while another vault holds the person's settings. */
  'host.voiceGetPerson'(): VoicePersonSettings | null;
  /** The fields given take the place of the old ones, as in the next method. */
  'host.voiceSetDevice'(patch: Partial<VoiceDeviceSettings>): VoiceSettingsAnswer;
  'host.voiceSetPerson'(patch: Partial<VoicePersonSettings>): VoiceSettingsAnswer;
  'host.voiceSetSecret'(provider: string, secret: string): void;
  /** Names of providers; a secret never comes back. */
  'host.voiceSecretKeys'(): readonly string[];
  /** Ogg sound, if it was kept. */
  'host.voiceHistoryAudio'(id: string): Base64 | null;
  'host.voiceControl'(message: VoiceMessage): void;
  /** The host keeps the time limit. */
  'host.voiceRequest'(message: VoiceMessage, timeoutMs: number): VoiceRequestResult;
}

export interface VoicePushes {
  voiceEvent(event: VoiceEvent): void;
  voiceStatus(status: VoiceStatus): void;
}

/** How far a request has come. */
export interface VoiceProgress {
  readonly done: number;
  readonly total: number;
  readonly label: string;
}
