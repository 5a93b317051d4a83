import { failure, notFound, uneditable } from '../failures';
import { isNote } from '../index/noteIndex';
import type { Vault } from '../vault';
import { type NewValue, UneditableBlock, withProperty } from './editProperties';

/**
 * Sets properties of a note, all in one write; null takes one away. A note that already says so isn't written. The
 * file stays as it is when any of them can't be set.
 */
export function setProperties(vault: Vault, path: string, changes: Readonly<Record<string, NewValue | null>>): void {
  const file = vault.snapshot(path);
  if (!file) throw notFound(path);
  if (!isNote(path)) throw uneditable(path, 'only notes have properties');
  const text = vault.decode(path, file.bytes ?? vault.bytes(path));
  const next = Object.entries(changes).reduce((edited, [key, value]) => changed(path, edited, key, value), text);
  if (next !== text) vault.write(path, next, file.hash);
}

function changed(path: string, text: string, key: string, value: NewValue | null): string {
  if (key.trim() === '') throw failure('a property needs a name');
  if (!isNewValue(value)) throw failure(`${key} can't have this value`);
  try {
    return withProperty(text, key, value);
  } catch (error) {
    throw error instanceof UneditableBlock ? uneditable(path, error.message) : error;
  }
}

/** Values come from the page, whatever their type says. */
function isNewValue(value: unknown): value is NewValue | null {
  if (Array.isArray(value)) return value.every((item) => typeof item === 'string');
  return value === null || typeof value === 'string' || typeof value === 'boolean' || Number.isFinite(value);
}
