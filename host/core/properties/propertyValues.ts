import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { isDateTime, isDay } from '../index/days';

/** A text with its kind. */
export function textValue(text: string): FrontmatterValue {
  return { t: isDay(text) ? 'date' : isDateTime(text) ? 'datetime' : 'text', v: text };
}

type TextValue = FrontmatterValue & { readonly t: 'text' | 'date' | 'datetime' };

/** Days are texts, too. */
export function isText(value: FrontmatterValue): value is TextValue {
  return value.t === 'text' || value.t === 'date' || value.t === 'datetime';
}

/** A value as its list of texts: those of a list's items, or the one of a single value. None for what is empty. */
export function itemTexts(value: FrontmatterValue): string[] {
  if (value.t === 'list') return value.v.flatMap((item) => (item.t === 'list' ? [] : itemTexts(item)));
  return value.t === 'null' || value.t === 'object' ? [] : [String(value.v)];
}

/** Every text in a value, however deep. */
export function allTexts(value: FrontmatterValue): string[] {
  if (value.t === 'list') return value.v.flatMap(allTexts);
  if (value.t === 'object') return value.v.flatMap(([, inner]) => allTexts(inner));
  return isText(value) ? [value.v] : [];
}
