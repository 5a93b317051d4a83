/** Arabic, Persian and full-width digits, the marks between them, and marks of direction. */
const otherSigns = /[٠-٩۰-۹０-９٫٬\u061c\u200e\u200f]/g;

function plainSign(sign: string): string {
  if (sign === '٫') return '.';
  if (sign === '٬') return "'";
  return /[\u061c\u200e\u200f]/.test(sign) ? '' : String(sign.charCodeAt(0) & 15);
}

/** A number with the digits and marks that computers read, whatever keyboard it was typed with. */
export function withPlainDigits(text: string): string {
  return text.replace(otherSigns, plainSign);
}
