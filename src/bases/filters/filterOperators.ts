import type { FilterLeaf, FilterOp } from '../../bridge/records/bases';
import type { PropertyType } from '../../bridge/records/schema';
import { parseIsoDay } from '../../shared/dates/days';
import { type ValueKind, valueKinds } from '../../state/vault/propertyTypes';
import type { FilterGroup } from './filterTree';

/** The two file fields that have an operator of their own. */
const tagsPropertyId = 'file.tags';
export const folderPropertyId = 'file.folder';

/** What the filter editor calls each operator. */
export const operatorLabels: Readonly<Record<FilterOp, string>> = {
  eq: 'is',
  ne: 'is not',
  contains: 'contains',
  notContains: 'does not contain',
  isEmpty: 'is empty',
  isNotEmpty: 'is not empty',
  gt: 'is after / greater than',
  ge: 'is at or after / at least',
  lt: 'is before / less than',
  le: 'is at or before / at most',
  startsWith: 'starts with',
  endsWith: 'ends with',
  anyOf: 'is any of',
  noneOf: 'is none of',
  hasTag: 'has tag',
  inFolder: 'is in folder',
  checked: 'is checked',
  unchecked: 'is unchecked',
};

/** How many of a group's children a row must pass. */
export const groupLabels: Readonly<Record<FilterGroup['node'], string>> = { and: 'All', or: 'Any', not: 'None' };

const emptyTestOps = ['isEmpty', 'isNotEmpty'] as const;
const compareOps = ['gt', 'ge', 'lt', 'le'] as const;
const textOps = ['contains', 'notContains', 'startsWith', 'endsWith'] as const;
const listOps = ['anyOf', 'noneOf'] as const;

type Operators = readonly [FilterOp, ...FilterOp[]];

const orderedOps: Operators = ['eq', 'ne', ...compareOps, ...emptyTestOps];
const wordOps: Operators = ['eq', 'ne', ...textOps, ...listOps, ...emptyTestOps];
const operatorsByKind: Readonly<Record<ValueKind, Operators>> = {
  text: wordOps,
  several: wordOps,
  checkbox: ['checked', 'unchecked', ...emptyTestOps],
  number: orderedOps,
  date: orderedOps,
  select: ['eq', 'ne', ...listOps, ...emptyTestOps],
};

/** The operators offered for a property of a declared type (null: none), the default first. */
export function filterOperators(property: string, type: PropertyType | null): Operators {
  if (property === tagsPropertyId) return ['hasTag', 'contains', ...emptyTestOps];
  if (property === folderPropertyId) return ['inFolder', 'eq', 'ne', ...textOps, ...emptyTestOps];
  if (type === null) return ['eq', 'ne', ...compareOps, ...textOps, ...listOps, ...emptyTestOps];
  return operatorsByKind[valueKinds[type]];
}

type Arity = 'none' | 'one' | 'many';

const arities: Readonly<Partial<Record<FilterOp, Arity>>> = {
  isEmpty: 'none',
  isNotEmpty: 'none',
  checked: 'none',
  unchecked: 'none',
  anyOf: 'many',
  noneOf: 'many',
};

/** How many values an operator takes. */
export function operatorArity(op: FilterOp): Arity {
  return arities[op] ?? 'one';
}

/** Whether the field for a value can show it: any other would filter unseen. */
function isShown(value: string, type: PropertyType | null): boolean {
  if (type === 'number') return Number.isFinite(Number(value));
  return type !== 'date' || parseIsoDay(value) !== null;
}

/** The condition on another property, with as much of its operator and values as fits there. */
export function coerceLeaf(leaf: FilterLeaf, property: string, type: PropertyType | null): FilterLeaf {
  const offered = filterOperators(property, type);
  const op = offered.includes(leaf.op) ? leaf.op : offered[0];
  const kept = { none: 0, one: 1, many: leaf.values.length }[operatorArity(op)];
  const values = leaf.values.slice(0, kept).map((value) => (isShown(value, type) ? value : ''));
  return { property, op, values };
}
