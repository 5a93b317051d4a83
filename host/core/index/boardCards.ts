/** What a board's card shows: the path of a file, a text of its own, or the path of a group's picture. */
export interface CardValue {
  readonly part: 'file' | 'text' | 'background';
  readonly value: string;
}

/** The files and texts on a board's cards, from its JSON. */
export function cardValues(json: string): CardValue[] {
  return Array.from(valuesWithPlaces(json));
}

/** The board with other values on its cards. Every character beside them stays. */
export function withCardValues(json: string, changed: (card: CardValue) => string): string {
  let result = '';
  let done = 0;
  for (const { from, to, ...card } of valuesWithPlaces(json)) {
    const value = changed(card);
    if (value === card.value) continue;
    result += json.slice(done, from) + JSON.stringify(value);
    done = to;
  }
  return result + json.slice(done);
}

/** Looks for the keys by their quotes, which stand in no text without a backslash. */
function* valuesWithPlaces(json: string): Generator<CardValue & { readonly from: number; readonly to: number }> {
  const label = /"(file|text|background)"\s*:\s*(?=")/g;
  for (let match = label.exec(json); match; match = label.exec(json)) {
    const from = label.lastIndex;
    const to = quoteEnd(json, from);
    const value = unquoted(json.slice(from, to));
    if (value !== null) yield { part: match[1] as CardValue['part'], value, from, to };
    label.lastIndex = to;
  }
}

function quoteEnd(json: string, from: number): number {
  let end = from + 1;
  while (end < json.length && json[end] !== '"') end += json[end] === '\\' ? 2 : 1;
  return end + 1;
}

function unquoted(source: string): string | null {
  try {
    return String(JSON.parse(source));
  } catch {
    return null;
  }
}
