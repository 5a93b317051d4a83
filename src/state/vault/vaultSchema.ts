/*
 * Asks the vault for its declared properties and keeps the answer until `propertiesRevision`
 * changes, so that repeated reads share one schema.
 */
import type { PropertySchema } from '../../bridge/records/schema';
import { vaultStore } from '../../bridge/vaultStore';
import { cacheUntilChange } from './cacheUntilChange';
import { propertiesRevision } from './propertiesRevision';

const schemaOf = cacheUntilChange(
  () => vaultStore().schema(),
  () => propertiesRevision.value,
);

/** What the vault declares about properties. */
export function vaultSchema(): PropertySchema {
  return schemaOf('');
}
