import type { Json } from './host';
import type { Vault } from './vault';

export type JsonObject = { readonly [key: string]: Json };

/** Reads a settings file of the vault again only when it changed. An unreadable one counts as empty. */
export function settingsFile<T>(vault: Vault, path: string, read: (settings: JsonObject) => T): () => T {
  let known: { readonly version: string; readonly value: T } | null = null;
  return () => {
    const stat = vault.stat(path);
    const version = stat ? `${stat.size} ${stat.changed}` : '';
    if (known?.version !== version) known = { version, value: read(stat ? jsonObject(vault, path) : {}) };
    return known.value;
  };
}

function jsonObject(vault: Vault, path: string): JsonObject {
  try {
    const value: unknown = JSON.parse(vault.text(path));
    return isObject(value) ? value : {};
  } catch {
    return {};
  }
}

export function isObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
