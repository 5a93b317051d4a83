import type { PropertySchema, PropertySpec, TaskVocabulary } from '../../bridge/records/schema';
import type { FrontmatterValue, PropertyValue } from '../../bridge/records/vault';
import { type FoundType, propertySpecFor, propertyTypeOf } from '../../state/vault/propertyTypes';
import { propertyTypeIcons } from './propertyTypeIcons';

/** One property of one note, with all that the vault says about it. */
export interface PropertyField {
  /** Of the note. */
  readonly path: string;
  readonly propKey: string;
  readonly value: FrontmatterValue;
  readonly spec: PropertySpec | undefined;
  readonly options: readonly string[];
  readonly effective: { readonly type: FoundType; readonly declared: boolean };
  /** The note doesn't have it; it is only offered. */
  readonly unset?: boolean;
}

/** What every editor of a value is given. */
export interface PropertyEditorProps extends PropertyField {
  /** Null removes the property. Answers whether the value was written. */
  readonly onWrite: (value: PropertyValue) => boolean;
}

/** A property that a note has. */
export function propertyField(
  key: string,
  value: FrontmatterValue,
  path: string,
  schema: PropertySchema,
): PropertyField {
  const found = propertySpecFor(key, path, schema);
  const effective = propertyTypeOf(key, value, schema);
  return { path, propKey: key, value, spec: found?.spec, options: found?.options ?? [], effective };
}

/** A property without a value yet: of its declared type, else of the expected one. */
export function emptyField(key: string, expected: FoundType, path: string, schema: PropertySchema): PropertyField {
  const field = propertyField(key, { t: 'null' }, path, schema);
  const type = Object.hasOwn(propertyTypeIcons, expected) ? expected : 'text';
  return field.spec ? field : { ...field, effective: { type, declared: false } };
}

/** The empty row of a key that tasks have. */
export function declaredKeyRow(
  { key, expected }: TaskVocabulary['declared'][number],
  path: string,
  schema: PropertySchema,
): PropertyField {
  return { ...emptyField(key, expected, path, schema), unset: true };
}
