import { noteMetaBatch } from '../../bridge/indexLookups';
import type { EvaluatedView } from '../../bridge/records/bases';
import type { PropertySchema, PropertyType } from '../../bridge/records/schema';
import { withFallback } from '../../shared/withFallback';
import { type FoundType, propertyOptions, propertyTypeOf } from '../../state/vault/propertyTypes';
import { noteKeyOf } from './columnIds';

/** A property that the editors of a base offer. */
export interface PropertyChoice {
  readonly id: string;
  readonly label: string;
  /** As the vault declares it; of the others, a day, number or tick is told where all notes hold one. */
  readonly type: PropertyType | null;
  /** All that a select can be. What it can be in the notes of the view comes first, then what they say otherwise. */
  readonly options?: readonly string[];
}

/** What can be asked of every file, as "file.…". */
const fileFields = 'file name basename fullname path folder ext ctime mtime size links backlinks embeds tags'.split(
  ' ',
);

const surveyedNotes = 200;
const surveys = new WeakMap<EvaluatedView, readonly PropertyChoice[]>();

const toldTypes = ['date', 'datetime', 'number', 'checkbox'] as const;

/** The properties of the notes that a view shows: most vaults declare none. */
function foundProperties(view: EvaluatedView, schema: PropertySchema): readonly PropertyChoice[] {
  const known = surveys.get(view);
  if (known) return known;
  const paths = view.rows.slice(0, surveyedNotes).map(({ path }) => path);
  const types = new Map<string, FoundType>();
  const words = new Map<string, Set<string>>();
  for (const note of withFallback(() => noteMetaBatch(paths), [])) {
    for (const [key, value] of Object.entries(note?.frontmatter ?? {})) {
      if (value.t === 'null') continue;
      const { type } = propertyTypeOf(key, value, schema);
      types.set(key, (types.get(key) ?? type) === type ? type : 'text');
      if (type === 'select' && value.t === 'text') words.set(key, (words.get(key) ?? new Set()).add(value.v));
    }
  }
  const found = Array.from(types, ([key, type]) => ({
    id: `note.${key}`,
    label: key,
    type: toldTypes.find((told) => told === type) ?? null,
    options: [...(words.get(key) ?? [])],
  }));
  surveys.set(view, found);
  return found;
}

/** Each property once: declared ones, those the view or its notes have, formulas, fields of the file, and other columns. */
export function propertyChoices(
  schema: PropertySchema,
  formulas: readonly string[],
  view: EvaluatedView,
): PropertyChoice[] {
  const { columns, rows } = view;
  const found = foundProperties(view, schema);
  const choices = new Map<string, PropertyChoice>();
  const offer = (
    id: string,
    label: string | null,
    type: PropertyType | null = null,
    options: readonly string[] = [],
  ) => {
    if (label !== null && !choices.has(id)) choices.set(id, { id, label, type, options });
  };
  for (const [key, { type, options = [], scopes = [] }] of Object.entries(schema.properties)) {
    const id = `note.${key}`;
    const declared = [...options, ...scopes.flatMap((scope) => scope.options ?? [])];
    const used = found.find((property) => property.id === id)?.options ?? [];
    const all = new Set([...propertyOptions(id, schema, rows), ...used, ...declared]);
    offer(id, key, type, declared.length > 0 ? [...all] : []);
  }
  for (const { id, label, type } of found) offer(id, label, type);
  for (const { id } of columns) offer(id, noteKeyOf(id));
  for (const name of formulas) offer(`formula.${name}`, `${name} (formula)`);
  for (const field of fileFields) offer(`file.${field}`, `file.${field}`);
  for (const { id, display_name } of columns) offer(id, display_name);
  return [...choices.values()];
}
