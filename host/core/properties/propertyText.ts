import { readsAsOtherValue } from '../../../src/shared/text/yamlScalar';

/** Where a value stands: in a flow sequence like `[a, b]` more characters have a meaning. */
export type YamlContext = 'line' | 'list';

const dayOrTime = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}(?::\d{2})?)?$/;

/**
 * A text as YAML that reads back as the same text, here and in other programs: as it is where that is safe, else in
 * double quotes. Always on one line.
 */
export function yamlText(text: string, place: YamlContext = 'line'): string {
  return isPlain(text, place) ? text : JSON.stringify(text);
}

/** A text as YAML, in the quotes that the text before had. */
export function requoted(text: string, old: string | undefined, place: YamlContext = 'line'): string {
  if (old === 'QUOTE_SINGLE' && /^[^\p{Cc}\p{Cs}\u2028\u2029]*$/u.test(text)) return `'${text.replaceAll("'", "''")}'`;
  return old === 'QUOTE_DOUBLE' ? JSON.stringify(text) : yamlText(text, place);
}

function isPlain(text: string, place: YamlContext): boolean {
  if (dayOrTime.test(text)) return true;
  if (readsAsOtherValue(text)) return false;
  // Neither YAML indicators at the start, nor blanks around, nor what begins a comment or looks like another key.
  if (
    !/^[^\s\-?:,[\]{}#&*!|>'"%@`](?:.*\S)?$/u.test(text) ||
    /:(?:\s|$)|\s#|[\p{Cc}\p{Cs}\uFEFF\u2028\u2029]/u.test(text)
  )
    return false;
  return place === 'line' || !/[,[\]{}]/.test(text);
}
