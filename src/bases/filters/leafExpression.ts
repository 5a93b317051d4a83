/*
 * Turns a structured condition into the text of a filter expression. The first value and the whole
 * list are each made into literals by their look, not by the property's declared type, and the
 * operator then picks the form that joins them to the property.
 */
import type { FilterLeaf, FilterOp } from '../../bridge/records/bases';

/** Values that are written bare. */
const numberLiteralPattern = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?$/;

/** Values that are written as `date("…")`. */
const dateLiteralPattern = /^\d{4}-\d{2}-\d{2}$/;

/** A value as it stands in an expression: a number, a date, or a quoted text with JSON's escapes. */
function valueLiteral(text: string): string {
  // The whole text must match, so `42` and `+1.` stay bare while `42abc` and `1e` are quoted.
  if (numberLiteralPattern.test(text)) return text;
  return dateLiteralPattern.test(text) ? `date(${quoted(text)})` : quoted(text);
}

/**
 * Escaping quotes, backslashes and line breaks keeps a value from ending its own literal: `b"`
 * becomes `"b\""`.
 */
function quoted(text: string): string {
  return JSON.stringify(text);
}

interface Operands {
  readonly property: string;
  readonly value: string;
  readonly text: string;
  readonly list: string;
}

/**
 * The record covers every `FilterOp`, so a new operator does not compile until it has a form here.
 */
const forms: Readonly<Record<FilterOp, (operands: Operands) => string>> = {
  eq: ({ property, value }) => `${property} == ${value}`,
  ne: ({ property, value }) => `${property} != ${value}`,
  gt: ({ property, value }) => `${property} > ${value}`,
  ge: ({ property, value }) => `${property} >= ${value}`,
  lt: ({ property, value }) => `${property} < ${value}`,
  le: ({ property, value }) => `${property} <= ${value}`,
  contains: ({ property, value }) => `${property}.contains(${value})`,
  notContains: ({ property, value }) => `!${property}.contains(${value})`,
  startsWith: ({ property, value }) => `${property}.startsWith(${value})`,
  endsWith: ({ property, value }) => `${property}.endsWith(${value})`,
  isEmpty: ({ property }) => `${property}.isEmpty()`,
  isNotEmpty: ({ property }) => `!${property}.isEmpty()`,
  anyOf: ({ property, list }) => `${list}.contains(${property})`,
  noneOf: ({ property, list }) => `!${list}.contains(${property})`,
  // Tags and folders use the quoted text, never a bare literal: the tag 2024 gives
  // `file.hasTag("2024")`.
  hasTag: ({ text }) => `file.hasTag(${text})`,
  inFolder: ({ text }) => `file.inFolder(${text})`,
  checked: ({ property }) => `${property} == true`,
  unchecked: ({ property }) => `${property} == false`,
};

/** A condition in the host's expression language. */
export function leafExpression({ property, op, values }: FilterLeaf): string {
  // A condition without values is written with an empty text, as in `note.a.contains("")`.
  const [first = ''] = values;
  const list = `[${values.map(valueLiteral).join(', ')}]`;
  return forms[op]({ property, value: valueLiteral(first), text: quoted(first), list });
}
