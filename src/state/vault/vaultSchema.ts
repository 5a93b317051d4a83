import type { PropertySchema } from '../../bridge/records/schema';
import { vaultStore } from '../../bridge/vaultStore';
import { cacheUntilChange } from './cacheUntilChange';

const schemaOf = cacheUntilChange(() => vaultStore().schema());

/** What the vault declares about properties. */
export function vaultSchema(): PropertySchema {
  return schemaOf('');
}
