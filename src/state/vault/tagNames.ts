/*
 * Takes the names alone from the vault's tags, in the order given, and keeps that list until
 * `propertiesRevision` changes.
 */
import { vaultStore } from '../../bridge/vaultStore';
import { cacheUntilChange } from './cacheUntilChange';
import { propertiesRevision } from './propertiesRevision';

const namesOf = cacheUntilChange(
  (): readonly string[] =>
    vaultStore()
      .tags()
      .map(([name]) => name),
  () => propertiesRevision.value,
);

/** Tags of the vault, most used first. */
export function tagNames(): readonly string[] {
  return namesOf('');
}
