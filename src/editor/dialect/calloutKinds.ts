const wordsByKind = {
  note: ['note'],
  abstract: ['abstract', 'summary', 'tldr'],
  info: ['info'],
  todo: ['todo'],
  tip: ['tip', 'hint', 'important'],
  success: ['success', 'check', 'done'],
  question: ['question', 'help', 'faq'],
  warning: ['warning', 'caution', 'attention'],
  failure: ['failure', 'fail', 'missing'],
  danger: ['danger', 'error'],
  bug: ['bug'],
  example: ['example'],
  quote: ['quote', 'cite'],
};

/** The kinds that have a colour and a glyph of their own, in the order in which menus show them. */
export const knownCalloutKinds: readonly string[] = Object.keys(wordsByKind);

/** Word in a callout header, in lower case → kind. */
export const calloutKinds: ReadonlyMap<string, string> = new Map(
  Object.entries(wordsByKind).flatMap(([kind, words]) => words.map((word) => [word, kind] as const)),
);

/** The head of a callout's first line: "> [!tip]-". Its groups are the word and the fold sign. */
export const calloutHeaderPattern = /^\s*>\s*\[!([A-Za-z0-9_-]+)\]([+-]?)/;
