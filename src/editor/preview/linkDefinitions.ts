import type { Text } from '@codemirror/state';
import { memoize } from '../../shared/memoize';

const keyOf = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase();

/** By label. Texts share their parts with the ones they were edited from, and each part is read once. */
const addressesOf = memoize((doc: Text): ReadonlyMap<string, string> => {
  const found = new Map<string, string>();
  const add = (address: string, key: string) => found.has(key) || found.set(key, address);
  if (doc.children) for (const part of doc.children) addressesOf(part).forEach(add);
  else
    for (const line of doc.iterLines()) {
      const [, label, address = ''] = /^[ >]*\[((?!\^)[^\]]+)\]:\s*(<[^<>]*>|\S*)(?:\s+["'(].*)?\s*$/.exec(line) ?? [];
      if (label) add(address, keyOf(label));
    }
  return found;
}, new WeakMap());

/** The address that some line "[label]: address" gives to "[text][label]" or "[label]". Null for brackets that are text. */
export function definedAddress(doc: Text, source: string): string | null {
  const [, text = '', label = ''] = /^!?\[(.*?)\](?:\[([^\]]*)\])?$/s.exec(source) ?? [];
  return addressesOf(doc).get(keyOf(label || text)) ?? null;
}
