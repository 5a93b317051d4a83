import { type Document, isAlias, isMap, isNode, isScalar, isSeq, parseDocument, type Scalar, type YAMLMap } from 'yaml';
import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { yamlDepthLimit, yamlLengthLimit, yamlValueLimit } from '../../../src/shared/fileLimits';
import { readPlainProperties } from './plainProperties';
import { textValue } from './propertyValues';

export type Property = readonly [key: string, value: FrontmatterValue];

/**
 * The properties of a frontmatter block in file order; of a key that stands there twice, the last value. Null when the
 * block is no valid YAML mapping.
 */
export function readProperties(yaml: string): readonly Property[] | null {
  const plain = readPlainProperties(yaml);
  return plain ? [...new Map(plain)] : parseProperties(yaml);
}

/** The properties of a frontmatter block as the `yaml` library reads them. */
export function parseProperties(yaml: string): readonly Property[] | null {
  const document = parseYaml(yaml);
  if (!document) return null;
  if (document.contents === null) return [];
  if (!isMap(document.contents)) return null;
  try {
    return [...new Map(new ValueReader(yaml).pairs(document.contents))];
  } catch {
    return null;
  }
}

/** Null when the YAML is broken or beyond all measure. `keepSourceTokens` tells where tokens like ":" stand. */
export function parseYaml(yaml: string, keepSourceTokens = false): Document.Parsed | null {
  if (yaml.length > yamlLengthLimit || isTooDeep(yaml)) return null;
  const document = parseDocument(yaml, {
    uniqueKeys: false,
    prettyErrors: false,
    logLevel: 'silent',
    keepSourceTokens,
  });
  return document.errors.length === 0 ? document : null;
}

/** The link text of a value like `[[Note]]` without quotes, which YAML takes for a list within a list. */
export function bareWikilink(source: string): string | null {
  return /^\[\[([^[\]\n]+)\]\]$/.exec(source)?.[1] ?? null;
}

/** Whether brackets nest deeper than anybody writes: the `yaml` library would take its time and give up. */
export function isTooDeep(yaml: string): boolean {
  let depth = 0;
  for (const [bracket] of yaml.matchAll(/[[\]{}]/g)) {
    depth += bracket === '[' || bracket === '{' ? 1 : -1;
    if (depth > yamlDepthLimit) return true;
  }
  return false;
}

class ValueReader {
  private left = yamlValueLimit;
  /** Values that others repeat by their name. */
  private readonly named = new Map<string, unknown>();

  constructor(private readonly yaml: string) {}

  pairs(map: YAMLMap): Property[] {
    return map.items.map(({ key, value }) => [this.key(key), this.value(value)]);
  }

  private value(node: unknown): FrontmatterValue {
    if (--this.left < 0) throw new Error('too many values');
    if (isAlias(node)) return this.value(this.named.get(node.source));
    const value = this.ownValue(node);
    // Only now: a value can't repeat itself.
    if (isNode(node) && node.anchor) this.named.set(node.anchor, node);
    return value;
  }

  private ownValue(node: unknown): FrontmatterValue {
    if (isMap(node)) return { t: 'object', v: this.pairs(node) };
    if (isSeq(node)) {
      const source = this.source(node.range);
      return bareWikilink(source)
        ? { t: 'text', v: source }
        : { t: 'list', v: node.items.map((item) => this.value(item)) };
    }
    return isScalar(node) ? scalarValue(node) : { t: 'null' };
  }

  /** As written: `2026` and `null` are names here. */
  private key(node: unknown): string {
    if (isScalar(node)) return node.source ?? String(node.value ?? '');
    return isMap(node) || isSeq(node) || isAlias(node) ? this.source(node.range) : '';
  }

  private source(range: readonly number[] | null | undefined): string {
    return range ? this.yaml.slice(range[0], range[1]) : '';
  }
}

function scalarValue({ value, source = '' }: Scalar): FrontmatterValue {
  if (typeof value === 'boolean') return { t: 'bool', v: value };
  if (typeof value === 'number') return isExact(value, source) ? { t: 'number', v: value } : { t: 'text', v: source };
  if (typeof value !== 'string') return { t: 'null' };
  return textValue(value);
}

/** Phone numbers and the like would lose their leading zeros or last digits as numbers. */
function isExact(value: number, source: string): boolean {
  return (
    Number.isFinite(value) && !/^[-+]?0\d/.test(source) && (!Number.isInteger(value) || Number.isSafeInteger(value))
  );
}
