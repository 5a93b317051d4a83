const snippetLength = 160;
const quoteStart = /^(?:.*(?:wrote|schrieb.*):\n+)?>/m;

/** Where the quoted end of a plain text begins. A quote that is answered below it is no end. */
export function quoteOffset(text: string): number | undefined {
  const lines = text.trimEnd().split('\n');
  const lastOwn = lines.findLastIndex((line) => line.trim() !== '' && !line.startsWith('>'));
  if (lastOwn === lines.length - 1) return undefined;
  const from = lines.slice(0, Math.max(0, lastOwn)).join('\n').length;
  return from + text.slice(from).search(quoteStart);
}

/** The first words, without the quoted end. */
export function snippetOf(text: string): string {
  const words = text.slice(0, quoteOffset(text) || undefined).slice(0, snippetLength * 4);
  return [...words.replace(/\s+/g, ' ').trim()].slice(0, snippetLength).join('');
}

export function quotedLines(text: string): string {
  return text.replace(/^/gm, '> ');
}
