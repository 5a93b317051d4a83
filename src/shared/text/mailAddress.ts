/** Exactly one at sign, a dot inside the part after it, and no white space. */
export function isMailAddress(text: string): boolean {
  const domain = /^[^\s@]+@([^\s@]+)$/.exec(text)?.[1];
  return domain?.slice(1, -1).includes('.') ?? false;
}

/** The addresses of a free text, in lower case and each once, and the pieces that are none. */
export function parseEmailList(text: string): { readonly valid: string[]; readonly invalid: string[] } {
  const pieces = text.toLowerCase().match(/[^\s,;]+/g) ?? [];
  return {
    valid: [...new Set(pieces.filter(isMailAddress))],
    invalid: pieces.filter((piece) => !isMailAddress(piece)),
  };
}
