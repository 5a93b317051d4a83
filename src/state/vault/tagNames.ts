import { vaultStore } from '../../bridge/vaultStore';
import { cacheUntilChange } from './cacheUntilChange';

const namesOf = cacheUntilChange((): readonly string[] =>
  vaultStore()
    .tags()
    .map(([name]) => name),
);

/** Tags of the vault, most used first. */
export function tagNames(): readonly string[] {
  return namesOf('');
}
