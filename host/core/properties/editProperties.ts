import { isCollection, isMap, isScalar, isSeq, type Pair, type ParsedNode, visit, type YAMLSeq } from 'yaml';
import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { lineEnd, lineStart } from '../../../src/shared/text/lineBounds';
import { requoted, yamlText } from './propertyText';
import { isText } from './propertyValues';
import { type Property, parseYaml, readProperties } from './readProperties';

export type NewValue = string | number | boolean | readonly string[];

/** Why a block can't be edited key by key. Completes a sentence that people read. */
export class UneditableBlock extends Error {}

/**
 * A note with one property set, or taken away by null. Only the characters of its value change: comments, order,
 * quotes, line ends and all other lines stay. Throws `UneditableBlock` where that can't be promised.
 */
export function withProperty(text: string, key: string, value: NewValue | null): string {
  const block = findFrontmatter(text);
  if (!block) return value === null ? text : withNewBlock(text, newLine(key, value));
  if (!block.closed) throw new UneditableBlock('it has no closing "---"');
  const yaml = editYaml(block.yaml, key, value, lineBreakBefore(text, block.to));
  if (!onlyDiffersIn(key, value, block.yaml, yaml))
    throw new UneditableBlock(`${key} can't be told apart from the rest`);
  if (looseAliases(yaml) > looseAliases(block.yaml)) throw new UneditableBlock(`another property refers to ${key}`);
  const body = text.slice(block.end);
  // The block came with its first key and goes with its last, unless the note's own text would then read as one.
  if (yaml === '' && block.yaml !== '' && !findFrontmatter(body)) return text.slice(0, text.indexOf('-')) + body;
  return text.slice(0, block.from) + yaml + text.slice(block.to);
}

function withNewBlock(text: string, line: string): string {
  const start = text.startsWith('\uFEFF') ? 1 : 0;
  const lineBreak = lineBreakBefore(text, text.indexOf('\n') + 1);
  return text.slice(0, start) + ['---', line, '---', ''].join(lineBreak) + text.slice(start);
}

function newLine(key: string, value: NewValue): string {
  return `${yamlText(key)}: ${valueSource(value)}`;
}

/** The kind of line break that ends at a place: a file may hold both. */
function lineBreakBefore(text: string, end: number): string {
  return text.slice(0, end).endsWith('\r\n') ? '\r\n' : '\n';
}

function editYaml(yaml: string, key: string, value: NewValue | null, lineBreak: string): string {
  const contents = parseYaml(yaml, true)?.contents;
  if (contents === undefined) throw new UneditableBlock('it is not valid YAML');
  if (contents !== null && (!isMap(contents) || contents.flow)) {
    throw new UneditableBlock('it does not consist of lines like "key: value"');
  }
  const found = contents?.items.filter((pair) => isScalar(pair.key) && pair.key.source === key) ?? [];
  if (found.length > 1) throw new UneditableBlock(`${key} stands in it twice`);
  const position = found[0] && positionOf(found[0]);
  if (position) return value === null ? withoutLines(yaml, position) : withValue(yaml, position, value, lineBreak);
  if (value === null) return yaml;
  const indent = contents ? yaml.slice(lineStart(yaml, contents.range[0]), contents.range[0]) : '';
  return yaml + indent + newLine(key, value) + lineBreak;
}

/** Where a property stands in the YAML. */
interface PropertyPosition {
  readonly key: number;
  /** Right behind the colon. */
  readonly colon: number;
  readonly value: ParsedNode | null;
  /** The value's own characters; none behind the colon of an empty one. What has lines of its own ends with a break. */
  readonly from: number;
  readonly to: number;
}

function positionOf({ key, value, srcToken }: Pair<ParsedNode, ParsedNode | null>): PropertyPosition {
  const colon = srcToken?.sep?.find(({ type }) => type === 'map-value-ind');
  if (!colon || srcToken?.start.some(({ type }) => type === 'explicit-key-ind')) {
    throw new UneditableBlock('its keys are written in a rare way');
  }
  const behind = colon.offset + 1;
  const [from, to] = value?.range ?? [behind, behind];
  const start = { key: key.range[0], colon: behind, value };
  // The `yaml` library finds an empty value behind the blanks, or even behind the comment, of its line.
  return from === to ? { ...start, from: behind, to: behind } : { ...start, from, to };
}

function withoutLines(yaml: string, { key, to }: PropertyPosition): string {
  const start = lineStart(yaml, key);
  // Comments further in than the key are about its value, and would fall to whatever stands above.
  const comments = new RegExp(`(?:[ \\t]{${key - start + 1},}#[^\\n]*\\n)*`, 'y');
  comments.lastIndex = yaml[to - 1] === '\n' ? to : lineEnd(yaml, to);
  comments.test(yaml);
  return yaml.slice(0, start) + yaml.slice(comments.lastIndex);
}

function withValue(yaml: string, position: PropertyPosition, value: NewValue, lineBreak: string): string {
  const { colon, from, to, value: old } = position;
  if (isSeq(old) && !old.flow && Array.isArray(value) && value.length > 0)
    return withItems(yaml, old, value, lineBreak);
  const source = valueSource(value, yaml, old);
  // Beside its key, whether there was nothing yet or a list on the lines below, which go.
  if (from === to) return `${yaml.slice(0, colon)} ${source}${yaml.slice(colon)}`;
  if (isCollection(old) && !old.flow) {
    return `${yaml.slice(0, colon)} ${source}${yaml.slice(colon, lineStart(yaml, from))}${yaml.slice(to)}`;
  }
  return yaml.slice(0, from) + source + (yaml[to - 1] === '\n' ? lineBreak : '') + yaml.slice(to);
}

/** Changes a list with a line for each item. The lines of items that stay are kept, and comments between them. */
function withItems(yaml: string, list: YAMLSeq.Parsed, values: readonly string[], lineBreak: string): string {
  const first = lineStart(yaml, list.range[0]);
  const indent = yaml.slice(first, list.range[0]);
  const lines = (items: readonly string[]) => items.map((item) => `${indent}- ${yamlText(item)}${lineBreak}`).join('');
  let result = yaml.slice(0, first);
  let done = first;
  let next = 0;
  for (const item of list.items) {
    const start = lineStart(yaml, item.range[0]);
    const end = yaml[item.range[1] - 1] === '\n' ? item.range[1] : lineEnd(yaml, item.range[1]);
    const place = values.indexOf(itemText(yaml, item), next);
    result += yaml.slice(done, start);
    if (place >= 0) {
      result += lines(values.slice(next, place)) + yaml.slice(start, end);
      next = place + 1;
    }
    done = end;
  }
  return result + lines(values.slice(next)) + yaml.slice(done);
}

/** A value as YAML. Of a list in brackets, the items that stay keep their quotes. */
function valueSource(value: NewValue, yaml = '', old: ParsedNode | null = null): string {
  if (typeof value === 'string') return requoted(value, isScalar(old) ? old.type : undefined);
  if (typeof value !== 'object') return String(value);
  const items = isSeq(old) && old.flow ? old.items : [];
  const written = new Map(items.map((item) => [itemText(yaml, item), yaml.slice(item.range[0], item.range[1])]));
  return `[${value.map((item) => written.get(item) ?? yamlText(item, 'list')).join(', ')}]`;
}

/** An item as it reads back: the text of `[[Note]]` without quotes is its source. */
function itemText(yaml: string, item: ParsedNode): string {
  return isScalar(item) ? (item.source ?? '') : yaml.slice(item.range[0], item.range[1]);
}

/** The last word on every edit: read again, all other properties are what they were, and this one is what was asked. */
function onlyDiffersIn(key: string, value: NewValue | null, before: string, after: string): boolean {
  const old = readProperties(before);
  const now = readProperties(after);
  if (!old || !now) return false;
  const others = (properties: readonly Property[]) => JSON.stringify(properties.filter(([name]) => name !== key));
  const written = now.find(([name]) => name === key)?.[1];
  return others(old) === others(now) && (value === null ? !written : !!written && readsAs(written, value));
}

/** How often "*name" stands without an "&name" above it. We read that as an empty value, other programs as an error. */
function looseAliases(yaml: string): number {
  const anchors = new Set<string | undefined>();
  let loose = 0;
  visit(yaml.includes('*') ? parseYaml(yaml) : null, {
    Value: (_, { anchor }) => void anchors.add(anchor),
    Alias(_, { source }) {
      if (!anchors.has(source)) loose += 1;
    },
  });
  return loose;
}

function readsAs(written: FrontmatterValue, value: NewValue): boolean {
  if (typeof value === 'string') return isText(written) && written.v === value;
  if (typeof value !== 'object') return written.t !== 'null' && String(written.v) === String(value);
  // A number that was in the list before stays one.
  const items = written.t === 'list' ? written.v.map((item) => (item.t === 'null' ? '' : String(item.v))) : [];
  return JSON.stringify(items) === JSON.stringify(value);
}
