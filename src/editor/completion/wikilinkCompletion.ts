import {
  type Completion,
  type CompletionContext as CompletionRequest,
  type CompletionResult,
  pickedCompletion,
} from '@codemirror/autocomplete';
import type { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { noteMeta } from '../../bridge/indexLookups';
import { memoize } from '../../shared/memoize';
import { cacheUntilChange } from '../../state/vault/cacheUntilChange';
import { linkTextTo, unlinkable } from '../../state/vault/linkTargets';
import type { CompletionContext } from './completionExtension';
import { showAsFiles } from './fileOptions';
import { type CompletionItem, completionResult, rankCompletions, tokenEndAt } from './rankCompletions';

const metaOf = cacheUntilChange(noteMeta);

/** Files after "[[", and after "#" the headings or blocks of one of them. */
export function completeWikilink(request: CompletionRequest, context: CompletionContext): CompletionResult | null {
  const query = request.matchBefore(/\[\[[^[\]]*$/)?.text.slice(2);
  if (query === undefined || query.includes('|')) return null;
  const hash = query.indexOf('#');
  if (hash < 0) return completeFile(request, query, context);
  const target = query.slice(0, hash);
  const path = target === '' ? context.path : context.resolve(target);
  return path === null ? null : completePlace(request, query.slice(hash + 1), path);
}

function completeFile(
  { state, pos }: CompletionRequest,
  query: string,
  { path: from, allPaths }: CompletionContext,
): CompletionResult | null {
  const linkTo = (label: string) => linkTextTo(allPaths().includes(label) ? label : `${label}.md`, from, label);
  const ranked = rankCompletions(query, fileItems(allPaths())).filter(
    ({ label }) => !unlinkable.test(label) || linkTo(label) !== null,
  );
  const apply = (label: string) => applyWikilinkCompletion(linkTo(label) ?? label);
  const to = partEndAt(state, pos, /[^[\]|#\\\r]/);
  const result = completionResult(pos - query.length, to, ranked, apply);
  return result && showAsFiles(result, ranked);
}

const fileItems = memoize((paths: readonly string[]): readonly CompletionItem[] => {
  const others = new Set(paths.filter((path) => !path.endsWith('.md')));
  return paths.map((path) => ({ label: fileLabel(path, others) }));
}, new WeakMap());

/** Notes go without their ".md", unless the rest may be the path of another file, or is none that a link can hold. */
function fileLabel(path: string, others: ReadonlySet<string>): string {
  if (!path.endsWith('.md')) return path;
  const label = path.slice(0, -3);
  return label.endsWith('.md') || others.has(label) || unlinkable.test(label) ? path : label;
}

/** Headings, or after "^" the ids of blocks. */
function completePlace({ state, pos }: CompletionRequest, query: string, path: string): CompletionResult | null {
  const meta = metaOf(path);
  if (!meta) return null;
  const to = partEndAt(state, pos, /[^[\]|\\\r]/);
  if (query.startsWith('^')) {
    const blocks = meta.blocks.filter(({ id }) => id).map(({ id }) => ({ label: id }));
    const id = query.slice(1);
    return completionResult(pos - id.length, to, rankCompletions(id, blocks), applyWikilinkCompletion);
  }
  const headings = meta.headings.map(({ text, level }) => ({ label: text, detail: `H${level}` }));
  return completionResult(pos - query.length, to, rankCompletions(query, headings), (text) =>
    applyWikilinkCompletion(headingInLink(text)),
  );
}

/** A heading is found by its letters and digits, so what would end the link can go. */
function headingInLink(text: string): string {
  return text
    .replace(/^\^+|[[\]|]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

/** What may follow a part of a link up to its end. In a table the bar is written "\|". */
const restOfLink = /^(?:\\?\||#)[^[\]]*\]\]/;

/**
 * Where the part of the link ends that the caret stands in. In a link that isn't closed yet that is the caret: what
 * follows is the rest of the sentence.
 */
function partEndAt(state: EditorState, position: number, character: RegExp): number {
  const end = tokenEndAt(state, position, character);
  const after = textAfter(state, end);
  return after.startsWith(']]') || restOfLink.test(after) ? end : position;
}

function textAfter(state: EditorState, position: number): string {
  const line = state.doc.lineAt(position);
  return line.text.slice(position - line.from);
}

/** Inserts a part of a link and closes the link, unless it is closed or goes on. The caret goes behind what is done. */
function applyWikilinkCompletion(text: string) {
  return (view: EditorView, option: Completion, from: number, to: number): void => {
    const after = textAfter(view.state, to);
    const goesOn = restOfLink.test(after);
    const closed = after.startsWith(']]') ? 2 : after.startsWith(']') ? 1 : 0;
    const missing = goesOn ? '' : ']]'.slice(closed);
    view.dispatch({
      changes: { from, to, insert: text + missing },
      selection: { anchor: from + text.length + (goesOn ? 0 : 2) },
      scrollIntoView: true,
      userEvent: 'input.complete',
      annotations: pickedCompletion.of(option),
    });
  };
}
