import type { CompletionContext as CompletionRequest, CompletionResult } from '@codemirror/autocomplete';
import type { EditorState } from '@codemirror/state';
import type { PropertySchema, PropertyType } from '../../bridge/records/schema';
import { todayIso } from '../../shared/dates/days';
import { yamlScalar } from '../../shared/text/yamlScalar';
import { vaultSchema } from '../../state/vault/vaultSchema';
import type { CompletionContext } from './completionExtension';
import type { LineRange } from './frontmatterRange';
import { completionResult, rankCompletions } from './rankCompletions';
import { tagPrefixes } from './tagCompletion';

/** What no key of a property begins with, since it means something else in YAML. */
const yamlIndicatorChars: ReadonlySet<string> = new Set('-?:,[]{}#&*!|>\'"%@` ');

/** Names and values of properties. `lines` are those of the note's properties. */
export function completeFrontmatter(
  { state, pos }: CompletionRequest,
  context: CompletionContext,
  lines: LineRange,
): CompletionResult | null {
  const line = state.doc.lineAt(pos);
  const text = textOfLine(state, line.number);
  const column = pos - line.from;
  const valueAt = (key: string, from: number, to: number, pad: string) =>
    column < from || column > to
      ? null
      : propertyValueCompletions(context, vaultSchema(), {
          key,
          from: line.from + from,
          to: line.from + to,
          query: text.slice(from, column),
          pad,
        });

  const bullet = /^[ \t]*-[ \t]*/.exec(text)?.[0];
  if (bullet !== undefined) {
    const key = keyOfList(state, line.number, lines);
    return key === null ? null : valueAt(key, bullet.length, text.length, bullet.endsWith('-') ? ' ' : '');
  }
  if (/^[ \t]/.test(text)) return null;

  const found = parseFrontmatterKey(text);
  if (!found || column < found.after) {
    const typed = text.slice(0, column);
    if (typed.includes(':') || yamlIndicatorChars.has(typed.charAt(0))) return null;
    const { properties } = vaultSchema();
    const used = keysOfOtherLines(state, line.number, lines);
    const keys = context
      .schemaKeys()
      .filter((key) => !used.has(key))
      .map((key) => ({ label: key, detail: properties[key]?.type }));
    const to = line.from + (found ? found.after - 1 : text.length);
    return completionResult(line.from, to, rankCompletions(typed, keys), found ? undefined : (key) => `${key}: `);
  }

  const blanks = /^[ \t]*/.exec(text.slice(found.after))?.[0].length ?? 0;
  const from = found.after + blanks;
  // The blank before a comment may be the one before the value.
  const comment = text.slice(found.after).search(/[ \t]#/);
  const to = comment < 0 ? text.length : found.after + comment;
  return valueAt(found.key, from, to, found.after === text.length ? ' ' : '');
}

function textOfLine(state: EditorState, number: number): string {
  return state.doc.line(number).text.replace(/\r$/, '');
}

function keysOfOtherLines(state: EditorState, number: number, { first, last }: LineRange): ReadonlySet<string> {
  const keys = new Set<string>();
  for (let other = first; other <= last; other += 1) {
    const found = other === number ? null : parseFrontmatterKey(textOfLine(state, other));
    if (found) keys.add(found.key);
  }
  return keys;
}

/** The property whose list an item stands in. Null within a record, whose keys are nobody's properties. */
function keyOfList(state: EditorState, number: number, { first }: LineRange): string | null {
  for (let above = number - 1; above >= first; above -= 1) {
    const text = textOfLine(state, above);
    const isIndented = /^[ \t]/.test(text);
    const found = parseFrontmatterKey(text.trimStart());
    if (isIndented && found) return null;
    // Items may stand right under their key, without an indent.
    if (!isIndented && !/^-(?:[ \t]|$)/.test(text)) return found?.key ?? null;
  }
  return null;
}

/** The key that begins a line, and the place behind its colon. */
function parseFrontmatterKey(line: string): { readonly key: string; readonly after: number } | null {
  const colon = line.search(/:(?:[ \t]|$)/);
  const key = line.slice(0, Math.max(0, colon)).replace(/[ \t]+$/, '');
  if (key === '' || yamlIndicatorChars.has(key.charAt(0)) || key.includes('#')) return null;
  return { key, after: colon + 1 };
}

/** The value that somebody is typing behind a key. */
interface TypedValue {
  readonly key: string;
  readonly from: number;
  readonly to: number;
  readonly query: string;
  /** What has to stand between the value and what is before it. */
  readonly pad: string;
}

/** Values that a property has by its declaration, or that its type suggests. */
function propertyValueCompletions(
  context: CompletionContext,
  { properties }: PropertySchema,
  { key, from, to, query, pad }: TypedValue,
): CompletionResult | null {
  const type = Object.hasOwn(properties, key) ? properties[key]?.type : undefined;
  const values = new Map(context.schemaValues(key).map((value) => [value, yamlScalar(value)]));
  for (const value of suggestedValues[type ?? 'text']?.(context) ?? [])
    if (!values.has(value)) values.set(value, value);
  const items = [...values.keys()].filter(Boolean).map((label) => ({ label }));
  return completionResult(from, to, rankCompletions(query, items), (label) => `${pad}${values.get(label) ?? label}`);
}

const suggestedValues: Readonly<Partial<Record<PropertyType, (context: CompletionContext) => readonly string[]>>> = {
  checkbox: () => ['true', 'false'],
  date: () => [todayIso()],
  datetime: () => [`${todayIso()}T${new Date().toTimeString().slice(0, 5)}`],
  tags: ({ allTags }) => tagPrefixes(allTags()),
};
