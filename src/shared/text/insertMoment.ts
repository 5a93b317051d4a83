import { opensFrontmatter } from './frontmatterBounds';
import { endsYamlDocument, lineBreakIn, quoteYamlText } from './frontmatterText';

const key = 'moments:';

/** A flow map, in which a brace between quotes closes nothing. A quote opens only where a value begins. */
const flowMap = /\{(?:(?<=[{:,]\s*)(?:"(?:[^"\\]|\\.)*"|'(?:[^']|'')*')|[^}])*\}/g;

const indentOf = (line: string) => /^\s*/.exec(line)?.[0] ?? '';

/** Null when the value holds anything but maps, which would be lost. */
function flowItems(value: string): readonly string[] | null {
  const others = value.replace(flowMap, '').replace(/\s#.*/g, '');
  if (!/^[\s[\],]*$|^\s*(?:null|~|""|'')\s*$/.test(others)) return null;
  return (value.match(flowMap) ?? []).map((map) => `  - ${map.replaceAll('\n', ' ')}`);
}

/** The lines of a block list with the same moments as the value: what follows the key, and the lines under it. */
function asBlockList(rest: string, below: readonly string[]): readonly string[] | null {
  const first = below.find((line) => !/^\s*(?:#|$)/.test(line));
  if (!/^\s*(?:#|$)/.test(rest) || /^\s*[[{]/.test(first ?? ''))
    return flowItems([rest, ...below.map((line) => line.trim())].join('\n'));
  if (first === undefined || /^\s*-/.test(first)) return below;
  // One moment alone, as a block map
  return below.map((line) => (line === first ? `${indentOf(line)}- ${line.trimStart()}` : `  ${line}`));
}

/**
 * Adds a moment to a meeting's `moments`, which come out as a block list. The note stays as it is where its properties
 * never close, or `moments` holds something else.
 */
export function insertMoment(
  text: string,
  moment: { readonly t: number; readonly d: number; readonly title: string },
): string {
  const item = `- {t: ${Math.round(moment.t)}, d: ${Math.round(moment.d)}, title: ${quoteYamlText(moment.title)}}`;
  const lineBreak = lineBreakIn(text);
  const lines = text.split(/\r?\n/);
  if (!opensFrontmatter(lines[0] ?? ''))
    return text.replace(/^\uFEFF?/, (mark) => mark + ['---', key, `  ${item}`, '---', ''].join(lineBreak));
  const close = lines.findIndex((line, index) => index > 0 && endsYamlDocument(line));
  if (close < 0) return text;

  const at = lines.slice(0, close).findIndex((line) => line.startsWith(key));
  if (at < 0) return lines.toSpliced(close, 0, key, `  ${item}`).join(lineBreak);
  const following = lines.slice(at + 1, close);
  const nextKey = following.findIndex((line) => /^[^\s#\]-]/.test(line));
  const value = following.slice(0, nextKey < 0 ? undefined : nextKey);
  const below = value.slice(0, value.findLastIndex((line) => !/^\s*(?:#|$)/.test(line)) + 1);
  const rest = lines[at]?.slice(key.length) ?? '';
  const items = asBlockList(rest, below);
  if (!items) return text;
  const indent = indentOf(items.find((line) => /^\s*-/.test(line)) ?? '  ');
  const keyLine = /^\s+#/.test(rest) ? key + rest : key;
  return lines.toSpliced(at, 1 + below.length, keyLine, ...items, indent + item).join(lineBreak);
}
