const indicators = '-?:,[]{}#&*!|>\'"%@`';

/** Words and numbers that YAML would not read as a text. */
const otherValues =
  /^(?:true|false|yes|no|on|off|null|~|[-+]?(?:[\d.]+(?:e[-+]?\d+)?|\.inf|\.nan)|0x[\da-f]+|0o[0-7]+)$/i;

/** A text as the value of a property: as it is where YAML reads it back as the same text, else in double quotes. */
export function yamlScalar(text: string): string {
  const isPlain =
    text !== '' &&
    text.trim() === text &&
    !indicators.includes(text.charAt(0)) &&
    !/[:#\r\n]/.test(text) &&
    !otherValues.test(text);
  return isPlain ? text : JSON.stringify(text);
}
