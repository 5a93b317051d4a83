import { vaultStore } from '../../bridge/vaultStore';
import { keepUntilChange } from './keepUntilChange';

const namesOf = keepUntilChange((): readonly string[] =>
  vaultStore()
    .tags()
    .map(([name]) => name),
);

/** Tags of the vault, most used first. */
export function tagNames(): readonly string[] {
  return namesOf('');
}
