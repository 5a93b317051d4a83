import type { FilterLeaf } from '../bridge/records/bases';
import type { PropertyValue } from '../bridge/records/vault';
import { noteKeyOf } from './columns/columnIds';
import { folderPropertyId } from './filters/filterOperators';

interface NoteDefaults {
  /** Null when no condition names one. */
  readonly folder: string | null;
  readonly properties: Readonly<Record<string, PropertyValue>>;
}

const numeral = /^-?(?:0|[1-9]\d{0,14})(?:\.\d+)?$/;

/** A number where the text is one. "007" is not: as a number it would lose its zeros. */
export function numberOrText(text: string): string | number {
  return numeral.test(text.trim()) ? Number(text) : text;
}

/** A filter's value as a property: a tick or a number where it reads as one. */
export function literalValue(text: string): string | number | boolean {
  return text === 'true' || text === 'false' ? text === 'true' : numberOrText(text);
}

/** What a new note needs in order to meet these conditions, as far as they say it. */
export function filterDefaults(leaves: readonly FilterLeaf[]): NoteDefaults {
  const properties = new Map<string, PropertyValue>();
  const tags = new Set<string>();
  for (const { property, op, values } of leaves) {
    const key = noteKeyOf(property);
    const [value = ''] = values;
    if (op === 'hasTag') tags.add(value.replace(/^#/, ''));
    if (key !== null && op === 'checked') properties.set(key, true);
    if (key !== null && op === 'eq' && values.length === 1) properties.set(key, literalValue(value));
  }
  tags.delete('');
  if (tags.size > 0) properties.set('tags', [...tags]);
  const namesFolder = ({ property, op }: FilterLeaf) =>
    op === 'inFolder' || (op === 'eq' && property === folderPropertyId);
  const folder = leaves.find((leaf) => namesFolder(leaf) && leaf.values[0])?.values[0];
  return { folder: folder?.replace(/^\/+|\/+$/g, '') ?? null, properties: Object.fromEntries(properties) };
}
