import type { Completion, CompletionResult } from '@codemirror/autocomplete';
import type { EditorState } from '@codemirror/state';
import { type FuzzyText, fuzzyBest, fuzzyScore, fuzzyText, type MatchedRange } from '../../shared/text/fuzzyScore';

/** More than anybody reads. */
const maxCompletionOptions = 60;

/** Something to offer. */
export interface CompletionItem {
  /** Shown, and inserted unless the result says otherwise. */
  readonly label: string;
  /** A hint beside it. */
  readonly detail?: string;
}

export interface RankedCompletion extends CompletionItem {
  readonly score: number;
  /** What matched of the label. */
  readonly marks: readonly MatchedRange[];
}

/** Lists that are offered again at the next letter are made ready once. */
const preparedTexts = new WeakMap<readonly unknown[], readonly FuzzyText[]>();

function prepare(items: readonly CompletionItem[], haystacks?: readonly string[]): readonly FuzzyText[] {
  const list = haystacks ?? items;
  let texts = preparedTexts.get(list);
  if (!texts) {
    texts = items.map(({ label }, index) => fuzzyText(haystacks?.[index] ?? label, label.length));
    preparedTexts.set(list, texts);
  }
  return texts;
}

/**
 * The items that answer to what was typed, best first, as many as are shown. With nothing typed they keep their order.
 * `haystacks` are searched in place of the labels, and then no letter of a label counts as matched.
 */
export function rankCompletions(
  query: string,
  items: readonly CompletionItem[],
  haystacks?: readonly string[],
): readonly RankedCompletion[] {
  if (query === '') return items.slice(0, maxCompletionOptions).map((item) => ({ ...item, score: 0, marks: [] }));
  return fuzzyBest(query, prepare(items, haystacks), maxCompletionOptions).flatMap((index) => {
    const item = items[index];
    const match = item && fuzzyScore(query, haystacks?.[index] ?? item.label);
    return match ? [{ ...item, score: match.score, marks: haystacks ? [] : match.ranges }] : [];
  });
}

/** What the editor shows for a range. It neither sorts nor filters, and asks again at the next letter. */
export function completionResult(
  from: number,
  to: number,
  ranked: readonly RankedCompletion[],
  makeApply?: (label: string) => Completion['apply'],
): CompletionResult | null {
  if (ranked.length === 0) return null;
  const marks = new Map<Completion, readonly MatchedRange[]>();
  const options = ranked.slice(0, maxCompletionOptions).map((item) => {
    const option: Completion = { label: item.label, detail: item.detail, apply: makeApply?.(item.label) };
    marks.set(option, item.marks);
    return option;
  });
  return { from, to, options, filter: false, getMatch: (option) => marks.get(option)?.flat() ?? [] };
}

/** Whether anything is written on the line before a position. */
export function hasTextBefore({ doc }: EditorState, position: number): boolean {
  const line = doc.lineAt(position);
  return /[^\s\uFEFF]/.test(line.text.slice(0, position - line.from));
}

/** What is only offered: the word that was typed is one already. See `enterIsForText`. */
const suggestions = new WeakSet<Completion>();

export const isSuggestion = (option: Completion): boolean => suggestions.has(option);

/** Marks a result as one that nobody has asked for. */
export function onlySuggest(result: CompletionResult | null): CompletionResult | null {
  for (const option of result?.options ?? []) suggestions.add(option);
  return result;
}

/** Where the word ends that the position stands in; `character` is a pattern for one character of it. */
export function tokenEndAt(state: EditorState, position: number, character: RegExp): number {
  const line = state.doc.lineAt(position);
  let end = position;
  for (const next of line.text.slice(position - line.from)) {
    if (!character.test(next)) break;
    end += next.length;
  }
  return end;
}
