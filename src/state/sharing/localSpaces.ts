import type { SharedFolder } from '../../bridge/records/sharing';
import { readJsonObjectFile, userSpacesPath } from '../../bridge/userFiles';
import { currentUserId } from '../../bridge/vaultSettings';
import { baseName } from '../../shared/pathParts';
import { climbsUp, firstOfEach, isPlainObject, isText, readItems } from '../../shared/recordRules';
import { cleanFolderPath } from './sharedFolderRules';

/** The user's shared folders in this vault. The host writes the file, the page only reads it. */
interface SpacesFile {
  readonly version: 1;
  readonly spaces: readonly SharedFolder[];
}

/** The shared folders that the user's file lists; none without a file. */
export async function localSpaces(): Promise<readonly SharedFolder[]> {
  return normaliseSpacesFile(readJsonObjectFile(userSpacesPath(currentUserId()))).spaces;
}

/** Takes anything. Of two entries for one shared vault the first counts. */
function normaliseSpacesFile(stored: unknown): SpacesFile {
  const spaces = readItems(isPlainObject(stored) ? stored.spaces : null, readSharedFolder);
  return { version: 1, spaces: firstOfEach(spaces, ({ vault_id }) => vault_id) };
}

function readSharedFolder(entry: unknown): SharedFolder | null {
  if (!isPlainObject(entry)) return null;
  const { vault_id, prefix: folder, name, role, joined_at, remote } = entry;
  if (!isText(vault_id) || vault_id === '' || !isText(folder)) return null;
  const prefix = cleanFolderPath(folder);
  if (climbsUp(prefix)) return null;
  return {
    vault_id,
    prefix,
    name: isText(name) ? name : baseName(prefix) || 'Vault',
    role: role === 'owner' ? 'owner' : 'editor',
    joined_at: isText(joined_at) ? joined_at : '',
    ...(isText(remote) && remote !== '' && !remote.includes('/') && { remote }),
  };
}
