import { readMeta } from '../../bridge/indexLookups';
import type { NoteMeta } from '../../bridge/records/vault';
import { vaultRevision } from '../../bridge/vaultChanges';
import { cacheUntilChange } from './cacheUntilChange';
import { schemaRevision } from './revisions';

const metaOf = cacheUntilChange(readMeta);

/** What the index knows of a file, asked once for each change however many parts of a page want it. Follows changes. */
export function currentNoteMeta(path: string): NoteMeta | null {
  schemaRevision.value;
  vaultRevision.value;
  return metaOf(path);
}
