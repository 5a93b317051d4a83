const indicators = '-?:,[]{}#&*!|>\'"%@`';

const otherWords = /^(?:true|false|yes|no|on|off|y|n|null|~|=|<<)$/i;
/** Numbers in all their notations, and times of day, which old readers take for numbers to the base of sixty. */
const likeNumber = /^[-+]?(?:[\d.][\d_.,:]*(?:e[-+]?\d+)?|0[xob][\da-f_]+|\.(?:inf|nan))$/i;

/** Whether some reader of YAML takes a bare text for something else. */
export const readsAsOtherValue = (text: string): boolean => otherWords.test(text) || likeNumber.test(text);

/** A text as the value of a property: as it is where YAML reads it back as the same text, else in double quotes. */
export function yamlScalar(text: string): string {
  const isPlain =
    text !== '' &&
    text.trim() === text &&
    !indicators.includes(text.charAt(0)) &&
    !/[:#\r\n]/.test(text) &&
    !readsAsOtherValue(text);
  return isPlain ? text : JSON.stringify(text);
}
