import type { Text } from '@codemirror/state';
import { memoize } from '../../shared/memoize';

const keyOf = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase();

/** Texts share their parts with the ones they were edited from, and each part is read once. */
const labelsOf = memoize((doc: Text): ReadonlySet<string> => {
  const found = new Set<string>();
  if (doc.children) for (const part of doc.children) for (const key of labelsOf(part)) found.add(key);
  else
    for (const line of doc.iterLines()) {
      const label = /^[ >]*\[([^\]]+)\]:/.exec(line)?.[1];
      if (label) found.add(keyOf(label));
    }
  return found;
}, new WeakMap());

/** Whether "[text]" or "[text][label]" is a link: some line "[label]: address" says where it leads. */
export function isDefined(doc: Text, source: string): boolean {
  const [, text = '', label = ''] = /^!?\[(.*?)\](?:\[([^\]]*)\])?$/s.exec(source) ?? [];
  return labelsOf(doc).has(keyOf(label || text));
}
