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

/** For the toasts of commands. */
export function voiceErrorText(error: unknown): string {
  const wordings = {
    engine_unavailable: "Voice isn't running.",
    model_missing: "The speech model isn't downloaded yet.",
  };
  return failureText(error, wordings, "Voice couldn't do that.");
}

/** For the sheet with the answer to a question. */
export function askErrorText(error: unknown): string {
  const wordings = { engine_unavailable: 'Ask needs a summary engine: set one in Settings › Voice › Clean up.' };
  return failureText(error, wordings, 'Ask failed.');
}
