import { parse } from 'yaml';
import type { PropertySchema, PropertyScope, PropertySpec, PropertyType } from '../../../src/bridge/records/schema';
import { matchesAnyGlob } from '../../../src/shared/text/globs';
import { safePattern } from '../../../src/shared/text/safePattern';
import type { Json } from '../host';
import { isObject, type JsonObject, settingsFile } from '../settingsFile';
import type { Vault } from '../vault';

/** What tasks have. Any other note may mean something else by these names. */
const taskProperties: PropertySchema['properties'] = {
  status: {
    type: 'select',
    options: ['todo', 'doing', 'done', 'cancelled'],
    completed: ['done', 'cancelled'],
    default: 'todo',
  },
  priority: { type: 'select', options: ['low', 'medium', 'high', 'urgent'] },
  recurrence: { type: 'select', options: ['daily', 'weekdays', 'weekly', 'monthly', 'yearly'] },
};

/** Of a vault without declarations. */
const defaultSchema: PropertySchema = {
  properties: { tags: { type: 'tags' } },
  inference: {
    order: ['checkbox', 'number', 'date', 'datetime', 'list', 'text'],
    date_pattern: String.raw`^\d{4}-\d{2}-\d{2}$`,
    datetime_pattern: String.raw`^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}`,
  },
};

/** Every type that a property may be declared with. */
const types: Readonly<Record<PropertyType, true>> = {
  text: true,
  number: true,
  checkbox: true,
  date: true,
  datetime: true,
  list: true,
  tags: true,
  link: true,
  links: true,
  select: true,
  multiselect: true,
};

/** The properties that the vault declares, read again only after a change. */
export function vaultSchema(vault: Vault): () => PropertySchema {
  return settingsFile(vault, '.orvu/properties.yaml', readSchema, (text) => parse(text, { logLevel: 'silent' }));
}

/** The declaration of a key, whatever its name: "constructor" may be one. */
export function specOf(schema: PropertySchema, key: string): PropertySpec | undefined {
  return Object.hasOwn(schema.properties, key) ? schema.properties[key] : undefined;
}

/** The declaration of a key for tasks: undeclared, it has the usual words. */
export function taskSpecOf(schema: PropertySchema, key: string): PropertySpec | undefined {
  return specOf(schema, key) ?? specOf({ ...schema, properties: taskProperties }, key);
}

/** What a property can be in one note: the first scope that covers its path decides. */
export function optionsAt({ options, scopes }: PropertySpec, path: string): readonly string[] {
  return scopes?.find((scope) => matchesAnyGlob([scope.path], path))?.options ?? options ?? [];
}

function readSchema({ properties, inference }: JsonObject): PropertySchema {
  const guessing = isObject(inference) ? inference : {};
  const { order, date_pattern, datetime_pattern } = defaultSchema.inference;
  return {
    properties: isObject(properties)
      ? Object.fromEntries(Object.entries(properties).map(([key, spec]) => [key, readSpec(isObject(spec) ? spec : {})]))
      : defaultSchema.properties,
    inference: {
      order: texts(guessing.order) ?? order,
      date_pattern: pattern(guessing.date_pattern) ?? date_pattern,
      datetime_pattern: pattern(guessing.datetime_pattern) ?? datetime_pattern,
    },
  };
}

function readSpec(spec: JsonObject): PropertySpec {
  const options = texts(spec.options);
  const completed = texts(spec.completed);
  const scopes = Array.isArray(spec.scopes) ? spec.scopes.filter(isObject).map(readScope) : null;
  return {
    type: typeof spec.type === 'string' && isType(spec.type) ? spec.type : 'text',
    ...(options && { options }),
    ...(completed && { completed }),
    ...(scopes && { scopes }),
    ...(spec.readonly === true && { readonly: true }),
    ...(typeof spec.min === 'number' && { min: spec.min }),
    ...(typeof spec.max === 'number' && { max: spec.max }),
    ...(spec.default !== undefined && { default: spec.default }),
  };
}

function readScope({ path, options, completed }: JsonObject): PropertyScope {
  const finished = texts(completed);
  return {
    path: typeof path === 'string' ? path : '',
    options: texts(options) ?? [],
    ...(finished && { completed: finished }),
  };
}

function isType(name: string): name is PropertyType {
  return Object.hasOwn(types, name);
}

/** Options may look like numbers or truth values. */
function texts(value: Json | undefined): string[] | null {
  if (!Array.isArray(value)) return null;
  return value.filter((item) => item !== null && typeof item !== 'object').map(String);
}

function pattern(value: Json | undefined): string | null {
  return typeof value === 'string' && safePattern(value) ? value : null;
}
