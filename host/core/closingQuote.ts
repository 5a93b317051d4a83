/** Where a quoted field of a CSV text ends; quotes inside it are doubled. -1 for one that is never closed. */
export function closingQuote(text: string, opening: number): number {
  let at = text.indexOf('"', opening + 1);
  while (at >= 0 && text[at + 1] === '"') at = text.indexOf('"', at + 2);
  return at;
}
