import type { Text } from '@codemirror/state';
import { memoize } from '../../shared/memoize';

const keyOf = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase();

/** For lines without blanks at their end: no run of blanks can be split in two ways, which would take long for a long one. */
const definition = /^[ >]*\[((?!\^)[^\]]+)\]:\s*(<[^<>]*>|\S+)(?:\s+["'(].*)?$/;

/** By label. Texts share their parts with the ones they were edited from, and each part is read once. */
const addressesOf = memoize((doc: Text): ReadonlyMap<string, string> => {
  const found = new Map<string, string>();
  const add = (address: string, key: string) => found.has(key) || found.set(key, address);
  if (doc.children) for (const part of doc.children) addressesOf(part).forEach(add);
  else
    for (const line of doc.iterLines()) {
      const [, label, address = ''] = definition.exec(line.trimEnd()) ?? [];
      if (label) add(address, keyOf(label));
    }
  return found;
}, new WeakMap());

/** The address that some line "[label]: address" gives to "[text][label]" or "[label]". Null for brackets that are text. */
export function definedAddress(doc: Text, source: string): string | null {
  const [, text = '', label = ''] = /^!?\[(.*?)\](?:\[([^\]]*)\])?$/s.exec(source) ?? [];
  return addressesOf(doc).get(keyOf(label || text)) ?? null;
}
