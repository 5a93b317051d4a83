/*
 * Runs the property helpers on one hand-written schema, with no host or vault. A declared type
 * wins over the look of a value, and only undeclared keys go through the inference order. Options
 * come from the first scope that covers a note's path, else from the property itself, and columns
 * merge them over their rows.
 */
import { expect, test } from 'vitest';
import type { PropertySchema } from '../../bridge/records/schema';
import type { FrontmatterValue } from '../../bridge/records/vault';
import { propertyOptions, propertySpecFor, propertyType, propertyTypeOf, readonlyProperties } from './propertyTypes';

/**
 * `date_pattern` is closed with "$" but `datetime_pattern` is open at its end, so "2026-05-01
 * 10:30" fails the first and fits the second, although date is tried earlier.
 */
const schema: PropertySchema = {
  properties: {
    status: {
      type: 'select',
      options: ['todo', 'done'],
      completed: ['done'],
      scopes: [{ path: 'projects/**', options: ['open', 'shipped'], completed: ['shipped'] }],
    },
    area: { type: 'text', scopes: [{ path: '**', options: ['north'] }] },
    source: { type: 'link', readonly: true },
  },
  inference: {
    order: ['checkbox', 'number', 'date', 'datetime', 'list', 'text'],
    date_pattern: '^\\d{4}-\\d{2}-\\d{2}$',
    datetime_pattern: '^\\d{4}-\\d{2}-\\d{2}[T ]\\d{2}:\\d{2}',
  },
};

const text = (v: string): FrontmatterValue => ({ t: 'text', v });
const list = (...v: FrontmatterValue[]): FrontmatterValue => ({ t: 'list', v });
const object: FrontmatterValue = { t: 'object', v: [] };

// `constructor` is found on every object, so it must count as undeclared. An empty list stays a
// `list`, since `objects` needs at least one item.
test.each([
  ['status', text('2026-05-01'), 'select'],
  ['day', text('2026-05-01'), 'date'],
  ['day', text('2026-05-01 10:30'), 'datetime'],
  ['constructor', text('x'), 'text'],
  ['x', { t: 'bool', v: true }, 'checkbox'],
  ['x', { t: 'null' }, 'text'],
  ['x', list(), 'list'],
  ['x', list(object, object), 'objects'],
  ['x', list(object, text('x')), 'list'],
  ['x', object, 'object'],
] as const)('%s: %j is a %s', (key, value, type) => {
  expect(propertyTypeOf(key, value, schema)).toEqual({ type, declared: key === 'status' });
});

test('a pattern that is none fits nothing', () => {
  const inference = { ...schema.inference, date_pattern: '(' };
  // With the date test failing, the value has no time for `datetime` and is no list, so it falls
  // through to `text`.
  expect(propertyTypeOf('day', text('2026-05-01'), { ...schema, inference }).type).toBe('text');
});

test('options depend on the folder of a note', () => {
  expect(propertySpecFor('status', 'projects/a/b.md', schema)).toMatchObject({
    options: ['open', 'shipped'],
    completed: ['shipped'],
  });
  expect(propertySpecFor('status', 'b.md', schema)).toMatchObject({ options: ['todo', 'done'], completed: ['done'] });
  expect(propertySpecFor('toString', 'b.md', schema)).toBeNull();
});

test('columns of properties know their declaration', () => {
  const options = (id: string, ...paths: string[]) =>
    propertyOptions(
      id,
      schema,
      paths.map((path) => ({ path })),
    );
  expect([propertyType('note.status', schema), options('note.status')]).toEqual(['select', ['todo', 'done']]);
  expect(options('note.status', 'projects/a.md')).toEqual(['open', 'shipped']);
  // Options are joined in the order of the rows without repeats: `c.md` adds nothing after `b.md`.
  expect(options('note.status', 'projects/a.md', 'b.md', 'c.md')).toEqual(['open', 'shipped', 'todo', 'done']);
  // `area` has options only in its scope, and "**" covers even the empty path that is used when
  // there are no rows.
  expect(options('note.area')).toEqual(['north']);
  expect([propertyType('file.status', schema), options('file.status')]).toEqual([null, []]);
  expect([...readonlyProperties(schema)]).toEqual(['source']);
});
