const lineMarker = /^\s*(?:#{1,6}\s|[-*+]\s|>|\d+[.)]\s)?/;

/** The first line that says something, without its mark of a heading, list or quote. "" when there is none. */
export function firstPlainLine(text: string): string {
  for (const line of text.split('\n')) {
    const plain = line.replace(lineMarker, '').trim();
    if (plain) return plain;
  }
  return '';
}
