import type { Text } from '@codemirror/state';

const indexes = new WeakMap<Text, ReadonlySet<string>>();

const keyOf = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase();

function read(doc: Text): ReadonlySet<string> {
  const found = new Set<string>();
  if (doc.children) for (const part of doc.children) for (const key of labelsOf(part)) found.add(key);
  else
    for (const line of doc.iterLines()) {
      const label = /^[ >]*\[([^\]]+)\]:/.exec(line)?.[1];
      if (label) found.add(keyOf(label));
    }
  return found;
}

/** Texts share their parts with the ones they were edited from, and each part is read once. */
function labelsOf(doc: Text): ReadonlySet<string> {
  const known = indexes.get(doc) ?? read(doc);
  indexes.set(doc, known);
  return known;
}

/** Whether "[text]" or "[text][label]" is a link: some line "[label]: address" says where it leads. */
export function isDefined(doc: Text, source: string): boolean {
  const [, text = '', label = ''] = /^!?\[(.*?)\](?:\[([^\]]*)\])?$/s.exec(source) ?? [];
  return labelsOf(doc).has(keyOf(label || text));
}
