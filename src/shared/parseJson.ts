import { isPlainObject } from './recordRules';
import { withFallback } from './withFallback';

/** The value of a JSON text; null for a text that is none. */
export function parseJson(text: string): unknown {
  return withFallback<unknown>(() => JSON.parse(text), null);
}

/** The object of a JSON text; null for any other text. */
export function parseJsonObject(text: string): Readonly<Record<string, unknown>> | null {
  const value = parseJson(text);
  return isPlainObject(value) ? value : null;
}
