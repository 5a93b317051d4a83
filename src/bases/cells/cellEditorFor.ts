import { isMarkdownPath } from '../../bridge/fileKind';
import type { BaseCell, BaseColumn, BaseRow } from '../../bridge/records/bases';
import type { PropertySchema } from '../../bridge/records/schema';
import { propertySpecFor, type ValueKind, valueKinds } from '../../state/vault/propertyTypes';
import { noteKeyOf } from '../columns/columnIds';
import type { ColumnKinds } from './CellValue';

/** How a cell is edited, and the frontmatter key that it writes. */
export interface CellEditor {
  readonly key: string;
  readonly as: Exclude<ValueKind, 'several'>;
  /** Of a select. */
  readonly options: readonly string[];
  /** What is typed becomes a number where it reads as one, as the others in the column are. */
  readonly takesNumbers: boolean;
}

/** How a cell is edited. Null when it is only read: all but single values in the frontmatter of a note are. */
export function cellEditorFor(
  column: BaseColumn,
  { path }: BaseRow,
  value: BaseCell,
  readonlyKeys: ReadonlySet<string>,
  schema: PropertySchema,
  kinds: ColumnKinds,
): CellEditor | null {
  const key = noteKeyOf(column.id);
  if (key === null || readonlyKeys.has(key) || !isMarkdownPath(path)) return null;
  if (typeof value === 'object' && value !== null) return null;
  // A field holds one line: typing in it would run the lines of a longer text together.
  if (typeof value === 'string' && /[\r\n]/.test(value.trim())) return null;
  const declared = propertySpecFor(key, path, schema);
  const others = kinds.get(column.id);
  const isTick = typeof value === 'boolean' || (value === null && others === 'boolean');
  const found = isTick ? 'checkbox' : typeof value === 'number' ? 'number' : 'text';
  const as = valueKinds[declared?.spec.type ?? found];
  if (as === 'several') return null;
  const takesNumbers = !declared && others === 'number';
  return { key, as, options: declared?.options ?? [], takesNumbers };
}

/** The `type` of an input, to be spread on it: Preact's types take each of these, but not a union of them. */
export const inputTypes = { date: { type: 'date' }, number: { type: 'number' }, text: { type: 'text' } } as const;
