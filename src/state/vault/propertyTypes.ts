import type { PropertySchema, PropertySpec, PropertyType } from '../../bridge/records/schema';
import type { FrontmatterValue } from '../../bridge/records/vault';
import { memoize } from '../../shared/memoize';
import { matchesAnyGlob } from '../../shared/text/globs';
import { safePattern } from '../../shared/text/safePattern';

/** Records can't be declared, only found. */
export type FoundType = PropertyType | 'object' | 'objects';

export type ValueKind = 'text' | 'number' | 'checkbox' | 'date' | 'select' | 'several';

/** What a value of each type is to tables, boards and filters. Those that are "several" are only read there. */
export const valueKinds: Readonly<Record<FoundType, ValueKind>> = {
  text: 'text',
  link: 'text',
  number: 'number',
  checkbox: 'checkbox',
  date: 'date',
  datetime: 'date',
  select: 'select',
  list: 'several',
  links: 'several',
  tags: 'several',
  multiselect: 'several',
  object: 'several',
  objects: 'several',
};

type Inference = PropertySchema['inference'];
type InferenceTest = (value: FrontmatterValue, inference: Inference) => boolean;

const inferenceTests: ReadonlyMap<string, InferenceTest> = new Map<PropertyType, InferenceTest>([
  ['checkbox', ({ t }) => t === 'bool'],
  ['number', ({ t }) => t === 'number'],
  ['date', (value, { date_pattern }) => value.t === 'date' || isTextLike(value, date_pattern)],
  ['datetime', (value, { datetime_pattern }) => value.t === 'datetime' || isTextLike(value, datetime_pattern)],
  ['list', ({ t }) => t === 'list'],
  ['text', ({ t }) => t !== 'list'],
]);

/** People write these patterns. One that is none fits nothing. */
const fitsPattern = memoize(safePattern);

function isTextLike(value: FrontmatterValue, pattern: string): boolean {
  return value.t === 'text' && (fitsPattern(pattern)?.(value.v) ?? false);
}

/** The type of a property: as declared, else as its value looks. */
export function propertyTypeOf(
  key: string,
  value: FrontmatterValue,
  schema: PropertySchema,
): { readonly type: FoundType; readonly declared: boolean } {
  const declared = specOf(key, schema)?.type;
  return declared ? { type: declared, declared: true } : { type: inferType(value, schema.inference), declared: false };
}

function inferType(value: FrontmatterValue, inference: Inference): FoundType {
  if (value.t === 'object') return 'object';
  if (value.t === 'list' && value.v.length > 0 && value.v.every(({ t }) => t === 'object')) return 'objects';
  return inference.order.filter(isInferable).find((name) => inferenceTests.get(name)?.(value, inference)) ?? 'text';
}

function isInferable(name: string): name is PropertyType {
  return inferenceTests.has(name);
}

/** A property as it is declared for one note. */
export interface PropertySpecFor {
  readonly spec: PropertySpec;
  readonly options: readonly string[];
  readonly completed: readonly string[];
}

/** What the vault declares of a property, or null. The first scope that covers the path decides on the options. */
export function propertySpecFor(key: string, path: string, schema: PropertySchema): PropertySpecFor | null {
  const spec = specOf(key, schema);
  if (!spec) return null;
  const { options = [], completed = [] } = spec.scopes?.find((scope) => matchesAnyGlob([scope.path], path)) ?? spec;
  return { spec, options, completed };
}

/** What the vault declares of a key, which may be the name of something that every object has. */
function specOf(key: string, { properties }: PropertySchema): PropertySpec | null {
  return (Object.hasOwn(properties, key) && properties[key]) || null;
}

/** The declared type of a column "note.…"; null for any other. */
export function propertyType(columnId: string, schema: PropertySchema): PropertyType | null {
  return columnSpec(columnId, schema)?.spec.type ?? null;
}

/** Notes of a view that are asked for their options: a view can show thousands, which seldom differ. */
const askedNotes = 200;

/** The options of a column "note.…" in these notes: folders may have their own. Without notes, the general ones. */
export function propertyOptions(
  columnId: string,
  schema: PropertySchema,
  rows: readonly { readonly path: string }[],
): readonly string[] {
  const paths = rows.length > 0 ? rows.slice(0, askedNotes).map(({ path }) => path) : [''];
  return [...new Set(paths.flatMap((path) => columnSpec(columnId, schema, path)?.options ?? []))];
}

function columnSpec(columnId: string, schema: PropertySchema, path = ''): PropertySpecFor | null {
  const [, key] = /^note\.(.*)$/s.exec(columnId) ?? [];
  return key === undefined ? null : propertySpecFor(key, path, schema);
}

/** Properties that belong to other tools, and are never edited here. */
export function readonlyProperties({ properties }: PropertySchema): ReadonlySet<string> {
  return new Set(Object.keys(properties).filter((key) => properties[key]?.readonly));
}
