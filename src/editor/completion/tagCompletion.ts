import type { CompletionContext as CompletionRequest, CompletionResult } from '@codemirror/autocomplete';
import { memoize } from '../../shared/memoize';
import type { CompletionContext } from './completionExtension';
import { completionResult, hasTextBefore, onlySuggest, rankCompletions, tokenEndAt } from './rankCompletions';

/** Names of tags after "#". */
export function completeTag(request: CompletionRequest, context: CompletionContext): CompletionResult | null {
  const typed = request.matchBefore(/(?:^|[ \t\uFEFF])#[\p{L}\p{N}\p{M}_/-]*$/u);
  if (!typed) return null;
  const query = typed.text.slice(typed.text.indexOf('#') + 1);
  const from = request.pos - query.length;
  // A "#" that begins a line is the start of a heading, most of the time.
  if (query === '' && !request.explicit && !hasTextBefore(request.state, from - 1)) return null;
  if (query !== '' && !/^[\p{L}_]/u.test(query)) return null;
  const to = tokenEndAt(request.state, request.pos, /[\p{L}\p{N}\p{M}_/-]/u);
  const typedTag = request.state.sliceDoc(from, to);
  const others = rankCompletions(query, tagItems(context.allTags())).filter(({ label }) => label !== typedTag);
  return onlySuggest(completionResult(from, to, others));
}

const tagItems = memoize((tags: readonly string[]) => tagPrefixes(tags).map((label) => ({ label })), new WeakMap());

/** The tags with the groups they stand in, each once: "a/b" gives "a" and "a/b". */
export function tagPrefixes(tags: readonly string[]): readonly string[] {
  const prefixes = new Set<string>();
  for (const tag of tags) {
    for (let slash = tag.indexOf('/'); slash >= 0; slash = tag.indexOf('/', slash + 1))
      prefixes.add(tag.slice(0, slash));
    prefixes.add(tag);
  }
  return [...prefixes];
}
