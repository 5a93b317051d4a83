/**
 * Rules for records that come from files: a rule takes whatever was stored and gives a valid value, the fallback
 * when the stored one can't be used. No rule fails or reports.
 */
export type Rule<T> = (stored: unknown, fallback: T) => T;

/** A rule that knows its fallback. */
export type Reader<T> = (stored: unknown) => T;

/** A record read from JSON: an object that is neither null nor a list. */
export function isPlainObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function isText(value: unknown): value is string {
  return typeof value === 'string';
}

export function isFiniteNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

export function isOneOf<T>(options: readonly T[], value: unknown): value is T {
  return (options as readonly unknown[]).includes(value);
}

export function inRange(value: number, low: number, high: number): boolean {
  return Number.isFinite(value) && value >= low && value <= high;
}

/** The nearest number from `low` to `high`. Where they cross, `high` holds. */
export function clampNumber(value: number, low: number, high: number): number {
  return Math.min(high, Math.max(low, value));
}

/** Any number as degrees of the colour wheel, 0 to 359. */
export function wrapHue(degrees: number): number {
  return ((Math.round(degrees) % 360) + 360) % 360;
}

/** True when a path with either kind of slash climbs out of its folder. */
export function climbsUp(path: string): boolean {
  return path.split(/[/\\]/).includes('..');
}

/** One of the listed values exactly: the text "10" is not the number 10. */
export function choice<const T>(...options: readonly T[]): Rule<T> {
  return (stored, fallback) => (isOneOf(options, stored) ? stored : fallback);
}

export const flag: Rule<boolean> = (stored, fallback) => (typeof stored === 'boolean' ? stored : fallback);

/** A number moved into the bounds, not rounded. */
export function range(low: number, high: number): Rule<number> {
  return (stored, fallback) => (isFiniteNumber(stored) ? clampNumber(stored, low, high) : fallback);
}

/** A number moved into the bounds and rounded. */
export function whole(low: number, high: number): Rule<number> {
  return (stored, fallback) => (isFiniteNumber(stored) ? Math.round(clampNumber(stored, low, high)) : fallback);
}

export const hue: Rule<number> = (stored, fallback) => (isFiniteNumber(stored) ? wrapHue(stored) : fallback);

/** A folder of the vault, "" for the vault itself. */
export const folder: Rule<string> = (stored, fallback) => {
  if (!isText(stored) || stored.length > 200) return fallback;
  const path = stored.trim();
  return path.startsWith('/') || path.includes('\\') || climbsUp(path) ? fallback : path;
};

export const folderBelowRoot: Rule<string> = (stored, fallback) => folder(stored, fallback) || fallback;

/** The bare name of a file, without a folder. */
export const fileName: Rule<string | null> = (stored, fallback) =>
  isText(stored) && stored !== '' && !/[/\\]|\.\./.test(stored) ? stored : fallback;

export const text: Rule<string> = (stored, fallback) => (isText(stored) ? stored : fallback);

/** Reads a text that holds something; null for anything else. */
export const filledText: Reader<string | null> = (stored) => (isText(stored) && stored !== '' ? stored : null);

/** The texts of a list; anything but a list gives the fallback. */
export const texts: Rule<readonly string[]> = (stored, fallback) =>
  Array.isArray(stored) ? stored.filter(isText) : [...fallback];

export function field<T>(rule: Rule<T>, fallback: NoInfer<T>): Reader<T> {
  return (stored) => rule(stored, fallback);
}

type Read<Fields> = { readonly [Name in keyof Fields]: Fields[Name] extends Reader<infer T> ? T : never };

/** Reads an object field by field. One bad field doesn't touch the others, and unknown ones are left out. */
export function record<Fields extends Readonly<Record<string, Reader<unknown>>>>(fields: Fields): Reader<Read<Fields>> {
  return (stored) => {
    const source = isPlainObject(stored) ? stored : {};
    return Object.fromEntries(Object.entries(fields).map(([name, read]) => [name, read(source[name])])) as Read<Fields>;
  };
}

/** The usable items of a list; `read` answers null for one that can't be used. */
export function readItems<T>(stored: unknown, read: Reader<T | null>): T[] {
  return Array.isArray(stored) ? stored.map(read).filter((item) => item !== null) : [];
}

/** The items without those that have the key of an earlier one. */
export function firstOfEach<T>(items: readonly T[], keyOf: (item: T) => string): T[] {
  const firstByKey = new Map(items.toReversed().map((item) => [keyOf(item), item]));
  return items.filter((item) => firstByKey.get(keyOf(item)) === item);
}

/** The usable entries of a map whose keys come from the file, too; make it an object with `Object.fromEntries`. */
export function readEntries<T>(stored: unknown, read: (value: unknown, key: string) => T | null): [string, T][] {
  const entries: [string, T][] = [];
  for (const [key, value] of Object.entries(isPlainObject(stored) ? stored : {})) {
    const result = read(value, key);
    if (result !== null) entries.push([key, result]);
  }
  return entries;
}
