import { isPlainObject } from '../../src/shared/recordRules';
import { sameStat } from './fileList';
import type { FileStat, Json } from './host';
import type { Vault } from './vault';

export type JsonObject = { readonly [key: string]: Json };

/** Reads a settings file of the vault again only when it changed. An unreadable one counts as empty. */
export function settingsFile<T>(
  vault: Vault,
  path: string,
  read: (settings: JsonObject) => T,
  parse: (text: string) => unknown = JSON.parse,
): () => T {
  let known: { readonly stat: FileStat | null; readonly value: T } | null = null;
  return () => {
    const stat = vault.stat(path);
    const isSame = known && (stat && known.stat ? sameStat(known.stat, stat) : known.stat === stat);
    if (!known || !isSame) known = { stat, value: read(stat ? parsedObject(vault, path, parse) : {}) };
    return known.value;
  };
}

function parsedObject(vault: Vault, path: string, parse: (text: string) => unknown): JsonObject {
  try {
    const value = parse(vault.text(path));
    return isObject(value) ? value : {};
  } catch {
    return {};
  }
}

/** For values that came from JSON, and so hold nothing else. */
export function isObject(value: unknown): value is JsonObject {
  return isPlainObject(value);
}
