/** What the host last said about its voice engine. Nothing is decided here. */

import { batch, computed, type ReadonlySignal, signal } from '@preact/signals';
import type {
  Recording,
  VoiceDeviceSettings,
  VoiceEvent,
  VoicePersonSettings,
  VoiceSettings,
  VoiceSnapshot,
  VoiceStatus,
} from '../../bridge/records/voice';

/** A notice or an error of the engine. `at` is when it arrived. */
interface VoiceReport {
  readonly code: string;
  readonly detail: string | undefined;
  readonly at: number;
}

/** Loudness at the microphone and of the other side, 0 to 255. */
export interface VoiceLevels {
  readonly me: readonly number[];
  readonly them: readonly number[] | null;
}

/** What is being said in the recording that `what` names. */
export interface LiveTranscript {
  readonly what: string;
  readonly committed: string;
  readonly tentative: string;
}

export type ActiveRecorder = Recording & { readonly kind: 'meeting' | 'voicenote' };

const notRecording: Recording = { state: 'idle', path: null, elapsedMs: 0 };

const status = signal('off');
const statusError = signal<string | null>(null);
const device = signal<VoiceDeviceSettings | null>(null);
const person = signal<VoicePersonSettings | null>(null);
const secretNames = signal<readonly string[]>([]);
const dictation = signal<VoiceSnapshot['dictation']>({ state: 'idle', elapsedMs: 0 });
const meeting = signal(notRecording);
const voiceNote = signal(notRecording);
const models = signal<VoiceSnapshot['models']>({});
const notice = signal<VoiceReport | null>(null);
const lastError = signal<VoiceReport | null>(null);
const levels = signal<VoiceLevels>({ me: [], them: null });
const transcript = signal<LiveTranscript | null>(null);

export const voiceEngineStatus: ReadonlySignal<string> = status;
export const voiceEngineError: ReadonlySignal<string | null> = statusError;
/** The voice settings of this device; null until they have loaded. */
export const voiceDevice: ReadonlySignal<VoiceDeviceSettings | null> = device;
/** The voice settings of the person; null until they have loaded, and while another vault holds them. */
export const voicePerson: ReadonlySignal<VoicePersonSettings | null> = person;
/** The providers for which the host holds a key. */
export const voiceSecretNames: ReadonlySignal<readonly string[]> = secretNames;
export const dictationState: ReadonlySignal<VoiceSnapshot['dictation']> = dictation;
export const meetingState: ReadonlySignal<Recording> = meeting;
export const voiceNoteState: ReadonlySignal<Recording> = voiceNote;
/** Whatever is being recorded now, dictation excepted. */
export const activeRecorders: ReadonlySignal<readonly ActiveRecorder[]> = computed(() =>
  [{ kind: 'meeting', ...meeting.value } as const, { kind: 'voicenote', ...voiceNote.value } as const].filter(
    ({ state }) => state !== 'idle' && state !== 'error',
  ),
);
/** Speech models by id, as far as they are downloaded. */
export const voiceModels: ReadonlySignal<VoiceSnapshot['models']> = models;
export const voiceNotice: ReadonlySignal<VoiceReport | null> = notice;
export const voiceLastError: ReadonlySignal<VoiceReport | null> = lastError;
export const voiceLevels: ReadonlySignal<VoiceLevels> = levels;
export const liveTranscript: ReadonlySignal<LiveTranscript | null> = transcript;

/** The recorder that writes into this note, and what stops it. */
export function recorderOf(path: string): ActiveRecorder | undefined {
  return activeRecorders.value.find((recorder) => recorder.path === path);
}

export function applyVoiceStatus(reported: VoiceStatus): void {
  batch(() => {
    status.value = reported.status;
    statusError.value = reported.error ?? null;
  });
}

/** Takes over settings from the host. Both records are the host's: they are replaced whole. */
export function applyVoiceSettings(settings: VoiceSettings): void {
  batch(() => {
    device.value = settings.device;
    person.value = settings.person;
  });
}

export function applyVoiceSecretNames(names: readonly string[]): void {
  secretNames.value = names;
}

export function applyVoiceSnapshot(snapshot: VoiceSnapshot): void {
  batch(() => {
    dictation.value = { state: snapshot.dictation.state, elapsedMs: snapshot.dictation.elapsedMs };
    meeting.value = snapshot.meeting;
    voiceNote.value = snapshot.voicenote;
    models.value = snapshot.models;
  });
}

function endTranscript(what: string): void {
  if (transcript.peek()?.what === what) transcript.value = null;
}

function applyState({ what, state, elapsed_ms: elapsedMs }: Extract<VoiceEvent, { t: 'state' }>): void {
  const recorder = what === 'meeting' ? meeting : what === 'voicenote' ? voiceNote : null;
  if (recorder) recorder.value = { ...recorder.peek(), state, elapsedMs };
  else dictation.value = { state, elapsedMs };
  if (state !== 'idle') return;
  endTranscript(what);
  levels.value = { me: [], them: null };
}

export function handleVoiceEvent(event: VoiceEvent): void {
  switch (event.t) {
    case 'state':
      batch(() => applyState(event));
      break;
    case 'level':
      levels.value = { me: event.me, them: event.them };
      break;
    case 'partial':
      transcript.value = { what: event.what, committed: event.committed, tentative: event.tentative };
      break;
    case 'final':
      endTranscript(event.what);
      break;
    case 'notice':
    case 'error':
      (event.t === 'notice' ? notice : lastError).value = { code: event.code, detail: event.detail, at: Date.now() };
      break;
    case 'model-state':
      models.value = { ...models.peek(), [event.id]: { state: event.state, bytes: event.bytes, total: event.total } };
      break;
    case 'meeting-started':
      meeting.value = { ...meeting.peek(), path: event.path };
      break;
  }
}

/** Draws switches and choice lists anew after a save that failed, so that they show what is stored. */
export function showStoredSettings(): void {
  const device = voiceDevice.peek();
  const person = voicePerson.peek();
  if (device) applyVoiceSettings({ device: { ...device }, person: person && { ...person } });
}
