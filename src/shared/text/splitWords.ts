const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' });

/** The words, signs and blanks of a text in any language. */
export function splitWords(text: string): string[] {
  // In one go V8 takes seconds for a line of 100 kB (Node.js 20), and minutes for a picture that stands in it as text.
  const runs = text.match(/[^\S\n]+|\n|[-+/]|[^\s\-+/]+/g) ?? [];
  return runs.flatMap((run) =>
    /^\w+$|^[\s\-+/]/.test(run) ? run : Array.from(segmenter.segment(run), ({ segment }) => segment),
  );
}
