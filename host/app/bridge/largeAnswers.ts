interface LargeAnswer {
  readonly number: number;
  readonly text: string;
}

/** As many as the server remembers. */
const keptAnswers = 4;
const answers = new Map<string, LargeAnswer>();

/** Names a call. The same files, but for the first, may be asked for with one more or less. */
function keyOf(method: string, argsJson: string): string {
  return `${method} ${argsJson.slice(0, 100)}`;
}

/** The number of the large answer that this call had the last time; 0 without one. */
export function knownAnswer(method: string, argsJson: string): number {
  return answers.get(keyOf(method, argsJson))?.number ?? 0;
}

/** The answer to a call. Of a large one the server sends only what is different from the known one. */
export function wholeAnswer(method: string, argsJson: string, request: XMLHttpRequest): string {
  const [number, start, end] = request.getResponseHeader('Large-Answer')?.split(' ').map(Number) ?? [];
  if (!number) return request.responseText;
  const key = keyOf(method, argsJson);
  const known = answers.get(key)?.text ?? '';
  const text = known.slice(0, start) + request.responseText + known.slice(known.length - (end ?? 0));
  answers.delete(key);
  answers.set(key, { number, text });
  for (const oldest of answers.keys()) if (answers.size > keptAnswers) answers.delete(oldest);
  return text;
}
