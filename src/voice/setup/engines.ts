import type { VoiceModel } from '../../bridge/records/voice';
import { formatBytes } from '../../shared/text/countTexts';
import { voiceControl } from '../engine/voiceRequest';
import { voiceDevice, voiceModels } from '../engine/voiceState';

export const defaultSpeechModel = 'parakeet-tdt-0.6b-v3-int8';
/** Tells speech from silence; it comes with the speech model. */
export const voiceActivityModel = 'silero-vad-v5';
export const cleanupModel = 'qwen3-1.7b-q4km';

/** The services that turn speech into text with a key of the person's own. */
export const keyProviderLabels: ReadonlyMap<string, string> = new Map([
  ['deepgram', 'Deepgram'],
  ['assemblyai', 'AssemblyAI'],
  ['elevenlabs', 'ElevenLabs'],
  ['soniox', 'Soniox'],
  ['mistral', 'Mistral'],
  ['groq', 'Groq'],
  ['openai', 'OpenAI'],
  ['compat', 'OpenAI-compatible'],
]);

export const voiceKeyProviders: readonly string[] = [...keyProviderLabels.keys()];

/** The services that tidy text. */
export const cleanupKeyLabels: ReadonlyMap<string, string> = new Map([
  ['openai', 'OpenAI'],
  ['anthropic', 'Anthropic'],
  ['gemini', 'Google Gemini'],
  ['groq', 'Groq'],
  ['compat', 'OpenAI-compatible'],
]);

export type EngineKind = 'local' | 'cloud' | 'key';

export function engineKind(engine: string): EngineKind {
  return engine === 'local' || engine === 'cloud' ? engine : 'key';
}

/** What follows "key:"; null for any other engine. */
export function keyProviderOf(engine: string): string | null {
  return engine.startsWith('key:') ? engine.slice('key:'.length) : null;
}

export function engineLabel(engine: string): string {
  if (engine === 'local') return 'On this device';
  if (engine === 'cloud') return 'Devev Idari';
  const provider = keyProviderOf(engine) ?? engine;
  return `${keyProviderLabels.get(provider) ?? provider} key`;
}

/** The device's speech model, once its download has begun. */
export function speechModel(): VoiceModel | undefined {
  return voiceModels.value[voiceDevice.value?.modelId ?? defaultSpeechModel];
}

/** How much of a model is downloaded, as "42%". */
export function downloadedShare({ bytes, total }: VoiceModel): string {
  return `${Math.round((bytes / total) * 100)}%`;
}

/** How far the download is; before that, how large it will be. */
export function modelStatusText(id: string, size: number | null): string {
  const model = voiceModels.value[id];
  if (model?.state === 'ready') return 'Downloaded';
  if (model?.state === 'downloading' && model.total > 0) return `Downloading… ${downloadedShare(model)}`;
  if (model?.state === 'verifying') return 'Checking the download…';
  if (model?.state === 'corrupt') return 'The download was damaged; trying again';
  return size ? `Parakeet, ${formatBytes(size)}` : 'Parakeet, about 670 MB';
}

/** Progress arrives in `voiceModels`. */
export function downloadModel(id: string): void {
  voiceControl({ t: 'models-download', id });
}
