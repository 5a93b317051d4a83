import type { PropertySchema } from '../../bridge/records/schema';
import { vaultStore } from '../../bridge/vaultStore';
import { keepUntilChange } from './keepUntilChange';

const schemaOf = keepUntilChange(() => vaultStore().schema());

/** What the vault declares about properties. */
export function vaultSchema(): PropertySchema {
  return schemaOf('');
}
