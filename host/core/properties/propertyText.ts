/** Where a value stands: in a flow sequence like `[a, b]` more characters have a meaning. */
export type Place = 'line' | 'list';

/** Words that some reader of YAML takes for something else than a text. */
const otherWords = /^(?:true|false|yes|no|on|off|y|n|null|~|=|<<)$/i;
/** Numbers in all their notations, and times of day, which old readers take for numbers to the base of sixty. */
const likeNumber = /^[-+]?(?:[\d.][\d_.,:]*(?:e[-+]?\d+)?|0[xob][\da-f_]+|\.(?:inf|nan))$/i;
const dayOrTime = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}(?::\d{2})?)?$/;

/**
 * A text as YAML that reads back as the same text, here and in other programs: as it is where that is safe, else in
 * double quotes. Always on one line.
 */
export function yamlText(text: string, place: Place = 'line'): string {
  return isPlain(text, place) ? text : JSON.stringify(text);
}

/** A text as YAML, in the quotes that the text before had. */
export function requoted(text: string, old: string | undefined, place: Place = 'line'): string {
  if (old === 'QUOTE_SINGLE' && /^[^\p{Cc}\p{Cs}\u2028\u2029]*$/u.test(text)) return `'${text.replaceAll("'", "''")}'`;
  return old === 'QUOTE_DOUBLE' ? JSON.stringify(text) : yamlText(text, place);
}

function isPlain(text: string, place: Place): boolean {
  if (dayOrTime.test(text)) return true;
  if (otherWords.test(text) || likeNumber.test(text)) return false;
  // Neither YAML indicators at the start, nor blanks around, nor what begins a comment or looks like another key.
  if (
    !/^[^\s\-?:,[\]{}#&*!|>'"%@`](?:.*\S)?$/u.test(text) ||
    /:(?:\s|$)|\s#|[\p{Cc}\p{Cs}\uFEFF\u2028\u2029]/u.test(text)
  )
    return false;
  return place === 'line' || !/[,[\]{}]/.test(text);
}
