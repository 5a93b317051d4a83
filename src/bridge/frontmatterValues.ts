import type { PropertySpec } from './records/schema';
import type { FrontmatterValue } from './records/vault';

/** A value in one line, as people read it. */
export function valueText(value: FrontmatterValue): string {
  switch (value.t) {
    case 'list':
      return value.v.map(valueText).join(', ');
    case 'object':
      return value.v.map(([key, item]) => `${key}: ${valueText(item)}`).join(', ');
    case 'null':
      return '';
    default:
      return String(value.v);
  }
}

export interface ValueLine {
  readonly text: string;
  readonly depth: number;
}

/** A nested value in lines: what stands below a key is one level deeper. */
export function valueLines(value: FrontmatterValue, depth = 0): readonly ValueLine[] {
  if (value.t !== 'object') return [{ text: valueText(value), depth }];
  return value.v.flatMap(([key, item]) => {
    if (item.t === 'object') return [{ text: `${key}:`, depth }, ...valueLines(item, depth + 1)];
    if (item.t === 'list')
      return [{ text: `${key}:`, depth }, ...item.v.flatMap((part) => valueLines(part, depth + 1))];
    return [{ text: `${key}: ${valueText(item)}`, depth }];
  });
}

/** The texts of a list, or the one text of anything else; empty ones are left out. */
export function valueTexts(value: FrontmatterValue): readonly string[] {
  const items = value.t === 'list' ? value.v : [value];
  return items.map(valueText).filter((text) => text !== '');
}

/** The number or the tick that a text stands for where the property wants one. Null: it stays a text. */
export function coerceTextValue(spec: Pick<PropertySpec, 'type'>, value: FrontmatterValue): number | boolean | null {
  if (value.t !== 'text') return null;
  const text = value.v.trim();
  if (spec.type === 'number') return text !== '' && Number.isFinite(Number(text)) ? Number(text) : null;
  if (spec.type === 'checkbox') return text === 'true' ? true : text === 'false' ? false : null;
  return null;
}

/** What a value says when it is written as text, days and times included; null for any other. */
export function frontmatterText(value: FrontmatterValue | undefined): string | null {
  return value?.t === 'text' || value?.t === 'date' || value?.t === 'datetime' ? value.v : null;
}

/** The one text that a value stands for: a number is written out, a list gives its first item. Null when empty. */
export function scalarText(value: FrontmatterValue | undefined): string | null {
  if (value?.t === 'list') return scalarText(value.v[0]);
  return value?.t === 'number' ? String(value.v) : frontmatterText(value) || null;
}

/** The texts that the items of a list stand for; any other value counts as a list of one. */
export function scalarTexts(value: FrontmatterValue | undefined): readonly string[] {
  const items = value?.t === 'list' ? value.v : [value];
  return items.map(scalarText).filter((text) => text !== null);
}

/** The day of a date or a moment. Any other text is cut to the same length, unchecked. */
export function dateOfValue(value: FrontmatterValue | undefined): string | null {
  return scalarText(value)?.trim().slice(0, 10) || null;
}

/** A tick, or the word "true" in any letter case. */
export function isTrueValue(value: FrontmatterValue | undefined): boolean {
  return value?.t === 'bool' ? value.v : value?.t === 'text' && value.v.trim().toLowerCase() === 'true';
}

/** A text, or a number written out. Unlike `scalarText` it doesn't look into a list, and "" stays. */
export function frontmatterScalar(value: FrontmatterValue | undefined): string | null {
  return value?.t === 'number' ? String(value.v) : frontmatterText(value);
}

/** A finite number, also one that is written as text. */
export function frontmatterNumber(value: FrontmatterValue | undefined): number | null {
  const text = frontmatterScalar(value)?.trim();
  return text && Number.isFinite(Number(text)) ? Number(text) : null;
}

/** The items of a list; any other value is the only item, and no value is none. */
export function frontmatterItems(value: FrontmatterValue | undefined): readonly FrontmatterValue[] {
  if (value === undefined || value.t === 'null') return [];
  return value.t === 'list' ? value.v : [value];
}
