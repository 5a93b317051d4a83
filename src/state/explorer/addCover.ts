import { imageMimeType } from '../../bridge/fileKind';
import { errorText } from '../../bridge/hostErrors';
import { resourceFs } from '../../bridge/resourceFiles';
import { pickImage } from '../../bridge/services/files';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultPath } from '../../bridge/vaultTree';
import { measureImageBytes } from '../../shared/images/imageSize';
import { baseName, fileExtensionOf } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { hashedName } from '../files/hashedName';
import { storeCover } from './layoutEntries';
import { defaultCoverY } from './pageIcons';

/** Lets the user pick a picture and makes it the cover of a page. Never fails: a toast tells of trouble. */
export async function addCover(path: string): Promise<void> {
  try {
    const picked = await pickImage();
    if (picked !== null) storeCover(path, { path: await inVault(picked), y: defaultCoverY });
  } catch (error) {
    toastError(`Could not set the cover: ${errorText(error)}`);
  }
}

/** The vault path of a picked picture; one from outside is copied in first. */
async function inVault(picked: string): Promise<string> {
  const root = vaultPath();
  if (root && picked.startsWith(`${root}/`)) return picked.slice(root.length + 1);
  const bytes = resourceFs.readFileSync(picked);
  const extension = fileExtensionOf(picked) || 'png';
  const { w } = await measureImageBytes(bytes, imageMimeType(extension) ?? '');
  if (w === 0) throw new Error(`${baseName(picked)} can't be read as a picture`);
  const path = `.orvu/covers/${hashedName(picked, bytes, extension, 'cover')}`;
  vaultStore().write(path, bytes, null);
  return path;
}
