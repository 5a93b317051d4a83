import type { VoiceFailure } from '../../bridge/records/voice';
import { isPlainObject, isText } from '../../shared/recordRules';

/** What a voice request failed with. A failure of the bridge has neither field. */
export function voiceFailureOf(error: unknown): Partial<VoiceFailure> {
  const { code, detail } = isPlainObject(error) ? error : {};
  return { ...(isText(code) && code !== '' && { code }), ...(isText(detail) && detail !== '' && { detail }) };
}

/** The wording for the failure's code, else the engine's own words, else `fallback`. */
function failureText(error: unknown, wordings: Readonly<Record<string, string>>, fallback: string): string {
  const { code, detail } = voiceFailureOf(error);
  const wording = code !== undefined && Object.hasOwn(wordings, code) ? wordings[code] : undefined;
  return wording ?? detail ?? code ?? fallback;
}

/** What the toasts of voice commands say of a failure. */
export function voiceErrorText(error: unknown): string {
  const wordings = {
    engine_unavailable: "Voice isn't running.",
    model_missing: "The speech model isn't downloaded yet.",
  };
  return failureText(error, wordings, "Voice couldn't do that.");
}

/** What the sheet with the answer to a question says of a failure. */
export function askErrorText(error: unknown): string {
  const wordings = { engine_unavailable: 'Ask needs a summary engine: set one in Settings › Voice › Clean up.' };
  return failureText(error, wordings, 'Ask failed.');
}

/** What the error line of the setup says of a failure, and the line beside a key that was tested. */
export function setupErrorText(error: unknown): string {
  const wordings = new Map([
    ['key_refused', 'The provider refused this key.'],
    ['offline', "You're offline."],
    ['engine_unavailable', 'Voice is still starting. Try again in a moment.'],
  ]);
  const { code } = voiceFailureOf(error);
  if (code !== undefined) return wordings.get(code) ?? `Something went wrong (${code}).`;
  return error instanceof Error ? error.message : 'Something went wrong.';
}

/** What the line above the dictation history says of a failure. */
export function historyErrorText(error: unknown): string {
  const { code } = voiceFailureOf(error);
  if (code === 'engine_unavailable') return 'Voice is starting. Try again in a moment.';
  return code === undefined ? "Couldn't read history." : `Couldn't read history (${code}).`;
}
