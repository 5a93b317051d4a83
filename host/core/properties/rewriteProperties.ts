import { type Scalar, visit } from 'yaml';
import { requoted } from './propertyText';
import { bareWikilink, parseYaml, readProperties } from './readProperties';

/** The YAML with other texts for its values, keys aside. Every character beside them stays; broken YAML stays whole. */
export function withPropertyTexts(yaml: string, changed: (text: string) => string): string {
  const edits: { readonly from: number; readonly to: number; readonly source: string }[] = [];
  const document = parseYaml(yaml);
  if (!document) return yaml;

  function change([from, to]: readonly number[], text: string, write: (text: string) => string): void {
    const next = changed(text);
    if (from !== undefined && to !== undefined && next !== text) edits.push({ from, to, source: write(next) });
  }

  visit(document, {
    Scalar(key, node) {
      if (key === 'key' || typeof node.value !== 'string' || !node.range) return;
      // Between its quotes, a text over several lines is written as it is.
      if (isBlock(node)) change(node.range, yaml.slice(node.range[0], node.range[1]), (text) => text);
      else change(node.range, node.value, (text) => requoted(text, node.type, 'list'));
    },
    Seq(_, node) {
      const source = node.range ? yaml.slice(node.range[0], node.range[1]) : '';
      if (!node.range || !bareWikilink(source)) return undefined;
      change(node.range, source, JSON.stringify);
      return visit.SKIP;
    },
  });

  const next = edits.reduceRight((text, { from, to, source }) => text.slice(0, from) + source + text.slice(to), yaml);
  return readProperties(next) ? next : yaml;
}

function isBlock({ type }: Scalar): boolean {
  return type === 'BLOCK_LITERAL' || type === 'BLOCK_FOLDED';
}
