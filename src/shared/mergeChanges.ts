import { isPlainObject, isText } from './recordRules';

/**
 * A JSON value with what two sides changed in `base` since. Records, and lists of texts or of records with an id, are
 * joined entry by entry; where both changed the same thing, `mine` stays. Undefined stands for an entry that isn't there.
 */
export function mergeChanges(base: unknown, mine: unknown, theirs: unknown): unknown {
  // The old object stays where nothing is new: whoever shows it compares by identity.
  if (sameJson(theirs, base) || sameJson(theirs, mine)) return mine;
  if (sameJson(mine, base)) return theirs;
  if (isPlainObject(mine) && isPlainObject(theirs)) {
    return Object.fromEntries(mergeEntries(fieldsOf(base), fieldsOf(mine), fieldsOf(theirs)));
  }
  const [mineByKey, theirsByKey] = [itemsOf(mine), itemsOf(theirs)];
  if (!mineByKey || !theirsByKey) return mine;
  const merged = [...mergeEntries(itemsOf(base) ?? new Map(), mineByKey, theirsByKey).values()];
  return merged.length === 0 && (mine === undefined || theirs === undefined) ? undefined : merged;
}

/** Whether two values are stored alike. */
export function sameJson(a: unknown, b: unknown): boolean {
  return a === b || JSON.stringify(a) === JSON.stringify(b);
}

type Entries = ReadonlyMap<string, unknown>;

/** In the order of `mine`, with the entries that only they have behind it. */
function mergeEntries(base: Entries, mine: Entries, theirs: Entries): Entries {
  const keys = [...new Set([...mine.keys(), ...theirs.keys()])];
  const merged = keys.map((key) => [key, mergeChanges(base.get(key), mine.get(key), theirs.get(key))] as const);
  return new Map(merged.filter(([, value]) => value !== undefined));
}

const fieldsOf = (value: unknown): Entries => new Map(isPlainObject(value) ? Object.entries(value) : []);

/** Null for a list that is one value, such as a row of colours. An emptied list may have been taken away whole. */
function itemsOf(value: unknown): Entries | null {
  if (value === undefined) return new Map();
  if (!Array.isArray(value)) return null;
  const keys = value.map((item) => (isPlainObject(item) ? item.id : item));
  return keys.every(isText) ? new Map(keys.map((key, index) => [key, value[index]])) : null;
}
