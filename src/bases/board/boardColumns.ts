import type { BaseCell, BaseViewConfig } from '../../bridge/records/bases';
import type { PropertySchema, PropertyType } from '../../bridge/records/schema';
import { propertyType, valueKinds } from '../../state/vault/propertyTypes';
import { noteKeyOf } from '../columns/columnIds';
import { type DisplayGroup, noneGroupLabel } from '../kinds/displayGroups';
import { literalValue } from '../newNoteProperties';

/** Whether a column's key can be written into a note. */
export function isScalarKey(key: BaseCell): key is null | string | number | boolean {
  return key === null || typeof key !== 'object';
}

/** The frontmatter key that moving a card writes; null where cards can't move. */
export function boardGroupKey(
  { group_by, kind: layout }: BaseViewConfig,
  readonlyKeys: ReadonlySet<string>,
  schema: PropertySchema,
): string | null {
  if (!group_by || layout.kind === 'plugin') return null;
  const key = noteKeyOf(group_by.property);
  const kind = valueKinds[propertyType(group_by.property, schema) ?? 'text'];
  const isWritable = kind !== 'several' && kind !== 'date';
  return key !== null && isWritable && !readonlyKeys.has(key) ? key : null;
}

/** Groups that read the same, such as the number 1 and the text "1", are one column. */
function byLabel(groups: readonly DisplayGroup[]): Map<string, DisplayGroup> {
  const merged = new Map<string, DisplayGroup>();
  for (const group of groups) {
    const first = merged.get(group.label ?? '');
    const rows = first && [...new Set([...first.rows, ...group.rows])];
    merged.set(group.label ?? '', first && rows ? { ...first, rows, count: rows.length } : group);
  }
  return merged;
}

/** What a column without cards writes: its label as a value of the property's type, else of the kind that others have. */
function valueOfLabel(label: string, type: PropertyType | null, groups: readonly DisplayGroup[]) {
  const kind = type && valueKinds[type];
  const isText = kind ? kind !== 'checkbox' && kind !== 'number' : groups.some(({ key }) => typeof key === 'string');
  return isText ? label : literalValue(label);
}

/** The columns of a board: those that the view places, the other groups, options that no note has, and "None". */
export function boardColumns(
  groups: readonly DisplayGroup[],
  columnOrder: readonly string[] | null,
  options: readonly string[],
  hideEmpty: boolean,
  type: PropertyType | null = null,
): readonly DisplayGroup[] {
  if (groups.length === 1 && groups[0]?.label === null) return groups;
  const found = byLabel(groups);
  const none = found.get(noneGroupLabel)?.key === null ? [noneGroupLabel] : [];
  const middle = [...found.keys(), ...options].filter((label) => !none.includes(label));
  // A placed "None" that has lost its last card still means no value, unless the property has such an option.
  const keyOf = (label: string) =>
    label === noneGroupLabel && !options.includes(label) ? null : valueOfLabel(label, type, groups);
  return [...new Set([...(columnOrder ?? []), ...middle, ...none])]
    .map((label) => found.get(label) ?? { label, key: keyOf(label), count: 0, rows: [], summaries: [] })
    .filter(({ count }) => !hideEmpty || count > 0);
}
