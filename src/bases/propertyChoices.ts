import type { BaseColumn } from '../bridge/records/bases';
import type { PropertySchema, PropertyType } from '../bridge/records/schema';
import { noteKeyOf } from './columnIds';

/** A property that the editors of a base offer. */
export interface PropertyChoice {
  readonly id: string;
  readonly label: string;
  /** As the vault declares it. */
  readonly type: PropertyType | null;
}

/** What can be asked of every file, as "file.…". */
export const fileFields =
  'file name basename fullname path folder ext ctime mtime size links backlinks embeds tags'.split(' ');

/** Each property once: declared ones, those the view shows, formulas, fields of the file, and any other column. */
export function propertyChoices(
  schema: PropertySchema,
  formulas: readonly string[],
  columns: readonly BaseColumn[],
): PropertyChoice[] {
  const choices = new Map<string, PropertyChoice>();
  const offer = (id: string, label: string | null, type: PropertyType | null = null) => {
    if (label !== null && !choices.has(id)) choices.set(id, { id, label, type });
  };
  for (const [key, { type }] of Object.entries(schema.properties)) offer(`note.${key}`, key, type);
  for (const { id } of columns) offer(id, noteKeyOf(id));
  for (const name of formulas) offer(`formula.${name}`, `${name} (formula)`);
  for (const field of fileFields) offer(`file.${field}`, `file.${field}`);
  for (const { id, display_name } of columns) offer(id, display_name);
  return [...choices.values()];
}
