/*
 * Compares the properties at the top of a note with what the schema declares, and reports each
 * misfit with its line. A value first has to pass the test for its type, then the number bounds,
 * then the list of options; the first complaint ends the check, so a property entry gives at most
 * one problem. Line numbers come from a second parse of the YAML, made only once there is a
 * complaint.
 */
import { isMap, isScalar } from 'yaml';
import type { PropertySchema, PropertySpec, PropertyType } from '../../../src/bridge/records/schema';
import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { optionsAt, specOf } from './propertySchema';
import { isText, itemTexts } from './propertyValues';
import { parseYaml, readProperties } from './readProperties';

export interface PropertyProblem {
  /** Begins with the property's key. */
  readonly message: string;
  /** In the file, from 1. */
  readonly line: number;
}

type Test = (value: FrontmatterValue) => boolean;

const isDated: Test = ({ t }) => t === 'date' || t === 'datetime';
/**
 * Numbers, dates and booleans pass as well, so a text property may hold 2024 without complaint.
 */
const isSingle: Test = ({ t }) => t !== 'list' && t !== 'object';
/** One text is a list of one. */
const isListed: Test = (value) => value.t === 'list' || isText(value);

/** What each type asks of a value, and how that is told. */
const rules: Readonly<Record<PropertyType, readonly [fits: Test, should: string]>> = {
  text: [isSingle, 'should be a text'],
  number: [({ t }) => t === 'number', 'should be a number'],
  checkbox: [({ t }) => t === 'bool', 'should be true or false'],
  date: [isDated, 'should be a date'],
  datetime: [isDated, 'should be a date with a time'],
  list: [isListed, 'should be a list'],
  tags: [isListed, 'should be a list of tags'],
  link: [isText, 'should be a link'],
  links: [isListed, 'should be a list of links'],
  select: [isSingle, 'should be one of its options'],
  multiselect: [isListed, 'should be a list of its options'],
};

/** The properties of a note whose values don't fit what the vault declares. */
export function checkProperties(text: string, path: string, schema: PropertySchema): PropertyProblem[] {
  const block = findFrontmatter(text);
  if (!block) return [];
  // YAML for which readProperties gives nothing yields no problems here. Properties the schema
  // doesn't declare, and those left empty, are passed over.
  return (readProperties(block.yaml) ?? []).flatMap(([key, value]) => {
    const spec = specOf(schema, key);
    const complaint = spec && value.t !== 'null' ? complaintAbout(value, spec, path) : null;
    return complaint ? [{ message: `${key} ${complaint}`, line: lineOf(text, block.from, block.yaml, key) }] : [];
  });
}

function complaintAbout(value: FrontmatterValue, spec: PropertySpec, path: string): string | null {
  const [fits, should] = rules[spec.type];
  if (!fits(value)) return should;
  // Both bounds are inclusive: with min 1 and max 5, 5 passes and 6 "should be at most 5". They
  // look at the value's own type, so they also hold for a number in a text property.
  if (value.t === 'number' && spec.min !== undefined && value.v < spec.min) return `should be at least ${spec.min}`;
  if (value.t === 'number' && spec.max !== undefined && value.v > spec.max) return `should be at most ${spec.max}`;
  const options = optionsAt(spec, path);
  // Only the first strange item is named. With options open and done, the list open, late, lost
  // gives "can't be late, only open, done". A property without options takes any item.
  const strange = itemTexts(value).find((item) => !options.includes(item));
  return options.length > 0 && strange !== undefined ? `can't be ${strange}, only ${options.join(', ')}` : null;
}

function lineOf(text: string, from: number, yaml: string, key: string): number {
  const contents = parseYaml(yaml)?.contents;
  const pairs = isMap(contents) ? contents.items : [];
  // Compares the key as written, so a key such as 2024 is matched as text. Of equal keys the last
  // one counts, and without a match the line is that of the block's start.
  const found = pairs.findLast((pair) => isScalar(pair.key) && pair.key.source === key);
  return text.slice(0, from + (found?.key.range[0] ?? 0)).split('\n').length;
}
